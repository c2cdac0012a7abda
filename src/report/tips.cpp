// Short news of the war: land that was taken, and tips.
#include "engine/layout.h"
#include "model/user.h"
#include "tables/war.h"
#include "ui/cells/armyrows.h"
#include "ui/doors/mail.h"
#include "ui/format.h"
#include "ui/mailscreen.h"
#include "ui/outside.h"

using proxy::userProxy;

namespace {
// The constructor builds the whole screen: first the row of the lord, then that of his troops,
// both parts of the same layout file.
struct SceneOccupyReport : MailScreen {
    explicit SceneOccupyReport(const Mail& report) : MailScreen(report, 105536, 105536) {
        constexpr const char* ROWS = "layout/Scene_ScoutReport.csb";
        setTexts(layout, {{"txt_sender", text(105538, placeText(report["x"].num(), report["y"].num()))}});
        // The picture is that of the player's own lord, while name and level come from the report.
        Node& lord = list.addRow(Layout::loadPart(ROWS, "ally"));
        updateHead(lord.find<Image>("img_head"), userProxy.image, userProxy.head);
        setTexts(lord, {{"txt_name", lordName(report["guildShortName"].text(), report["name"].text())},
                           {"txt_level", levelText(report["lv"].num())}});
        // Kinds with a count of 0 or less are dropped before the rows are made: of counts 5, 0 and
        // 3 two remain.
        std::vector<Value::Member> army;
        for (auto [code, count] : report["army"].members())
            if (count.num() > 0) army.emplace_back(code, count);
        addArmy(list.addRow(Layout::loadPart(ROWS, "troops")), Value::map(army), read<Leader>(report["hero"]));
    }
};

// Shows the words of a tip and, below them, its gifts if it brings some.
struct SceneWarTip : MailScreen {
    explicit SceneWarTip(const Mail& tip) : MailScreen(tip, wordsOf(tip["tiptitle"]), wordsOf(tip["title"])) {
        // The content may be the number of a text or the words themselves. If hasText does not
        // know the number, the words are shown as they came.
        const int message = int(tip["content"].num());
        const bool isFilled = tip.subtype == "aidLimitMax";
        if (!hasText(message)) addText(tip["content"].text());
        else if (!isFilled) addText(text(message));
        else addText(text(message, tip["para1"].text(), tip["para2"].text("{1}")));
        // Members are copied into a vector because sorting needs one. They go by the number in
        // their key, since as strings "1000" would stand before "200".
        std::vector<Value::Member> gifts;
        for (auto gift : tip["gift"].members()) gifts.push_back(gift);
        std::ranges::sort(gifts, {}, [](auto& gift) { return toNumber(gift.first); });
        if (!gifts.empty()) addGifts(itemsOf(Value::map(gifts)));
    }
};

// The second screen is opened only if the first call returned true.
const bool opened = cls::SceneOccupyReport.opens<SceneOccupyReport>() && cls::SceneWarTip.opens<SceneWarTip>();
}  // namespace
