// The leader and the officers give the prizes of an honor city to members of the alliance, one at a time.
#include "engine/layout.h"
#include "engine/listview.h"
#include "kingdom/honorcity.h"
#include "link/request.h"
#include "model/alliance.h"
#include "model/system.h"
#include "model/user.h"
#include "tables/goods.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/outside.h"
#include "ui/popups/listpopup.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::spaProxy;

// Gives the boxes or the special prize of one honor city to members of the alliance. The free
// functions read stock and item from the city's data and decide who may give; other screens use
// them too. The layer loads the records of past gifts, adds them up by member and lists the
// members by rank. Giving sends one piece, stores the new stock in the shared city data and loads
// the records again, so both figures follow the server.
constexpr const char* LAYOUT = "layout/Layer_give_reward_honorcity.csb";

// The stock is a map from item to the count that is left.
static Value stockOf(const HonorCity& city, Prize prize) {
    constexpr int BOXES = 2;  // the last of the three tiers
    return prize == Prize::Special ? city.specialRewards : city.firstRewards[BOXES];
}

int64_t prizesLeft(const HonorCity& city, Prize prize) {
    // Returns in the first pass, so only the first item counts; an empty stock falls through to 0.
    for (auto [item, count] : stockOf(city, prize).members()) return count.num();
    return 0;
}

// A box has a fixed item, while the special prize is the first key in the city's stock. The result
// is 0 if that stock is empty, which specialOf() turns into an empty list.
int prizeItem(const HonorCity& city, Prize prize) {
    constexpr int BOX = 201268;
    if (prize == Prize::Box) return BOX;
    for (auto [item, count] : city.specialRewards.members()) return int(toNumber(item));
    return 0;
}

Items specialOf(const HonorCity& city) {
    const int item = prizeItem(city, Prize::Special);
    return item ? Items{goodsItem(item)} : Items{};
}

// Lower numbers are higher ranks: roles 1 and 2 may give, while role 3 gets the message and false.
// Someone without an alliance gets false with no message.
bool mayHandOut() {
    constexpr int OFFICER = 2;
    const auto& user = proxy::userProxy;
    if (user.guildId && user.guildRole > OFFICER) Toast::show(text(-6002));
    return user.guildId && user.guildRole <= OFFICER;
}

namespace {
class LayerHonorCityAwardRecord : public ListPopup {
public:
    explicit LayerHonorCityAwardRecord(const std::vector<Value>& records) : ListPopup(110110) {
        // Walks backwards, so the record that came last stands on top.
        for (auto each = records.rbegin(); each != records.rend(); ++each) {
            const Value& record = *each;
            const auto* item = config::tempGoods.find(int(record["code"].num()));
            Node& row = list.addRow(Layout::loadNode("layout/Node_HonorCityDetail.csb"));
            setTexts(row, {{"txt_date", SystemProxy::formatDate(record["time"].num() / 1000)},
                              {"txt_words", text(123071, record["sendName"].text(), record["toName"].text(),
                                                item ? text(item->name) : "", record["num"].num())}});
        }
        if (!list.rowCount()) addHeading(109241);
        fit();
    }
};

class LayerHonorCityGiveReward : public ScreenLayer {
public:
    // Keeps the coordinates and not the city, whose data may change while the layer is open. The
    // item is settled once, here.
    LayerHonorCityGiveReward(const HonorCity& city, Prize prize)
        : ScreenLayer(LAYOUT, 123066), x(city.posX), y(city.posY), prize(prize), item(prizeItem(city, prize)) {
        showItems(layout.find("prize"), {goodsItem(item)});
        setTexts(layout, {{"txt_prize", config::tempGoods[item].name.id}});
        setTaps(layout, {{"btn_records", [this] { showPopup<LayerHonorCityAwardRecord>(records); }}});
        keep(*this, [this] { showLeft(); });
        load();
    }

private:
    void showLeft() {
        // Fetched anew each time, so the figure follows the stock that give() has stored. If the
        // city isn't found, the old text stays.
        const HonorCity* city = spaProxy.getCity(x, y);
        if (!city) return;
        const Value all = prize == Prize::Box ? city->firstRewardsNum : city->specialRewardsNum;
        setTexts(layout, {{"txt_left", shareText(prizesLeft(*city, prize), all.num())}});
    }

    void load() {
        Request::send("CS_FAMOUS_CITY_REWARDS_RECORDS", {}, {.screen = on(this, [this](const Value& reply) {
            const auto* row = SpaProxy::getHonorCity(x, y);
            // load() runs again after each gift, so the old records must go first or they would be
            // counted twice.
            records.clear();
            // The reply groups records by the key of the city; those of its other prizes are
            // dropped.
            for (Value each : reply["rewardRecords"][row->key])
                if (each["code"].num() == item) records.push_back(each);
            showMembers();
        })});
    }

    void showMembers() {
        constexpr int LEADER = 1, NEWCOMER = 5;
        std::map<std::string, int64_t> got;
        // Adds up by member: records of 1 and 2 for the same uid make 3. Someone without a record
        // gets 0 when got[] is read below.
        for (auto& each : records) got[each["toUid"].text()] += each["num"].num();
        // Holds the scroll position through the rebuild, so the list doesn't jump after each gift.
        const float fromTop = list.offset().y + list.innerSize().height;
        list.clear();
        for (int role = LEADER; role <= NEWCOMER; ++role) {
            const auto members = proxy::unionMemberProxy.getData(role);
            if (members.empty()) continue;
            Node& rank = list.addRow(Layout::loadPart("layout/Scene_Search.csb", "rank"));
            // Pictures and titles count ranks the other way round: role 1 takes alliance_5.png and
            // R5Name, role 5 takes alliance_1.png and R1Name.
            rank.find<Image>("img_rank").setPicture(fmt::format("common/alliance_{}.png", 6 - role));
            const std::string title = proxy::userProxy.getGuildInfo()[fmt::format("R{}Name", 6 - role)].text();
            setTexts(rank, {{"txt_title", title}});
            for (auto* member : members) addMember(*member, got[member->uid]);
        }
        list.setOffset({0, fromTop - list.innerSize().height});
    }

    void addMember(const Member& member, int64_t got) {
        Node& row = list.addRow<FormNode>(LAYOUT, "member");
        row.setName("member_" + member.uid);
        updateHead(row.find<Image>("img_head"), member.image, member.head);
        setTexts(row, {{"txt_name", member.name}, {"txt_got", fmt::format("{}: {}", text(114126), got)}});
        setTaps(row, {{"btn_give", [this, uid = member.uid] { give(uid); }, "sound23"}});
    }

    void give(const std::string& uid) {
        // The success step holds copies of x and y, so storing the new stock needs nothing from
        // the layer. The records are then loaded again for the members' totals.
        submit({.message = "CS_FAMOUS_CITY_DISTRIBUTION_REWARDS",
            .content = {{"poX", x}, {"poY", y}, {"toUid", uid}, {"type", int(prize)}, {"num", 1}},
            .success =
                [x = x, y = y](
                    const Value& reply) { spaProxy.updateData(x, y, reply["specialRewards"], reply["firstRewards"]); },
            .screen = on(this, [this](const Value&) { load(); })});
    }

    const int x, y;
    const Prize prize;
    const int item;
    std::vector<Value> records;  // of this city and prize
    ListView& list = layout.find<ListView>("list");
};
}  // namespace

// The city is needed only while the layer is being built, as the constructor takes its coordinates
// and item from it.
void openHandOut(const HonorCity& city, Prize prize) { showPopup<LayerHonorCityGiveReward>(city, prize); }
