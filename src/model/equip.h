// The lord's equipment with its materials, soul stones and crystals: a box that the server sends when it is asked for.
// What can be forged at all stands in config::DB_tempEquips.
#pragma once
#include "model/buff.h"
#include "model/goods.h"

struct Equip {
    int64_t id = 0;
    int code = 0, level = 0;
    int quality = 0;                    // 0 to 5
    int state = 0;                      // 1 worn
    std::map<int, double> buffs;        // by code
    std::map<int, double> refineBuffs;  // offered by the last wash
    std::map<int, int64_t> crystals;    // ids by socket, from 0
    FIELDS(id, code, level, quality, state, buffs, refineBuffs, crystals)

    const EquipRow& row() const { return config::DB_tempEquips[code]; }
};

struct Crystal {
    int64_t id = 0;
    int code = 0, state = 0;  // 1 set into a piece
    int64_t exp = 0, num = 1;
    FIELDS(id, code, state, exp, num)

    const GoodsRow& row() const { return config::tempGoods[code]; }
};

namespace crystal {  // kinds by what they strengthen: the first field of their para
inline const std::vector<int> defense{65, 68, 71, 74}, life{66, 69, 72, 75}, attack{67, 70, 73, 76};
}

class EquipProxy : public Owner {
public:
    bool isLoaded() const { return loaded; }
    void load(std::function<void()> then = {});  // at once when the box is here, else after asking for it
    void setMyBoxData(const Value& storage);

    std::vector<const Equip*> getMyEquipData() const;             // by level, then quality
    std::vector<const Equip*> getMyEquipData(int forCode) const;  // those that may go into such a piece
    const Equip* getEquipById(int64_t id) const;
    void insertEquip(const Value& equip);  // a new one, or one that has changed
    void updateEquip(const Value& equip);
    void deleteEquipById(int64_t id);

    GoodsList getMyMaterialData() const;  // by kind, then quality
    GoodsList getMySpriteData() const;    // the soul stones
    void insertMaterial(int code, int64_t gained);
    void updateMaterial(int code, int64_t count);
    void deleteMaterialById(int code, int64_t spent);

    std::vector<const Crystal*> getCrystalData() const;  // by kind, then level
    std::vector<const Crystal*> getCrystalData(const std::vector<int>& kinds) const;
    const Crystal* getCrystalDataById(int64_t id) const;
    void updateCrystalState(int64_t id, int state);
    void deleteCrystal(int64_t id, int64_t count);          // fed to another
    void updateCrystal(int64_t id, const Value& upgraded);  // with more experience, or become another

    // What can be forged, by part (1 weapon to 6 leggings), plain or of sets; with a level only its band of five.
    static std::vector<const EquipRow*> getDataByType(int part, int level = 0);
    static std::vector<const EquipRow*> getEquipSetDataByIndex(int part, int level = 0);
    static std::vector<const EquipRow*> getEquipSetData(int setcode);
    bool getEquipCanProduct(const EquipRow& piece) const;
    static std::vector<BuffText> getEquipBuff(const EquipRow& piece, int quality);

private:
    bool hasMaterial(const EquipRow::Material& need) const;

    bool loaded = false;
    std::unordered_map<int64_t, Equip> equips;
    std::unordered_map<int64_t, Crystal> crystals;
    std::unordered_map<int, int64_t> materials;  // and soul stones: counts by item
    std::vector<std::function<void()>> waiting;  // for the box
};

namespace proxy {
inline EquipProxy& equipProxy = stateObject<EquipProxy>();
}
