// The lord's equipment and its crystals: a box that the server sends when it is asked for. Materials and soul stones
// are items of the bag. What can be forged at all stands in config::DB_tempEquips.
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

// Pieces of one set and quality that are worn together.
struct EquipSetEffect {
    int setcode = 0, quality = 0, num = 0;
    FIELDS(setcode, quality, num)
};

enum class EquipSource { SoulStones = 1, Materials, Steel, Equipment };  // what Layer_Equipment_Get leads to

class EquipProxy : public Owner {
public:
    void load(std::function<void()> then = {});  // at once when the box is here, else after asking for it
    void loadWon(const Value& gains);            // anew, if pieces are among them: "500002|2"
    static void reload(int64_t id);              // a single piece
    void setData(const Value& storage);

    std::vector<const Equip*> getEquips() const;             // by level, then quality
    std::vector<const Equip*> getEquips(int forCode) const;  // those that may go into such a piece
    const Equip* getEquipById(int64_t id) const;
    const Equip* getWorn(int part) const;
    static std::vector<EquipSetEffect> getSetEffects(const std::vector<const Equip*>& pieces);  // from two on
    int64_t getPower(const Equip& equip) const;                                                 // with its crystals
    void insertEquip(const Value& equip);  // a new one, or one that has changed
    void updateEquip(const Value& equip);
    void deleteEquipById(int64_t id);  // its crystals are free again

    static GoodsList getMaterials();  // by kind, then quality
    static GoodsList getSoulStones();
    static GoodsList getMaterials(int kind);
    static std::vector<const GoodsRow*> getMaterialLine(const GoodsRow& material);  // in all its qualities
    static bool isSoulStone(int kind) { return kind >= 47 && kind <= 52; }

    std::vector<const Crystal*> getCrystalData() const;  // by kind, then level
    std::vector<const Crystal*> getCrystalData(const std::vector<int>& kinds) const;
    const Crystal* getCrystalDataById(int64_t id) const;
    void deleteCrystal(int64_t id, int64_t count);          // fed to another
    void updateCrystal(int64_t id, const Value& upgraded);  // with more experience, or become another

    // What can be forged, by part (1 weapon to 6 leggings), plain or of sets; with a level only its band of five.
    static std::vector<const EquipRow*> getPieces(int part, int level = 0);
    static std::vector<const EquipRow*> getPiecesOfSets(int part, int level = 0);
    static std::vector<const EquipRow*> getSet(int setcode);
    bool canForge(const EquipRow& piece) const;
    static std::vector<BuffText> getEquipBuff(const EquipRow& piece, int quality);

private:
    void store(const Value& record);
    void markCrystals(const Equip& of, int state);

    bool loaded = false;
    std::unordered_map<int64_t, Equip> equips;
    std::unordered_map<int64_t, Crystal> crystals;
    std::vector<std::function<void()>> waiting;  // for the box
};

namespace proxy {
inline EquipProxy& equipProxy = stateObject<EquipProxy>();
}
