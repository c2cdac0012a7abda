// The buildings of the home city, by site.
#pragma once
#include "model/state.h"
#include "tables/buildings.h"

namespace building {
enum Status { idle = 0, upgrading = 1, working = 2 };  // upgrading at level 0: under construction
}  // namespace building

constexpr int noSite = -1;

// All times are in seconds.
struct Building {
    struct Material {  // in production or waiting for it
        int code = 0;
        Seconds needTime;
        FIELDS(code, needTime)
    };

    int64_t id = 0;  // 0: one that the server doesn't know
    int code = 0, level = 0, location = 0, status = 0;
    JobTime beginUpgradeTime, endUpgradeTime, beginDestroyTime, endDestroyTime;
    bool canAskForHelp = false;  // the alliance, with the running job

    JobTime trainningBeginTime, trainningEndTime;  // troops
    int trainningNum = 0, trainningCode = 0;
    JobTime productBeginTime, productEndTime;  // traps
    int productId = 0, productNum = 0;
    JobTime studyBeginTime, studyEndTime;  // the college
    int studyCode = 0;
    JobTime workBeginTime, workEndTime;  // the blacksmith
    int makeEquipCode = 0;
    Value needEquip, materialCodes;

    Seconds speedUpBeginTime, speedUpEndTime;  // boost of a resource building
    Seconds lastCollectTime;
    Value aidInfo;  // of the embassy

    std::vector<Material> materialIds;  // the material workshop's queue, the first in production
    std::vector<int> finishIds;         // materials to collect
    int usedSize = 0;                   // open places of the queue
    JobTime startProduceTime;           // of the first
    int buyRemainTimes = 0;
    Seconds firstBuyTime;

    FIELDS(id, code, level, location, beginUpgradeTime, endUpgradeTime, beginDestroyTime, endDestroyTime, status,
        canAskForHelp, trainningBeginTime, trainningEndTime, trainningNum, trainningCode, productBeginTime,
        productEndTime, productId, productNum, studyBeginTime, studyEndTime, studyCode, makeEquipCode, needEquip,
        materialCodes, workBeginTime, workEndTime, speedUpBeginTime, speedUpEndTime, lastCollectTime, aidInfo,
        materialIds, finishIds, usedSize, startProduceTime, buyRemainTimes, firstBuyTime)

    bool isTornDown() const { return endDestroyTime > endUpgradeTime; }
};

struct TimeLeft {
    int64_t seconds = 0;
    std::string_view speedUp;  // the message that buys the rest; empty when nothing runs
    int64_t total = 0;
    int64_t free = 0;  // the last seconds of it, which cost nothing
};

struct ToBeBuilt {
    int code = 0;
    std::string icon, img, name;
};

class BuildingProxy : public Owner {
public:
    static constexpr int locationMaxInner = 19, locationMax = 54;  // outer sites begin behind the inner ones

    void setData(const Value& flatList);  // of the login and after healing
    void setBuilding(const Value& record);
    void removeBuildingById(int64_t id);
    void setLastCollectTime(int code, const Value& milliseconds);
    void setLv(int site, int level);
    void setStatus(int site, int status);

    // Records keep their places while they stand: write to them, but hold the id.
    const std::map<int, Building>& getBuildings() const { return buildings; }  // by site
    Building* getBuilding(int site);
    Building* getBuildingById(int64_t id);
    Building* getBuildingByCode(int code) const;                          // the first by site
    const std::vector<Building*>& getBuildingByCodeList(int code) const;  // by site: farms, hospitals, …
    Building* getHighest(int code) const;
    int getLevel(int code) const;  // the highest of that code, 0 without one
    std::vector<int> levelsOf(int code) const;
    int levelAt(int site);
    int statusAt(int site);

    static bool isOuterBuilding(int code);
    static bool isProductBuildingByCode(int code);  // brings resources
    static bool isArmsBuilding(int code);           // trains soldiers
    bool isSpeedState(int site);                    // a boost runs

    TimeLeft getTimeLeft(const Building& of) const;

    int getMaxDefenseValue() const;     // of the wall at its level
    int getOldMaxDefenseValue() const;  // at the level below
    int getTrapCapacity() const;        // with the buff

    int countBuildings(int code) const { return int(getBuildingByCodeList(code).size()); }
    std::vector<ToBeBuilt> getInnerToBeBuilt() const;
    std::vector<ToBeBuilt> getOuterToBeBuilt() const;

    // Where a building stands or can go; noSite when nowhere.
    int siteFor(int code) const;
    int freeOuterSite() const;
    int siteForMission(int mission) const;

    bool canUpgrade(const Building& of) const;
    int missingAge(const Building& of) const;  // of the kingdom, that has to begin before; 0 none
    static bool canPayUpgrade(const Building& of);
    static bool hasUpgradeItem(const Building& of);
    bool hasNeededBuildings(const Building& of) const;

    int preBuiltCode = 0;  // outer building completed last, 0 none

private:
    void index();
    int siteByLevel(int code, int lowest, int below) const;
    int firstFreeSite(int code) const;

    std::map<int, Building> buildings;
    std::unordered_map<int64_t, Building*> byId;
    std::unordered_map<int, std::vector<Building*>> byCode;
};

namespace proxy {
inline BuildingProxy& buildingProxy = stateObject<BuildingProxy>();
}
