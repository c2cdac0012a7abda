// The wishing fountain: brings resources, some wishes for free, then for gold.
#include "building/panel.h"
#include "engine/action.h"
#include "engine/notice.h"
#include "engine/particles.h"
#include "engine/timer.h"
#include "link/request.h"
#include "model/goods.h"
#include "model/notices.h"
#include "model/user.h"
#include "model/wish.h"
#include "ui/colors.h"
#include "ui/doors/city.h"
#include "ui/doors/popups.h"
#include "ui/effects/winnings.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"

#include <deque>

using proxy::userProxy;
using proxy::wishProxy;

namespace {
// Shows a card for each wish that can be made. A tap runs through choose and send into a queue,
// and sendNext has one request under way at a time. Its reply updates wishProxy and fires a
// notice, which comes back to this class as the number and sparks of showReward.
class SceneWish : public CityPanel {
public:
    SceneWish() : CityPanel("layout/Scene_Wish.csb", 102319) {
        setVisible(false);  // until the server has told what is left today
        setTaps(layout, {{"details", [] { Toast::show(text(102327)); }}});
        for (auto* each : WishRow::KINDS) {
            Button& button = this->button(*each);
            button.find<Image>("head").setPicture(each->picture);
            button.onTap([this, each] { choose(*each); });
            button.setPress({.slack = 20});
        }
        // The reward arrives as a notice with the total income and its multiplier. The multiplier
        // is raised to at least 1, because showReward divides by it.
        listen(this, notice::WISH_COMPLETE_POP, [this](const Value& luck) {
            showReward(luck["inCome"].num(), std::max<int64_t>(1, luck["calculation"].num()));
        });

        Alert::showLoading();
        Request::send("Building_Refresh_WishTimes", {},
            {.success = storeWishes,
                .screen = on(this,
                    [this](const Value&) {
                        setVisible(true);
                        // Decided once, on opening: with no free wishes left at that moment, gold
                        // is taken without a question for as long as the panel lives.
                        asksFirst = wishProxy.getFreeWishes() > 0;
                        keep(*this, [this] { refresh(); });
                    }),
                .finished = on(this, [this] {
                    // Not at once: what can't be sent ends before this panel is on the screen.
                    if (!visible()) after(this, 0, [this] { close(); });
                })});
    }

private:
    // Static, so it needs no panel. The opening request and the wishes both pass through it, which
    // makes the server's latest count the one that refresh shows.
    static void storeWishes(const Value& reply) {
        applyReply(reply);
        wishProxy.setRemainTimes(reply["totalCount"]);
    }

    Button& button(const Resource& of) const { return layout.find<Button>(fmt::format("btn_{}", of.key)); }

    // Shows the stored counts without subtracting queued wishes, unlike isFree. With 3 free wishes
    // text_free ends in ": 3"; with none it changes its label and gives the remaining times.
    void refresh() {
        const int free = wishProxy.getFreeWishes();
        for (auto* each : WishRow::KINDS) showWish(*each, free > 0);
        layout.find("coin_left").setVisible(free > 0);
        layout.find("coin_right").setVisible(free > 0);
        setTexts(layout, {{"text_free", free > 0 ? fmt::format("{}: {}", text(133163), free)
                                                 : fmt::format("{}: {}", text(122060), wishProxy.getRemainTimes())},
                             {"steel_num", UserProxy::formatResource(userProxy.stock(resource::steel))}});
        layout.find("steel").setVisible(userProxy.getLevel() >= 10);
    }

    void showWish(const Resource& of, bool isFree) {
        Button& card = button(of);
        const bool isOpen = userProxy.getLevel() >= of.castleLevel;
        card.setEnabled(isOpen);
        card.find("open").setVisible(isOpen);
        card.find("locked").setVisible(!isOpen);
        card.find("head").setGray(!isOpen);
        card.find("free").setVisible(isFree);
        card.find("paid").setVisible(!isFree);
        // The well's level picks the table row and the resource's member pointer picks the column;
        // what getResWish returns is added on top.
        const int64_t amount = config::tempWish[wishProxy.getWishingWellLevel()].*of.amount;
        setTexts(card, {{"textnum", number_format(amount + wishProxy.getResWish(of.key))},
                           {"textnum_gold", text(102326) + number_format(wishProxy.getWishGold(of.key))},
                           {"textOpenLevel", text(102299, of.castleLevel)}});
    }

