/*
 * Lays the kinds out in a row and keeps one of them chosen in the middle. Taps, through onItem,
 * and released drags, through letGo(), both end in select(), which clamps the index, slides the
 * row there and calls onSelect. The places depend on the width, so setSize() runs arrange() again
 * and keeps the choice.
 */
#include "army/traintouch.h"

#include "model/army.h"
#include "tables/war.h"
#include "ui/form.h"

static constexpr float STEP = 104, FOOT = 66;  // from one to the next; the height of their middles

NodeTrainTouch::NodeTrainTouch(const std::vector<int>& codes, int open, std::function<void()> onSelect)
    : ScrollView(Direction::Horizontal), onSelect(std::move(onSelect)) {
    for (int code : codes) {
        auto& item = content().add<FormNode>("layout/TrainKind.csb");
        item.setAnchor({0.5f, 0.5f});
        // The item is pushed only at the end of the loop, so items.size() is still its own index:
        // open = 3 opens 0, 1 and 2.
        const bool isOpen = int(items.size()) < open;
        const std::string icon = TrainProxy::getArmsImage(code).icon;
        item.find<Image>("icon").setPicture(icon + (isOpen ? "_icon1.png" : "_icon1_hui.png"));
        const int level = config::tempArms[code].level;
        item.find<Image>("num").setPicture(fmt::format("ui/num_{}.png", level));
        // Two levels share a frame: 1 and 2 give 0, 3 gives 1, 13 and above stay at 6.
        item.find<Image>("frame").setPicture(
            fmt::format("ui/kit/quality_{}.png", isOpen ? std::min((level - 1) / 2, 6) : 0));
        item.find("lock").setVisible(!isOpen);
        items.push_back(&item);
    }
    onItem = [this](int touched, Item phase) {
        if (phase == Item::Tapped) select(touched);
    };
}

void NodeTrainTouch::setSize(Size size) {
    ScrollView::setSize(size);
    arrange();
}

void NodeTrainTouch::arrange() {
    const float middle = size().width / 2;
    for (size_t i = 0; i < items.size(); ++i) items[i]->setPosition(middle + STEP * float(i), FOOT);
    // Half a width stays free at either end, so that the first and the last can also reach the
    // middle.
    setInnerSize({size().width + STEP * float(items.size() - 1), size().height});
    setOffset({-STEP * float(index), 0});
}

void NodeTrainTouch::select(int to) {
    if (items.empty()) return;
    index = std::clamp(to, 0, int(items.size()) - 1);
    setOffset({-STEP * float(index), 0}, 0.2);
    for (int i = 0; i < int(items.size()); ++i) items[size_t(i)]->find("img_select").setVisible(i == index);
    onSelect();
}

void NodeTrainTouch::letGo(Vec2, Vec2 speed) {
    constexpr float SWING = 0.15f;  // seconds that a flick goes on
    // The offset falls as the row moves left, hence the minus: at -150 with speed -400 it is 210 /
    // 104, rounded to 2.
    select(int(std::lround(-(offset().x + speed.x * SWING) / STEP)));
}

int NodeTrainTouch::itemAt(Vec2 point) const {
    if (point.y > 2 * FOOT) return -1;
    const int at = int(std::lround((point.x - size().width / 2) / STEP));
    return at >= 0 && at < int(items.size()) ? at : -1;
}
