// The tutorial's part on the world map: a first march against a monster nearby, then home again.
#include "engine/notice.h"
#include "engine/timer.h"
#include "link/request.h"
#include "model/guide.h"
#include "model/march.h"
#include "model/notices.h"
#include "model/world.h"
#include "ui/guide/pointer.h"
#include "ui/openers.h"
#include "ui/popups/dialog.h"
#include "world/scene.h"

using proxy::guideProxy;

namespace {
class WorldGuide : public Node {
    enum Part { Arrival = 3, Target, March, Return };

public:
    explicit WorldGuide(WorldCamera* camera) : camera(*camera) {
        setSize(director().window());
        onTouch({.pressed = [this](const Touch&) { return isLeading(); }});
        listen(this, notice::GUIDE_STEP_CHANGED, [this](const Value&) { play(); });
        every(this, 1, [this] { goOn(); });
    }

    // Also when a march has been ordered, or given up.
    void settled() override { play(); }

private:
    bool isLeading() const { return guideProxy.getStep() == Guide::ENTER_WORLD; }

    // Where a touch led to nothing, as without a connection, he is led once more: nobody gets stuck in the tutorial.
    void goOn() {
        constexpr int PATIENCE = 4;  // seconds
        if (!isLeading() || !awake() || shown || openPopup(*parent())) idle = 0;
        else if (++idle > PATIENCE) play();
    }

    void play() {
        idle = 0;
        if (!isLeading() || !awake()) return;
        switch (guideProxy.getSubStep()) {
            case Arrival:
                shown = Dialog::show(3030311, on(this, [] { guideProxy.finishSubStep(Arrival); }), {.delay = 0.5});
                break;
            case Target:
            case March:
                if (proxy::marchProxy.getCount()) guideProxy.finishSubStep(March);  // his soldiers are out already
                else lead();
                break;
            case Return:
                shown = Dialog::show(3030811, on(this, [this] {
                    shown = Guide::show(parent()->find("btn_main"), [] {
                        guideProxy.finishStep(Guide::ENTER_WORLD);
                        openCity();
                    });
                }));
                break;
        }
    }

    void lead() {
        Request::send("Guide_Get_Farm", {}, {.screen = on(this, [this](const Value& reply) {
            const Tile tile{int(reply["x"].num()), int(reply["y"].num())};
            camera.slideTo(tile, 1);
            after(this, 1.5, [this, tile] { point(tile); });
        })});
    }

    void point(Tile tile) {
        if (shown) return;
        constexpr float WIDTH = 240, HEIGHT = 140;
        const auto [width, height] = director().window();
        const Rect middle{(width - WIDTH) / 2, (height - HEIGHT) / 2, WIDTH, HEIGHT};
        auto touched = on(this, [this, tile] {
            auto* there = proxy::worldProxy.getObject(tile.x, tile.y);
            const bool isMonster = there && there->type == MapObject::monster;
            if (isMonster && guideProxy.getSubStep() == Target) guideProxy.setSubStep(March);
            camera.onTileTouched(tile);
            if (!isMonster) guideProxy.finishSubStep(March);  // someone was quicker: this isn't worth a detour
        });
        auto show = [this, middle, touched] { shown = Guide::show(middle, touched); };
        if (guideProxy.getSubStep() == Target) shown = Dialog::show(3030401, on(this, show));
        else show();
    }

    WorldCamera& camera;
    Weak<Popup> shown;  // who speaks or points now
    int idle = 0;       // seconds without a way on
};
}  // namespace

static const bool opened = cls::WorldTutorial.opens<WorldGuide>();
