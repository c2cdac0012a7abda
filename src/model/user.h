// The player: who he is, what he owns, and what the login tells of him.
#pragma once
#include "model/reward.h"
#include "model/state.h"
#include "tables/city.h"
#include "tables/resources.h"

#include <map>
#include <optional>

struct HeroRecruits {
    JobTime freeTime;   // of the next free one
    int freeTimes = 0;  // left
    int countTimes = 0, goodsTimes = 0;
    FIELDS(freeTime, freeTimes, countTimes, goodsTimes)
};

struct Goblins {                // those that run about the city
    std::map<int, int> points;  // by place: 0 gone, 1 there, 2 a golden one
    Seconds lastRefreshTime;
    int wave = -1, waveTimes = -1;  // none: no more come
    FIELDS(points, lastRefreshTime, wave, waveTimes)
};

struct BattleField {
    int status = 0;  // 1: the player takes part
    int fieldSid = 0;
    std::string fieldUrl;
    int x = 0, y = 0;
    FIELDS(status, fieldSid, fieldUrl, x, y)
};

struct Military {                             // the player's rank by military points
    int matrixRankScore = 0;                  // his points
    std::map<int, int> matrixMilitaryReward;  // by rank: 1 claimed
    int myRank = 0;
    Seconds endTime;
    Value rankList;
    FIELDS(matrixRankScore, matrixMilitaryReward, myRank, endTime, rankList)
};

struct RecommendedMission {
    int code = 0, step = 0;
    FIELDS(code, step)
};

// What screens read and write as it stands; applyReply takes these keys by their names. All times are in seconds.
struct Player {
    std::string name, head, userflag, language;  // head: an uploaded picture, empty for none
    int image = 0;                               // number of a built-in one
    int headFrame = 0, chatFrame = 0;            // around his picture and his words
    int kingdom = 0, x = 0, y = 0;               // the city's tile
    int isShowEquip = 1;
    Seconds firstLoadTime;  // first login of the account

    // Accounts
    std::string tokenId, installationId, googleId, googleEmail, facebookId;
    int channelSid = 0;               // on 1002 prices in gold are multiplied
    double channelGoodsMultiple = 1;  // by this
    int nva = 0;                      // 1: a newer version is out

    // Alliance
    int64_t guildId = 0, askForGuildId = 0;  // 0 none
    int guildRole = 0;                       // 1 leader to 5
    JobTime joinGuildTime;                   // 0 never
    int64_t lastQuitGuildId = 0;
    Seconds lastQuitGuildTime;
    int64_t guildHonor = 0;
    std::string guildShortName;
    int skillLevel = 0;       // of the alliance's technology
    Value guildCritDonation;  // by technology
    JobTime donationEndTime;  // when all donations are free again
    int isDonationCD = 0;
    int guildTreasureStatus = 0, guildTreasureStatusHelp = 0, guildTreasureRefreshStatus = 0;  // to look at

    // Power and deeds
    int64_t lordPower = 0, troopPower = 0, buildingPower = 0, sciencePower = 0, heroPower = 0;
    int64_t kills = 0, losses = 0, healedTroops = 0, scoutCount = 0;
    int64_t attackWins = 0, attackLosses = 0, defenseWins = 0, defenseLosses = 0;
    int passExploreMax = 0, killMonsterMaxLv = 0;
    int maxAction = 1;  // marches at a time, without buffs

    // Goods
    Costs safeStock, barnStock;       // what no one can plunder, and what is hidden away beside that
    std::map<int, Seconds> cityBuff;  // boosts in use, by item: their end
    HeroRecruits heroRecruitInfo;
    std::optional<Goblins> goblinInfo;

