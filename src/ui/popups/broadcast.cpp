// What the server tells all players at once.
#include "engine/action.h"
#include "engine/layout.h"
#include "engine/timer.h"
#include "model/global.h"
#include "model/guide.h"
#include "model/notices.h"
#include "model/reward.h"
#include "model/state.h"
#include "model/user.h"
#include "tables/text.h"
#include "ui/doors/events.h"
#include "ui/effects/horn.h"
#include "ui/effects/winnings.h"
#include "ui/popups/toast.h"

// "Alaric has won |200001,1;200002,3"
static std::string findFootballNotice(const std::string& news) {
    const size_t gifts = news.find('|');
    if (gifts == news.npos) return news;
    std::vector<std::string> won;
    for (auto& gift : readRewards(std::string_view(news).substr(gifts + 1)))
        won.push_back(fmt::format("{} × {}", text(gift.name()), number_format(gift.num)));
    return news.substr(0, gifts) + listText(won);
}

// They come down from the top one by one, as far as the title of a page reaches.
static void showBanner(const std::string& words) {
    static Weak<Node> shown;
    Scene* scene = director().running();
    if (shown || !scene) return void(after(&proxy::userProxy, 1, [words] { showBanner(words); }));
    const float top = director().window().height;
    auto& banner = scene->add(Layout::loadNode("layout/Node_palace_push.csb"), POPUP_Z);
    shown = banner;
    banner.find<Text>("txt_news").setText(words);
    banner.setPosition(0, top);
    banner.run(sequence(moveTo(0.5, {0, top - banner.size().height}), delay(3), moveTo(0.5, {0, top}), removeSelf()));
}

// News of the night come while the player still logs in, and wait for his city.
static void showPalaceNews(const Value& news) {
    Scene* scene = director().running();
    const bool isThere = scene && global.view != RootView::None && !director().isChanging();
    if (!isThere) return void(after(&proxy::userProxy, 1, [news] { showPalaceNews(news); }));
    if (int64_t code = news["code"].num(); code == 110009 || code == 110010) cls::Layer_Settlement.show();
    showBanner(news["content"].text());
}

static const PushCommand gift(Push::gift, [](const Value& body) {
    const Size window = director().window();
    showWinnings(itemsOf(body["gift"]), {.from = Vec2{window.width / 2, window.height / 2}});
});

static const PushCommand push(Push::news, [](const Value& news) {
    switch (news["type"].num()) {
        case 1:
            if (!proxy::guideProxy.isLed()) showPalaceNews(news);  // a new lord has other things to learn
            return;
        case 2: return Toast::show(findFootballNotice(news["content"].text()));
        case 3: return fire(notice::RECORD_ANIMAL_PUSH, {{"firstParam", news}});
        default:
            return PopupHorn::push(
                {{"type", PopupHorn::NOTICE}, {"content", findFootballNotice(news["content"].text())}});
    }
});
