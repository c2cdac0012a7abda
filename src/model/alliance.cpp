/*
 * Keeps what the server tells of the player's alliance and answers questions about it. Replies and
 * pushes arrive through the tables of keys below or through load(), and setData() of the members,
 * requests for help and goods replaces what was held. The getters filter and sort anew on each
 * call, because much depends on the present time. Technologies have no store here: they are read
 * from userProxy's guild info.
 */
#include "model/alliance.h"

#include "model/notices.h"
#include "model/stateobject.h"
#include "model/system.h"
#include "model/user.h"
#include "rules/bonuses.h"
#include "rules/day.h"
#include "tables/text.h"
#include "tables/war.h"

template UnionMemberProxy& stateObject<UnionMemberProxy>();
template UnionHelpProxy& stateObject<UnionHelpProxy>();
template UnionGiftProxy& stateObject<UnionGiftProxy>();
template UnionGoodsProxy& stateObject<UnionGoodsProxy>();
template UnionLists& stateObject<UnionLists>();

using namespace proxy;

static const ReplyKey keys[] = {
    {"needHelp", [](const Value& requests) { unionHelpProxy.setData(requests); }},
    {"storeItemList", [](const Value& stock) { unionGoodsProxy.setData(stock); }},
    {"guildActivityMap", [](const Value& log) { unionLists.guildActivityMap = unpacked(log); }},
};
static const PushCommand push(Push::helpRequests, [](const Value& body) {
    // A push without the list must stop here, since setData() would empty both lists of requests.
    if (!body["needHelp"]) return;
    unionHelpProxy.setData(body["needHelp"]);
});

// Used with std::greater, this puts those online first, then the stronger; the uid settles ties,
// so the order doesn't jump between calls. The view points into the member and must not outlive
// it.
static auto standing(const Member& of) { return std::tuple(of.isOnline, of.force, std::string_view(of.uid)); }

void UnionMemberProxy::setData(const Value& guildInfo) {
    // Guild info that says nothing of members leaves them as they are, while no guild info at all
    // empties the list.
    if (guildInfo && !guildInfo["members"]) return;
    // Members named again are moved back with their old fields, and the new record is laid over
    // them. Those not named stay in `known` and vanish with it.
    auto known = std::exchange(members, {});
    for (Value member : guildInfo["members"]) {
        if (auto old = known.extract(member["uid"].text())) members.insert(std::move(old));  // some replies tell less
        addMember(member);
    }
    fill(requests, guildInfo["requests"]);
    std::ranges::sort(requests, std::greater(), standing);
}

void UnionMemberProxy::addMember(const Value& record) {
    const std::string uid = record["uid"].text();
    if (uid.empty()) return log("A member of the alliance without an id is dropped");
    fill(members[uid], record);
}

// The pointers lead into `members` and hold only as long as that member is kept, so don't store
// them across a setData().
std::vector<const Member*> UnionMemberProxy::getData(int role) const {
    std::vector<const Member*> list;
    for (auto& [uid, member] : members)
        if (member.guildRole == role) list.push_back(&member);
    std::ranges::sort(list, std::greater(), [](auto* member) { return standing(*member); });
    return list;
}

const Member* UnionMemberProxy::getMemberByUid(const std::string& uid) const {
    auto member = members.find(uid);
    return member == members.end() ? nullptr : &member->second;
}

int64_t UnionMemberProxy::getAlliancePower() const {
    int64_t sum = 0;
    for (auto& [uid, member] : members) sum += member.force;
    return sum;
}

// Rank runs against role: the leader's role 1 gives rank 5, role 5 gives rank 1. Without an
// alliance or a role it is 0.
int UnionMemberProxy::getRank() { return userProxy.guildId && userProxy.guildRole ? 6 - userProxy.guildRole : 0; }

const Member* UnionMemberProxy::getLeader() const {
    auto leaders = getData(1);
    return leaders.empty() ? nullptr : leaders.front();
}

const Member* UnionMemberProxy::getLeaderToVisit() const {
    // The message doesn't end the method; the search below still decides. A player who leads the
    // alliance gets null, as there is nobody else to visit.
    if (!userProxy.guildId) fire(notice::TOAST, {{"text", text(108105)}});
    auto* leader = getLeader();
    return leader && leader->uid != UserProxy::uid ? leader : nullptr;
}

bool UnionMemberProxy::canLeaderBeReplaced() const {
    auto* leader = getLeader();
    // Possible from exactly ten days after the leader's last load; without a leader the answer is
    // no.
    return leader && proxy::now() - leader->lastLoadTime >= 10 * day::SECONDS;
}

static bool hasHelped(std::string_view helpers) {
    // Ids are compared whole, piece by piece: in "12;34" the id "2" isn't found. An empty list
    // means no help yet.
    while (!helpers.empty())
        if (Cell::cut(helpers, ';') == UserProxy::uid) return true;
    return false;
}

