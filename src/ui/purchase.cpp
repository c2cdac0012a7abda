/*
 * Sends an order to the centre server and watches the gold balance for its effect. payMoney()
 * hangs a PurchaseWatch on the running scene, or takes the one already there. The watch asks for
 * the balance every 3 s, ten times at most, and a rise brings the notice, the success callback and
 * its end. The callbacks go with the scene, while the balance is updated even without it.
 */
#include "ui/purchase.h"

#include "engine/director.h"
#include "engine/timer.h"
#include "link/request.h"
#include "link/services.h"
#include "link/settings.h"
#include "model/notices.h"
#include "model/user.h"
#include "tables/text.h"
#include "ui/toast.h"

namespace {
// Lives with the screen that was shown when the purchase began; a second one joins it.
class PurchaseWatch : public Node {
public:
    static constexpr int TAG = 1008611;

    void join(std::function<void()> onSuccess, std::function<void()> onFailure) {
        success = std::move(onSuccess);
        failure = std::move(onFailure);
        every(
            this, 3, [this] { tick(); }, 10);
    }

    void check(bool confirmed) {
        // What was paid for counts also when the screen has gone meanwhile.
        Request::getPlyerGold([watch = Weak<PurchaseWatch>(this), confirmed](int64_t gold) {
            const int64_t rise = proxy::userProxy.updateGold(gold);
            if (watch) watch->answer(rise, confirmed);
        });
    }
    void end() {
        // `done` keeps the failure back once the store has confirmed, even if the gold hasn't
        // risen yet.
        if (!done && failure) failure();
        remove();
    }

private:
    void answer(int64_t rise, bool confirmed) {
        // A confirmation without a rise only marks the purchase as done. The watch stays until the
        // next tick, which asks once more and then ends it without a failure.
        done |= confirmed || rise > 0;
        if (rise <= 0) return;
        Toast::show(text(4000177));
        fire(notice::PELMORA_PAY, {{"success", true}, {"message", "success"}});
        if (success) success();
        remove();
    }
    void tick() {
        check(false);
        if (++ticks == 10 || done) end();
    }

    std::function<void()> success, failure;
    int ticks = 0;
    bool done = false;
};
}  // namespace

void payMoney(const Product& product, std::function<void()> success, std::function<void()> failure) {
    Scene* scene = director().running();
    // Without a product or a scene no order goes out, and the failure is reported at once.
    if (product.id.empty() || !scene) {
        log("There is nothing to buy under this price");
        if (failure) failure();
        return;
    }
    auto* watch = static_cast<PurchaseWatch*>(scene->child(PurchaseWatch::TAG));
    if (!watch) {
        watch = static_cast<PurchaseWatch*>(&scene->add(std::make_unique<PurchaseWatch>(), 0, PurchaseWatch::TAG));
        watch->join(std::move(success), std::move(failure));
    }
    // The desktop's store: it tells the centre server at once that all is paid.
    Request::sendToCenter("Google_Play_Payment",
                          {{"ServerId", std::to_string(config::settings.ServerId)},
                           {"UserName", UserProxy::uid},
                           {"ChoseIndex", product.chooseIndex},
                           {"ProductId", product.id}},
                          {.screen = on(watch, [watch](const Value&) { watch->check(true); }),
                           .error = on(watch, [watch](int) { watch->end(); })});
}
