// The player's alliance: members, help, gifts, store, donations and technology. Its record is userProxy.getGuildInfo().
#pragma once
#include "link/request.h"
#include "model/state.h"
#include "tables/goods.h"
#include "tables/realm.h"

struct Member {
    std::string uid, name, head;
    int image = 0;
    int64_t guildId = 0;
    int guildRole = 0;  // 1 leader to 5
    bool isOnline = false;
    int64_t force = 0;
    Seconds lastLoadTime;
    int x = 0, y = 0;
    int level = 0;  // of his castle
    FIELDS(uid, name, head, image, guildId, guildRole, isOnline, force, lastLoadTime, x, y, level)
};

class UnionMemberProxy : public Owner {
public:
    void setData(const Value& guildInfo);                                // nothing for a player who has left
    std::vector<const Member*> getData(int role) const;                  // those online first, then by power
    const std::vector<Member>& getRequests() const { return requests; }  // to join; for leader and officers
    const Member* getMemberByUid(const std::string& uid) const;
    void addMember(const Value& member);

    int getMemberCount() const { return int(members.size()); }
    int64_t getAlliancePower() const;
    static int getRank();                    // of the player: 5 leader to 1, 0 without an alliance
    bool canLeaderBeReplaced() const;        // the leader has been away for ten days
    const Member* getLeaderToVisit() const;  // where he lives; none for the leader himself

private:
    const Member* getLeader() const;

    std::unordered_map<std::string, Member> members;
    std::vector<Member> requests;
};

struct HelpRequest {
    int64_t id = 0;
    std::string uid, head;  // of the member who asks
    int image = 0;
    int type = 0;                   // 1 building, 2 healing, 3 research, 4 forging
    int count = 0, totalCount = 0;  // helps
    std::string helpPeople;         // who has helped: "1001;1002"
    int buildingCode = 0, buildingLevel = 0, taskId = 0, equipCode = 0;
    FIELDS(id, uid, head, image, type, count, totalCount, helpPeople, buildingCode, buildingLevel, taskId, equipCode)
};

class UnionHelpProxy : public Owner {
public:
    void setData(const Value& needHelp);
    const std::vector<HelpRequest>& getOwn() const { return own; }
    const std::vector<HelpRequest>& getData() const { return others; }  // that the player can help
    void remove(int64_t id);                                            // helped; -1 for all

private:
    std::vector<HelpRequest> own, others;
};

struct GiftRecord {  // of CS_GET_GUILD_GIFT_LIST
    enum Status { Taken = 2, Waiting = 3 };
    Value _id;
    int code = 0, status = 0;
    Seconds expired;
    FIELDS(_id, code, status, expired)
};

class UnionGiftProxy : public Owner {
public:
    static constexpr size_t shares = 20;  // of a chest

    void load(Request::Callbacks callbacks = {});
    void setData(const Value& content) { gifts = content; }  // of CS_GET_GUILD_GIFT_LIST
    const Value& getData() const { return gifts; }
    std::vector<GiftRecord> getGifts() const;  // all but those that have lapsed
    std::vector<Value> getChests() const;      // of the treasury; likewise
    int getUnreadGift() const;
    int getUnreadTreasury() const;
    int getUnreadSum() const { return getUnreadGift() + getUnreadTreasury(); }

private:
    Value gifts;
};

class UnionGoodsProxy : public Owner {
public:
    void setData(const Value& storeItemList);
    const std::vector<Amount>& getData() const { return stock; }  // in the order of the catalogue
    static std::vector<const GoodsRow*> getCatalogue();           // all that the alliance can stock

private:
    std::vector<Amount> stock;
};

struct Technology {                // as far as the alliance is with it
    int level = 0;                 // the next one already while it is being raised
    int donate = 0;                // stars filled since the last level
    int64_t exp = 0;               // in the next star
    std::string needRes = "food";  // or wood: what donations cost
    JobTime levelUpStartTime, levelUpEndTime;
    FIELDS(level, donate, exp, needRes, levelUpStartTime, levelUpEndTime)

    bool isRising() const;
    int reached() const { return level - isRising(); }
};

struct UnionTechProxy {
    static Technology getTechnology(int code);
    using Floor = std::vector<const AllianceScienceRow*>;
    static std::vector<Floor> getData();   // the floors open at the alliance's technology level
    static double getBuffValue(int code);  // in force now: 0.04 is four percent
    static int64_t getTechCount();         // levels of all technologies
};

// What one screen loads and another shows.
struct UnionLists : Owner {
    Value guildActivityMap;                           // the log, by place from "1"
    Value recommendedUnions;                          // alliances to join
    std::pair<std::string, Value> guildDonationList;  // dailyDonation, weekDonation or totalDonation, and its ranking
};

namespace proxy {
inline UnionMemberProxy& unionMemberProxy = stateObject<UnionMemberProxy>();
inline UnionHelpProxy& unionHelpProxy = stateObject<UnionHelpProxy>();
inline UnionGiftProxy& unionGiftProxy = stateObject<UnionGiftProxy>();
inline UnionGoodsProxy& unionGoodsProxy = stateObject<UnionGoodsProxy>();
inline UnionLists& unionLists = stateObject<UnionLists>();
}  // namespace proxy