void UnionHelpProxy::setData(const Value& needHelp) {
    own.clear();
    others.clear();
    for (auto& request : read<std::vector<HelpRequest>>(unpacked(needHelp))) {
        // The player's own requests are kept even when complete. Those of others stay only while
        // help is wanted and the player hasn't given any, so 5 of 5 is dropped.
        if (request.uid == UserProxy::uid) own.push_back(std::move(request));
        else if (request.count < request.totalCount && !hasHelped(request.helpPeople))
            others.push_back(std::move(request));
    }
}

void UnionHelpProxy::remove(int64_t id) {
    // The id -1 clears all requests of others; the player's own are untouched.
    std::erase_if(others, [&](auto& request) { return id == -1 || request.id == id; });
}

void UnionGiftProxy::load(Request::Callbacks callbacks) {
    // The success callback is taken over here to store the reply, so a caller must use one of the
    // others.
    callbacks.success = on(this, [this](const Value& reply) { setData(reply); });
    Request::send("CS_GET_GUILD_GIFT_LIST", {}, std::move(callbacks));
}

std::vector<GiftRecord> UnionGiftProxy::getGifts() const {
    auto all = read<std::vector<GiftRecord>>(gifts["gifts"]);
    // Only gifts still waiting run out, at the very second of `expired`; those no longer waiting
    // stay in the list whatever their date.
    std::erase_if(all, [](auto& each) { return each.status == GiftRecord::Waiting && each.expired <= proxy::now(); });
    return all;
}

int UnionGiftProxy::getUnreadGift() const {
    return int(std::ranges::count(getGifts(), GiftRecord::Waiting, &GiftRecord::status));
}

std::vector<Value> UnionGiftProxy::getChests() const {
    std::vector<Value> chests;
    for (Value chest : gifts["treasury"])
        if (read<Seconds>(chest["expired"]) > proxy::now()) chests.push_back(chest);
    return chests;
}

int UnionGiftProxy::getUnreadTreasury() const {
    return int(std::ranges::count_if(getChests(), [](const Value& chest) {
        // A chest counts while it waits for the player and has shares left; one without a list of
        // uids isn't counted.
        return chest["status"].num() == GiftRecord::Waiting && chest["uids"] && chest["uids"].size() < shares;
    }));
}

void UnionGoodsProxy::setData(const Value& storeItemList) {
    stock.clear();
    for (auto [code, count] : unpacked(storeItemList).members())
        stock.push_back({int(toNumber(code)), int(count.num())});
    // Sorted by the order in the shop and, where that is equal, by code, so that the result
    // doesn't depend on the reply.
    std::sort(stock.begin(), stock.end(), [](auto& a, auto& b) {
        return std::pair(config::tempGoods[a.code].alliance_order, a.code) <
               std::pair(config::tempGoods[b.code].alliance_order, b.code);
    });
}

std::vector<const GoodsRow*> UnionGoodsProxy::getCatalogue() {
    std::vector<const GoodsRow*> rows;
    // An alliance_order of 0 keeps a row out of the catalogue. The stable sort leaves rows of
    // equal order as they are in the table.
    for (auto& row : config::tempGoods)
        if (row.alliance_order) rows.push_back(&row);
    std::stable_sort(rows.begin(), rows.end(), [](auto* a, auto* b) { return a->alliance_order < b->alliance_order; });
    return rows;
}

std::vector<UnionTechProxy::Floor> UnionTechProxy::getData() {
    // The highest floor with a row that skillLevel has reached, plus the next one as an outlook.
    // If floor 2 is the highest reached, three are built and the rows of floor 4 are skipped; if
    // none is reached, the first is shown.
    size_t open = 0;
    for (auto& row : config::tempAllianceScience)
        if (row.points <= userProxy.skillLevel) open = std::max<size_t>(open, row.floor);
    std::vector<Floor> floors(open + 1);
    // Floors count from 1 and the list from 0; a floor of 0 in the table would make at() throw.
    for (auto& row : config::tempAllianceScience)
        if (size_t(row.floor) <= floors.size()) floors.at(row.floor - 1).push_back(&row);
    // Past the topmost floor the extra one finds no rows and is taken off again.
    if (floors.back().empty()) floors.pop_back();
    return floors;
}

bool Technology::isRising() const { return levelUpEndTime > proxy::now(); }

Technology UnionTechProxy::getTechnology(int code) { return read<Technology>(userProxy.getGuildInfo()["skill"][code]); }

double UnionTechProxy::getBuffValue(int code) {
    return bonuses::ofTechnology(code, getTechnology(code).reached()).value;
}

int64_t UnionTechProxy::getTechCount() {
    // Adds up levels, not technologies: three of them at levels 3, 5 and 2 give 10.
    int64_t sum = 0;
    for (auto [code, skill] : userProxy.getGuildInfo()["skill"].members()) sum += skill["level"].num();
    return sum;
}