    // Those who came with free wishes are told once that they have run out.
    void choose(const Resource& of) {
        // A wish is sent straight away while a free one is left over, or once asking has been
        // switched off.
        if (isFree() || !asksFirst) return send(of);
        static constexpr int WISH_ITEM = 200031;
        // The answer comes later, so the reference is kept until then. It refers to an entry
        // behind WishRow::KINDS, not to a local of this method.
        Alert::Question question{.words = text(102329),
            .button = text(108591),
            .price = wishProxy.getWishGold(of.key),
            .then = on(this, [this, &of] { send(of); })};
        // The second choice, using an item, is offered when at least one is held.
        if (const int held = int(proxy::goodsProxy.getGoodsNum(WISH_ITEM)))
            question.other = {
                text(102137), [held] { cls::GoodsUseItem.show(WISH_ITEM, held, applyReply); }, "goods/item031.png"};
        Alert::ask(std::move(question));
    }

    // One after the other: an older answer would bring back wishes that are gone.
    void send(const Resource& of) {
        // isFree is asked before the new entry is in the queue, so a wish doesn't count itself,
        // and whether it is paid stays fixed from here on.
        wishes.push_back({&of, !isFree()});
        // A size of 1 means that nothing was under way. Otherwise the finished callback below gets
        // to this wish in its turn.
        if (wishes.size() == 1) sendNext();
    }

    // Needs a queue that isn't empty. The wish stays at the front until its request has finished,
    // so isFree goes on counting it and send starts no second request.
    void sendNext() {
        const auto [of, isPaid] = wishes.front();
        Request::send("Building_Fountain_Wish", {{"resName", of->key}},
            {.success =
                    [](const Value& reply) {
                        // Counts and goods are stored before the notice goes out, so its listeners
                        // find the new state.
                        storeWishes(reply);
                        applyGoods(reply, "haveGift");
                        fire(notice::WISH_COMPLETE_POP,
                            {{"inCome", reply["inCome"]}, {"calculation", reply["calculation"]}});
                    },
                .screen = on(this,
                    [this, isPaid = isPaid](const Value& reply) {
                        // Switched off by the answer, not by the confirmation: another tap for
                        // gold in between is asked about again.
                        if (isPaid) asksFirst = false;
                        showWinnings(itemsOf(reply["haveGift"]));
                    }),
                .finished = on(this, [this] {
                    // Has to come before sendNext, which reads the front and would otherwise send
                    // the same wish twice.
                    wishes.pop_front();
                    if (!wishes.empty()) sendNext();
                })});
    }

    // Queued wishes are taken off the stored count. With 2 free ones, the first tap sees 2 > 0 and
    // the second 2 > 1, both free; the third sees 2 > 2 and costs gold.
    bool isFree() const { return wishProxy.getFreeWishes() > int(wishes.size()); }

    // --- What a wish has brought

    void showReward(int64_t income, int64_t times) {
        // The income already contains the multiplier, so it is divided out first: 3000 at 3 times
        // shows "+1000" and then "×3". times must not be 0.
        Node& image = layout.find("image");
        const Size size = image.size();
        for (int i = 1; i <= 9; ++i) addSparks(i, {size.width / 2, size.height / 2}, 2);
        if (told) told->remove();  // of a wish just before
        // Held weakly, as the number removes itself when its run ends after a second.
        told = addNumber("+" + number_format(income / times), {size.width / 2, size.height / 2});
        told->run(sequence(scaleBy(0.5, 2), fadeOut(0.5), removeSelf()));
        // Half a second is when the first number has finished growing and starts to fade.
        if (times > 1)
            after(&image, 0.5, [this, times, at = Vec2{size.width * 4 / 5, size.height / 3}] {
                addSparks(10, at, 1);
                addNumber(fmt::format("×{}", times), at)
                    .run(sequence(scaleTo(0.2, 2), scaleTo(0.2, 1), delay(0.6), removeSelf()));
            });
        // From three times on, the background also pulses twice, in step with the multiplier.
        if (times > 2)
            layout.find("bg").run(sequence(delay(0.5), repeat(2, sequence(scaleTo(0.1, 1.1f), scaleTo(0.1, 1)))));
    }

    void addSparks(int number, Vec2 at, float scale) {
        auto& sparks = layout.find("image").add<Particles>(fmt::format("particle/WishPoolReward_{}.plist", number));
        sparks.setPosition(at);
        sparks.setScale(scale);
        sparks.run(sequence(delay(3), removeSelf()));
    }

    // The label stays until it is removed, so callers end its actions with removeSelf.
    Text& addNumber(const std::string& number, Vec2 at) {
        auto& label = layout.find("image").add<Text>(number, 48.f, COLOR_GOLDEN);
        label.setStyle({.size = 48, .bold = true, .title = true});
        label.setOutline(3, COLOR_INK);
        label.setAnchor({0.5f, 0.5f});
        label.setPosition(at);
        return label;
    }

    // One queued wish; the resource is pointed to, not owned.
    struct Made {
        const Resource* of;
        bool isPaid;
    };
    std::deque<Made> wishes;  // without an answer yet
    Weak<Text> told;
    bool asksFirst = false;  // before the next wish for gold
};
const bool opened = cls::SceneWish.opens<SceneWish>();
}  // namespace