    // Logins, events and offers
    std::map<int, int> events;     // steps by event; -1 to claim, -2 claimed
    std::vector<int> levelReward;  // levels of the lord whose reward waits
    bool hasReward = false;        // there were some at the login
    int continuousLogin = 0;       // days
    Value continueLoginReward;     // {code, num} of each day
    int continuousLoginRewardCount = 0, canRewardLogin = 0;
    Seconds sevenFirstLoadTime, sevenEndTime;
    int sevenNumberOfDay = 0, sevenCompleteCount = 0;
    int shopEveryDayGift = 0, equipSetEveryDayGift = 0;
    int growthFundCount = 0, eightLoginCount = 0, kingHonorCount = 0;  // to claim
    Seconds packageNextRefreshReTime;
    Value vipPayPackage;                  // by VIP level
    Value eventPackageList, fetePackage;  // offers of events and of a feast
    int todayValueCode = 0;
    int randomDoubleType = 0, randomDoubleCode = 0;
    int kingLevelCode = 0, kingLevelState = 0;  // of the castle-level event; state 1: a reward waits
    JobTime openNextRefreshTime;
    std::vector<Reward> heavenRewards, heavenRewardsWon;  // items with their places on the wheel
    Value football;                                       // {score, freetimes}
    int christmasSocksIsOpen = 0, comment_reward = 0;
    int invitedNum = 0;
    std::string inviteCode;

    int worldCacheFlag = 0, worldCacheInsert = 5, worldCacheMaxCount = 10;  // how the world map keeps its pictures

    FIELDS(name, head, userflag, image, headFrame, chatFrame, x, y, firstLoadTime, channelSid, channelGoodsMultiple,
        nva, guildId, askForGuildId, guildRole, joinGuildTime, lastQuitGuildId, lastQuitGuildTime, guildHonor,
        guildCritDonation, isDonationCD, guildTreasureStatus, guildTreasureStatusHelp, guildTreasureRefreshStatus,
        passExploreMax, killMonsterMaxLv, maxAction, heroRecruitInfo, events, levelReward, continuousLogin,
        continueLoginReward, continuousLoginRewardCount, canRewardLogin, sevenFirstLoadTime, sevenEndTime,
        sevenNumberOfDay, sevenCompleteCount, shopEveryDayGift, equipSetEveryDayGift, growthFundCount, eightLoginCount,
        kingHonorCount, vipPayPackage, eventPackageList, fetePackage, todayValueCode, randomDoubleType,
        randomDoubleCode, kingLevelCode, kingLevelState, openNextRefreshTime, football, christmasSocksIsOpen,
        worldCacheFlag, worldCacheInsert, worldCacheMaxCount)
};

// The rest fires a notice when it changes. What a reply lacks changes nothing: updateEnergy(reply["manual"]).
class UserProxy : public Owner, public Player {
public:
    UserProxy();
    inline static std::string uid;  // outlives a reset

    void setData(const Value& reply);  // of the login; hands it to all other state objects, too

    const Costs& getStocks() const { return stocks; }
    int64_t stock(const Resource& of) const { return stocks.*of.amount; }  // userProxy.stock(resource::gold)
    int64_t setStock(const Resource& of, const Value& amount);             // gives the change
    int64_t gain(const Resource& of, int64_t amount) { return setStock(of, stock(of) + amount); }
    void setSafeStock(const Value& record);
    static std::string formatResource(int64_t amount);  // 999, 1.5K, 2.0M

    int getLevel() const { return castleLevel; }  // of the castle
    int getUserLevel() const { return level; }    // of the lord
    int64_t getExp() const { return exp; }
    int64_t getWholeExp() const;  // since the lord's first level
    void setCastleLevel(int level);
    void updateExp(const Value& exp, const Value& level = {});

    int getEnergy() const { return energy; }
    int getEnergyInterval() const;  // seconds a point
    Seconds energyRefreshTime;      // from which the next point counts
    void updateEnergy(const Value& energy);
    void refreshEnergy();

    int getVipLevel() const { return vipLevel; }
    int64_t getVipPoints() const { return vipPoints; }
    int64_t getVipEndTime() const { return vipEndTime; }
    bool vipIsActive() const;
    void updateVipLevel(const Value& level);
    void updateVipPoints(const Value& points);
    void updateVipEndTime(const Value& end);
    std::vector<Value> getVipPayItemList() const;
    bool hasFreeVipPackage() const;  // a package of the player's VIP level is free

