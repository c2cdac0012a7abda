// Announces a new chapter: its picture, which then rolls up into the task at the side.
#include "tutorial/chapter.h"

#include "engine/image.h"
#include "model/guide.h"
#include "ui/doors/lord.h"
#include "ui/effects/celebration.h"
#include "ui/form.h"

namespace {
// Plays once by itself and closes at the end; whoever opened it can hand over what shall come
// after.
class LayerNewGuideChapter : public FormPopup {
public:
    LayerNewGuideChapter(int chapter, int name, std::function<void()> then)
        : FormPopup("layout/Layer_NewGuide_Chapter.csb"), then(std::move(then)) {
        layout.find<Image>("bg").setPicture(pictureOfChapter(chapter));
        // A name of 0 means that the caller knows only the number.
        setTexts(layout, {{"txt_chapter", text(109445, chapter)}, {"txt_name", name ? name : nameOfChapter(chapter)}});

        constexpr Vec2 TASK{132, 205};
        const Size window = size();
        Node& picture = layout.find("picture");
        picture.setOpacity(0);
        // The steps follow one another: the picture appears, waits, shrinks, then flies to TASK
        // while it makes three turns (1080 = 3 * 360), and fades. The call that closes the window
        // must stay last.
        picture.run(sequence(fadeIn(0.6), delay(0.6), scaleTo(0.3, 0.06f),
            together(eased(ease::out(0.6f), bezierTo(1, {window.width / 2, window.height / 2},
                                                {window.width / 2 - 80, window.height + 50}, TASK)),
                rotateBy(0.6, -1080)),
            delay(0.1), fadeOut(0.3), call([this] { close(); })));
    }

    // A tap that ends it early must not keep back what follows.
    void onExit() override {
        FormPopup::onExit();
        if (then) then();
    }

private:
    std::function<void()> then;
};
}  // namespace

static const bool opened = cls::LayerNewGuideChapter.opens<LayerNewGuideChapter>();
// The value serves only to run this at the start of the program; it hands the guide the way to
// open the window.
static const bool announced = [] {
    GuideProxy::showChapter = [](int chapter) {
        celebrate([chapter] { return cls::LayerNewGuideChapter.show(chapter); });
    };
    return true;
}();
