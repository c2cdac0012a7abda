// How the world is played: six topics, each with a picture.
#include "engine/layout.h"
#include "engine/listview.h"
#include "tables/war.h"
#include "ui/cls.h"
#include "ui/form.h"
#include "ui/outside.h"
#include "ui/tabs.h"

namespace {
class PopupWorldHelp : public FormPopup {
public:
    explicit PopupWorldHelp(int topic) : FormPopup(LAYOUT) {
        for (auto& row : config::tempHowToPlay) {
            auto& tab = layout.find<Button>(fmt::format("btn{}", row.index));
            tab.setTitle(text(row.title));
            topics.add(tab);
        }
        topics.onChoose = [this](int index) { show(config::tempHowToPlay[index + 1]); };
        topics.choose(std::max(topic, 1) - 1);
    }

private:
    static constexpr const char* LAYOUT = "layout/Layer_WorldHelp.csb";

    void show(const HowToPlayRow& topic) {
        updateImgFromCDN(layout.find<Image>("img_help"), topic.pic);
        auto& list = layout.find<ListView>("list");
        list.clear();
        for (int words : topic.content) {
            Node& paragraph = list.addRow(Layout::loadPart(LAYOUT, "paragraph"));
            setTexts(paragraph, {{"txt_content", words}});
        }
    }

    Tabs topics;
};
const bool opened = cls::PopupWorldHelp.opens<PopupWorldHelp>();
}  // namespace