    int64_t getPower() const { return power; }
    void updatePower(const Value& power);
    int getMaxAction() const;

    int getUnreadMailNum() const { return unreadMailNum; }
    void setUnreadMailNum(int count);
    void setBind(const Value& googleId, const Value& facebookId, const Value& googleEmail);
    bool isBindGoogleOrFacebook() const { return !googleId.empty() || !facebookId.empty(); }
    void setLanguage(const std::string& language);  // tells the server when another one is in use

    const Value& getGuildInfo() const { return guildInfo; }  // missing without an alliance
    void setGuildInfo(Value record);
    void changeGuildInfo(std::string_view key, const Value& value) {  // of a reply; what it lacks stays
        if (guildInfo && value) guildInfo = guildInfo.with(key, value);
    }
    void updateUnionData(const Value& reply);  // after joining or leaving
    double getRemainDonationCount() const;
    int64_t mayDonateAt() const { return joinGuildTime + 4 * 3600; }  // a new member waits

    const RecommendedMission& getRecommendedMission() const { return recommendedMission; }
    void setRecommendedMission(const Value& mission);
    const Value& getCapitalInfo() const { return capitalInfo; }  // the chapter: {index, code, state, total}
    void setCapitalInfo(const Value& chapter);
    bool isShowCapitalInfo() const { return capitalInfo && capitalInfo["state"].num() >= 0; }

    bool hasFinishedEvents() const;
    bool isOpenSevenTask() const;
    int getSevenTaskCompleteCount() const { return isOpenSevenTask() ? sevenCompleteCount : 0; }
    bool canOpenRandomDoublePackage() const { return randomDoubleType > 0 && randomDoubleCode > 0; }
    bool getFirstEventPackage() const { return firstEventPackage; }  // bought
    void setFirstEventPackage(const Value& bought);
    int64_t getPackageRefreshTime() const;  // seconds left
    void setHeavenRewards(const Value& packed);
    void setHeavenRewardsWon(const Value& packed);

    void setGoblin(const Value& record);
    int getGoblinNum() const;
    bool isGoldGoblin(int place) const;
    void catchGoblin(int place);

    const std::optional<Military>& getMilitaryData();  // what is there; asks anew when that is old
    void setMilitaryData();                            // asks the server
    void setMilitaryRewardData(const Value& claimed);
    void setMilitaryRewardScoreData(int score);
    int getMilitaryRankRewardCount() const;

    static constexpr int TREASURES_OPEN_AT = 6;  // getLevel
    int getTreasureCount() const;                // of the alliance's, to look at

    void setBattleField(const Value& record);
    const BattleField& getBattleField() const { return battleField; }
    void moveOnBattleField(int x, int y) { battleField.x = x, battleField.y = y; }
    bool isInBattleField() const { return battleField.status == 1; }
    bool isNowInBattleField() const;            // and looks at it
    Value withField(const Value& order) const;  // tells the server when the battle field's tiles are meant

private:
    void setPlayer(const Value& record);
    void setFigures(const Value& record);

    Costs stocks;
    int castleLevel = 0, level = 0;
    int64_t exp = 0;
    int energy = 0, vipLevel = 0;
    int64_t vipPoints = 0, power = 0;
    Seconds vipEndTime;
    int unreadMailNum = 0;
    Value guildInfo, capitalInfo;
    RecommendedMission recommendedMission;
    bool firstEventPackage = false;
    std::optional<Military> military;
    int64_t militaryDataTime = 0;
    BattleField battleField;
};

void applyWithLevel(const Value& reply);  // applyReply, where "lv" is the lord's level and not that of what he has done

// A lord as messages name him: the server numbers most; those of the map's castles have a name.
Value lordId(const std::string& uid);

void connectState();  // the request layer takes the player's id and token from here, and tells the time

namespace proxy {
inline UserProxy& userProxy = stateObject<UserProxy>();
}
