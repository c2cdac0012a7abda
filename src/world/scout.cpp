// Journeys of a single rider: a scout, or a wish for the festive tree. What it costs and how long he rides.
#include "link/channel.h"
#include "link/request.h"
#include "model/march.h"
#include "model/palace.h"
#include "model/system.h"
#include "model/user.h"
#include "rules/marching.h"
#include "ui/doors/world.h"
#include "ui/form.h"
#include "ui/format.h"
#include "ui/outside.h"

using proxy::userProxy;

namespace {
// What the two popups share: the texts, the time and the order to ride. The subclasses add target,
// costs and visits left as they learn them, and so costs and frame start hidden.
class Journey : public FormPopup {
protected:
    // target is set in the initializer list because travelTime() reads it in the body. The
    // subclasses rely on it too when their own members and bodies are built.
    Journey(const MapObject& target, int title, int order) : FormPopup("layout/Layer_Scout.csb"), target(target) {
        setTexts(layout,
            {{"txt_title", title}, {"btn_ok", order}, {"txt_location", text(108502, placeText(target.x, target.y))},
                {"txt_time", clockText(travelTime())}});
        layout.find("costs").setVisible(false);
        layout.find("frame").setVisible(false);
        setTaps(layout, {{"btn_ok", [this] { ride(); }}});
    }

    void showTarget(const std::string& name, const std::string& picture) {
        setTexts(layout, {{"txt_name", name}});
        layout.find("frame").setVisible(true);
        auto& shown = layout.find<Image>("img_target");
        shown.setPicture(picture);
        // Measured only after setPicture(), since the size depends on the picture.
        const Size size = shown.size(), room = layout.find("picture").size();
        // The smaller ratio fits both sides and keeps the proportions: a picture of 200 by 100 in
        // a room of 100 by 100 gets min(0.5, 1) = 0.5 and is shown as 100 by 50.
        shown.setScale(std::min(room.width / size.width, room.height / size.height));
    }

    void showCosts(int64_t cost, bool isEnergy) {
        layout.find("costs").setVisible(true);
        setTexts(layout, {{"txt_cost", number_format(cost)}});
        if (isEnergy) layout.find<Image>("img_cost").setPicture("ui/kit/icon_energy.png");
    }

    // Without a maxNum there is no limit to show, and text and button stay as they are. With 2 of
    // 5 left it shows "2/5"; with 0 left the button is disabled.
    void showLeft(int words, const Value& visits) {
        if (!visits["maxNum"]) return;
        const int64_t left = visits["remainNum"].num();
        setTexts(layout, {{"txt_remain", fmt::format("{}: {}/{}", text(words), left, visits["maxNum"].num())}});
        layout.find<Button>("btn_ok").setEnabled(left > 0);
    }

    void ride() {
        close();
        // Both popups send this order, with the scout's type even for the tree. Only the target's
        // tile differs. The army is empty, as no troops go along.
        const Value order{{"army", "{}"}, {"isForceSend", true}, {"massActionId", 0}, {"massLastTime", 0},
            {"state", "go"}, {"type", March::scout}, {"toPosX", target.x}, {"toPosY", target.y}};
        Request::socketSend(userProxy.withField(order), Push::setOut);
    }

    const MapObject target;

private:
    int64_t travelTime() const {  // from castle to middle
        const auto [x, y] = proxy::worldProxy.getMyLocation();
        // The fraction of a second is cut off.
        return int64_t(marching::scoutSeconds(marching::tilesBetween(x, y, target.x, target.y, target.size)));
    }
};

class PopupScout : public Journey {
public:
    explicit PopupScout(const MapObject& target) : Journey(target, 108539, 108722) {
        // A kind with a visit price has a fixed cost in energy, so name and price are shown before
        // the answer. For the others the price in food comes with the reply.
        if (kind.visit) {
            showTarget(text(kind.name), kind.picture);
            showCosts(kind.visit, true);
        }
        // For a visit the reply only adds what is left, so its failure handler does nothing and
        // the popup stays usable. Otherwise an empty function is passed, which leaves failures
        // without a handler of this popup.
        Request::send("World_Souct", userProxy.withField({{"toPosX", target.x}, {"toPosY", target.y}}),
            {.screen = on(this, [this](const Value& reply) { kind.visit ? showLeft(6542000, reply) : show(reply); }),
                .failure = kind.visit ? [](const Value&) {} : std::function<void(const Value&)>()});
    }

private:
    void show(const Value& reply) {
        showCosts(reply["food"].num(), false);
        switch (target.type) {
            case MapObject::honorCity:
                if (auto* city = SpaProxy::getHonorCity(target.x, target.y))
                    showTarget(text(city->name), fmt::format("world/HonorCity_{}.png", city->index));
                // Returns even if no city was found at that tile; the frame then stays hidden.
                return;
            case MapObject::fortress:
                return showTarget(lordName(reply["guildShortName"].text(), reply["name"].text()), kind.picture);
            case MapObject::castle:
            case MapObject::resource:
            case MapObject::camp: return showLord(reply);
        }
        // Reached by the types that the switch does not name: they have no lord, so the kind's own
        // name and picture serve.
        showTarget(text(kind.name), kind.picture);
    }

    void showLord(const Value& lord) {
        const int image = int(lord["image"].num());
        showTarget(
            lordName(lord["guildShortName"].text(), lord["name"].text()), fmt::format("icon/icon_head_{}.png", image));
        // Comes after showTarget(), which puts in the numbered icon and scales the image by it.
        // The other way round the icon would replace the lord's own head.
        updateHead(layout.find<Image>("img_target"), image, lord["head"].text());
    }

    const ObjectKind& kind = objectKind(target.type);
};

class PopupWishing : public Journey {
public:
    // The caller has already fetched the wishes, so nothing is requested here and the button's
    // state is right from the start.
    PopupWishing(const MapObject& tree, const Value& wishes) : Journey(tree, 102328, 102328) {
        const ObjectKind& kind = objectKind(tree.type);
        showTarget(text(kind.name), kind.picture);
        showCosts(kind.visit, true);
        showLeft(109417, wishes);
    }
};
const bool opened = cls::PopupScout.opens<PopupScout>() && cls::PopupWishing.opens<PopupWishing>();
}  // namespace
