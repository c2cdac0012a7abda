#include "engine/action.h"
#include "engine/director.h"
#include "engine/label.h"
#include "engine/layout.h"
#include "engine/notice.h"
#include "hud/parts.h"
#include "model/notices.h"

// Who has taken an honor city: a picture that comes up in the middle, then spins away to the button of these cities.
static void showNews(Node& layout, const std::string& news) {
    const auto [width, height] = director().window();
    Node& banner = layout.add(Layout::loadPart("layout/Hud.csb", "news"), 20);
    banner.find<Text>("txt_news").setText(news);

    const Vec2 from{width / 2, height * 0.8f};
    banner.setPosition(from);
    banner.setOpacity(0);
    banner.run(sequence(fadeIn(2), delay(2), scaleTo(0.5, 0.1f, 0.5f),
        together(turnCard(1, 360),
            eased(ease::out(1), bezierTo(1, from, from + Vec2{80, 50}, layout.find("btn_palace").position()))),
        delay(0.1), fadeOut(0.5), removeSelf()));
}

void addNews(Node& layout) {
    listen(&layout, notice::RECORD_ANIMAL_PUSH,
        [&layout](const Value& data) { showNews(layout, data["firstParam"]["content"].text()); });
}
