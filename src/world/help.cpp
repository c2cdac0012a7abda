// How the world is played: six topics, each with a picture.
#include "engine/layout.h"
#include "engine/listview.h"
#include "tables/war.h"
#include "ui/cells/tabs.h"
#include "ui/doors/world.h"
#include "ui/outside.h"
#include "ui/popups/listpopup.h"

namespace {
// Fills itself from the table of topics: a tab takes its title from a row, and choosing it swaps
// the picture and paragraphs below.
class PopupWorldHelp : public FormPopup {
public:
    explicit PopupWorldHelp(int topic) : FormPopup(LAYOUT) {
        for (auto& row : config::tempHowToPlay) {
            auto& tab = layout.find<Button>(fmt::format("btn{}", row.index));
            tab.setTitle(text(row.title));
            topics.add(tab);
        }
        // Tabs count from 0 and rows from 1, so tab 0 shows row 1. This needs the tabs to be added
        // in the order of the rows.
        topics.onChoose = [this](int index) { show(config::tempHowToPlay[index + 1]); };
        // Set after onChoose, so that this first choice can fill the page. Topic 3 chooses tab 2;
        // 0 or less falls back to the first.
        topics.choose(std::max(topic, 1) - 1);
    }

private:
    static constexpr const char* LAYOUT = "layout/Layer_WorldHelp.csb";

    void show(const HowToPlayRow& topic) {
        updateImgFromCDN(layout.find<Image>("img_help"), topic.pic);
        auto& list = layout.find<ListView>("list");
        // Rows are added at the end, so those of the topic before must go first.
        list.clear();
        for (int words : topic.content) {
            Node& paragraph = list.addRow(Layout::loadPart(LAYOUT, "paragraph"));
            setTexts(paragraph, {{"txt_content", words}});
        }
    }

    Tabs topics;
};

class PopupWorldInstruction : public ListPopup {
public:
    explicit PopupWorldInstruction(bool ofSieges) : ListPopup(4300211) {
        addHeading(ofSieges ? 4300215 : 4300212);
        // The height keeps the picture's proportions: a width of 560 would give 260.
        if (ofSieges) list.addRow<Image>("common/gongchengshuoming.png").setSize({WIDTH, WIDTH * 260 / 560});
        // Both arrays must have the same length, or they would differ in type and this choice
        // between them wouldn't compile.
        for (int words : ofSieges ? std::array{4300216, 4300217} : std::array{4300213, 4300214})
            static_cast<Text&>(list.addRow(Layout::loadPart("layout/Layer_List.csb", "text"))).setText(text(words));
        fit();
    }
};
// Evaluated as the program starts, before a door is used; the second is tied to its class if the
// first call returns true.
const bool opened =
    cls::PopupWorldHelp.opens<PopupWorldHelp>() && cls::PopupWorldInstruction.opens<PopupWorldInstruction>();
}  // namespace
