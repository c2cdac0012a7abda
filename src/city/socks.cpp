// At Christmas a sleigh flies over the city and drops socks. One touch picks them up.
#include "city/parts.h"
#include "engine/image.h"
#include "engine/layout.h"
#include "engine/press.h"
#include "engine/timeline.h"
#include "engine/timer.h"
#include "link/request.h"
#include "model/goods.h"
#include "model/guide.h"
#include "model/system.h"
#include "model/user.h"
#include "tables/text.h"
#include "ui/effects/horn.h"
#include "ui/effects/winnings.h"

// Asks the server for the current round, flies the sleigh when its time has come, and then lays
// out the socks that are left. The nextTime of a Round decides the next step: if it is still
// ahead, the node asks again at that moment, otherwise it draws the heap. Touching the heap sends
// a second request, whose reply brings the gift and the next Round, so the cycle starts over.
class ChristmasSocks : public Node {
public:
    explicit ChristmasSocks(City& city) : city(city) { askIn(1); }

private:
    struct Round {
        JobTime nextTime;  // of the sleigh
        int remainingNum = 0;
        FIELDS(nextTime, remainingNum)
    };

    void askIn(int64_t seconds) {
        after(this, double(seconds), [this] {
            Request::send("GET_CHRISTMAS_SOCKS_INFO", {},
                {.screen = on(this, [this](const Value& reply) { arrive(read<Round>(reply["christmasSocks"])); })});
        });
    }

    // The sleigh flies if nextTime is 0 or passed at most 5 seconds ago. With nextTime 1000, a
    // reply at 1003 starts the flight, while one at 999 or 1006 goes straight to follow().
    void arrive(const Round& round) {
        constexpr int LATE = 5, FLIGHT = 26;
        const int64_t now = proxy::now();
        if (round.nextTime != 0 && (now < round.nextTime || now > round.nextTime + LATE)) return follow(round);
        if (!proxy::guideProxy.isLed()) PopupHorn::push({{"type", PopupHorn::NOTICE}, {"content", text(109182)}});
        Node& sleigh = city.buildBgr.add(Layout::loadNode("city/madeercar.csb"), 10001);
        sleigh.setPosition(0, 2800);
        sleigh.timeline().play("0", {.loop = true});
        sleigh.run(sequence(moveTo(34, {3200, 57}), removeSelf()));
        // The heap comes after 26 seconds but the sleigh's way takes 34, so the socks already lie
        // there while it flies on.
        after(this, FLIGHT, [this, round] { follow(round); });
    }

    void follow(const Round& round) {
        const int64_t wait = round.nextTime - proxy::now();
        if (wait > 0) askIn(wait);
        else refreshChriSocks(round.remainingNum);
    }

    void refreshChriSocks(int count) {
        if (heap) heap->remove();
        heap = city.buildBgr.add<Node>();
        heap->setName("socks");
        heap->setSize({150, 80});
        heap->setPosition(2300, 840);
        for (int i = 1; i <= count; ++i) {
            auto& sock = heap->add<Image>("goods/item701.png");
            // Sock 4 lies at (0, 20) and sock 5 at (20, 25): four columns, each sock a little
            // higher than the last.
            sock.setPosition(float(20 * (i % 4)), float(5 * i));
            constexpr float SIZES[] = {0.6f, 0.8f, 0.9f};
            sock.setScale(SIZES[std::rand() % 3]);
        }
        press(*heap, {.scale = 1.1f}, [this] { collect(); });
    }

    void collect() {
        // Stays set until the request has finished, so more touches meanwhile send nothing.
        if (std::exchange(isAsked, true)) return;
        Request::send("GET_CHRISTMAS_SOCKS", {},
            {.success = [](const Value& reply) { proxy::goodsProxy.addGoods(gift(reply)); },
                .screen = on(this,
                    [this](const Value& reply) {
                        showWinnings(itemsOf(gift(reply)));
                        if (heap) heap->remove();
                        follow(read<Round>(reply["christmasSocks"]));
                    }),
                .finished = on(this, [this] { isAsked = false; })});
    }

    static Value gift(const Value& reply) { return {{reply["code"].text(), 1}}; }

    City& city;
    Weak<Node> heap;
    bool isAsked = false;
};

void addSocks(City& city) {
    if (proxy::userProxy.christmasSocksIsOpen == 1) city.add<ChristmasSocks>(city);
}
