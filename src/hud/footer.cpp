/*
 * Connects the buttons at the bottom with their screens and offers the world from the city, or the
 * city from elsewhere. It also holds the rule for when the rankings open, which the button and the
 * badges share.
 */
#include "hud/parts.h"
#include "model/user.h"
#include "ui/captions.h"
#include "ui/doors/alliance.h"
#include "ui/doors/chat.h"
#include "ui/doors/heroes.h"
#include "ui/doors/lord.h"
#include "ui/doors/shop.h"
#include "ui/form.h"
#include "ui/openers.h"
#include "ui/popups/toast.h"

using proxy::userProxy;

int openingLevel() { return isInBattleField() ? userProxy.getLevel() : userProxy.getUserLevel(); }

// Level 6 is the first that opens them; 5 is still too low.
static bool areRankingsOpen() { return openingLevel() > 5; }

void openRankings() {
    if (areRankingsOpen()) cls::SceneRank.push();
    else Toast::show(text(102507));
}

int rankRewardCount() { return areRankingsOpen() ? userProxy.getMilitaryRankRewardCount() : 0; }

static void openAlliance() {
    // Asked at the tap, as the player may have joined or left since the footer was built.
    if (userProxy.guildId) allianceHome().push();
    else cls::SceneJoinUnion.push();
}

void addFooter(Node& layout) {
    Node& footer = layout.find("node_footer");
    const bool isInCity = global.view == RootView::City;
    footer.find("btn_world").setVisible(isInCity);
    footer.find("btn_main").setVisible(!isInCity);
    footer.find<Text>("txt_main").setText(text(isInCity ? 4303001 : 4303002));
    evenOut(footer, "caption");
    setTaps(footer, {{"btn_world", leaveCity, "sound49"}, {"btn_main", [] { openCity(); }, "sound49"},
                        {"btn_hero", [] { cls::SceneNewHeroes.push(); }, "sound49"}, {"btn_rank", openRankings},
                        {"btn_bag", [] { cls::SceneGoods.push(); }, "sound52"}, {"btn_mail", openMailbox, "sound52"},
                        {"btn_union", openAlliance, "sound52"}});

    // The door may give nothing; then the place of the chat is hidden instead of staying empty.
    auto chat = cls::SceneFooterNode.make();
    footer.find("chat").setVisible(chat != nullptr);
    if (chat) footer.find("chat").add(std::move(chat));
}
