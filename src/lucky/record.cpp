// A game of lucky cards as its player shows it to others, and how he does.
#include "engine/place.h"
#include "lucky/lucky.h"
#include "ui/doors/heroes.h"
#include "ui/say.h"

namespace {
// Shows the cards of a game in rows of three, with those that were turned marked as won. The
// button below depends on who looks: another player is sent to the wheel, the owner goes on to
// shareCards. That opens a second popup, which sends the cards as JSON behind a prefix to the
// alliance or the kingdom and then closes.
class LayerLuckyRecord : public FormPopup {
public:
    LayerLuckyRecord(const Value& cards, bool isOthers) : FormPopup("layout/Layer_lucky_fanpai_node_1.csb") {
        constexpr int ACROSS = 3;
        Row* row = nullptr;
        int count = 0;
        for (Value each : cards) {
            // A new row begins at cards 0, 3 and 6, so seven cards make rows of 3, 3 and 1, and no
            // cards make no row. The comma keeps setGap under the condition.
            if (count++ % ACROSS == 0) row = &layout.find("cards").add<Row>(), row->setGap(8);
            auto& card = row->add<CardNode>();
            card.open(each["value"].view());
            const int64_t turned = each["pos"].num();
            // A pos of 0 marks a card that was not turned: it shows its name, while the others
            // show the note and their place instead.
            card.find("won").setVisible(turned > 0);
            card.find("txt_name").setVisible(turned == 0);
            setTexts(card, {{"txt_won", 101226}, {"txt_place", text(109304, turned)}});
        }
        setTexts(layout, {{"btn_go", isOthers ? 109317 : 109411}});
        setTaps(layout, {{"btn_go", [cards, isOthers] {
                              if (isOthers) cls::SceneLuckyRoll.push();
                              else shareCards(cards);
                          }}});
    }
};
const bool opened = cls::LayerLuckyRecord.opens<LayerLuckyRecord>();

class LayerLuckyShare : public FormPopup {
public:
    explicit LayerLuckyShare(const Value& cards) : FormPopup("layout/Layer_lucky_share.csb") {
        const std::string content = "luckyShare|" + cards.json();
        setTaps(layout,
            {{"btn_alliance", [this, content] { share(Ear::Alliance, content, on(this, [this] { close(); })); }},
                {"btn_kingdom", [this, content] { share(Ear::Kingdom, content, on(this, [this] { close(); })); }}});
    }
};
}  // namespace

void shareCards(const Value& cards) { showPopup<LayerLuckyShare>(cards); }
