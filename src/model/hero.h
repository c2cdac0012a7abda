// The player's heroes, their posts in the city, and the tavern's offers.
#pragma once
#include "link/request.h"
#include "model/buff.h"
#include "model/state.h"
#include "rules/heroes.h"
#include "tables/goods.h"

struct Hero {
    struct Skill {
        int lv = 1;
        int64_t exp = 0;
        FIELDS(lv, exp)
    };
    enum Status { idle = 0, defender = 1, marching = 2 };

    int code = 0;  // another one with each star
    int level = 0, starstep = 0, status = idle;
    int64_t exp = 0, force = 0;  // within the level; power
    double ak = 0, dp = 0, hp = 0;
    std::array<Skill, 3> skills;  // as in his row
    FIELDS(code, level, starstep, status, exp, force, ak, dp, hp)

    static Hero read(const Value& record);
    const HeroRow& row() const { return config::tempHeroDetail[code]; }
    HeroStats stats() const { return {code, level, ak, dp, hp, {skills[0].lv, skills[1].lv, skills[2].lv}}; }
};

struct HeroOffer {
    int code = 0, level = 0;
    bool flag = false;  // hired
    FIELDS(code, level, flag)
};

class HeroProxy : public Owner {
public:
    void setData(const Value& player);                           // of the login
    void setHeros(const Value& heros);                           // all of them
    void setFirstType(int type);                                 // heroes of that type first; 0 for none
    const std::vector<Hero>& getHeros() const { return heros; }  // by colour, then power
    std::vector<const Hero*> getIdleHeros() const;
    std::vector<const Hero*> getDefendableHeros() const;
    const Hero* getHeroByCode(int code) const;
    const Hero* getHeroByName(int code) const;  // the same hero at any star
    bool ownsHero(int code) const { return getHeroByName(code); }
    const Hero* getDefender() const;
    bool march(int code) { return setStatus(code, Hero::marching); }  // false when he isn't the player's
    bool back(int code) { return setStatus(code, Hero::idle); }
    int getLevel(int code) const;
    int recommendHero(int mode) const;     // 1 gathering, 2 power, 3 attack on monsters; 0 when none is idle
    static constexpr int SHARDS_LEFT = 2;  // by who is sent away
    static constexpr int SHARDS_OF_A_HERO = 10;
    static constexpr int STEPS_OF_A_STAR = 5;
    static constexpr int REFRESH_GOLD[] = {50, 200, 500};  // for other offers of the tavern, by kind
    static int getStarShards(const HeroRow& row);  // for one of the steps to the next star; 0 when he has them all
    static bool isStarReady(const HeroRow& row);   // the player has as many
    int countReadyHeroes() const;                  // heroes whose shards are enough for a star, or to gain them

    // Their replies are stored here; a screen adds what it shows, as .screen and .finished.
    void levelUp(int code, int toolCode, int num, Request::Callbacks callbacks = {});
    void levelUpOnce(int code, const Value& useGoods, Request::Callbacks callbacks = {});  // {"200061": 3}
    void starUp(int code, Request::Callbacks callbacks = {});
    void compose(int code, Request::Callbacks callbacks = {});  // a new hero out of his shards
    void skilllevelUp(int code, int skillCode, const Value& useGoods, Request::Callbacks callbacks = {});
    void setDefender(int code, Request::Callbacks callbacks = {});
    void hireHero(int offer, Request::Callbacks callbacks = {});  // from 0
    void fireHero(int code, Request::Callbacks callbacks = {});
    void refreshHeros(int kind, Request::Callbacks callbacks = {});  // new offers
    void refreshTimes(Request::Callbacks callbacks = {});

    // The tavern; it refreshes its offers in three ways, 1 to 3.
    void setRefreshInfo(const Value& heroRefreshInfo);
    const std::vector<HeroOffer>& getOffers() const { return offers; }
    int getFreeTimes(int kind) const { return refreshes.at(kind - 1).times; }
    int64_t getRefreshTime(int kind) const { return refreshes.at(kind - 1).nextRefreshTime; }
    const HeroOffer* getBestOffer() const;

    // Posts: two heroes a building.
    void setHeroAppoint(const Value& posts) { fill(heroAppoint, posts); }
    void setAppointData(const Value& places);
    const std::map<int, int>& getPosts() const { return heroAppoint; }  // buildings by hero
    std::vector<int> getHeroesAt(int post) const;
    int getPlaceAtPost(int code) const;              // 1 or 2, 0 without a post
    std::vector<int> getCandidates(int post) const;  // heroes without a post, the best for this one first

    // What heroes bring.
    struct Stats {
        double ak = 0, dp = 0, hp = 0;
    };
    BuffValue getPostBonus(int post) const;                // of the post itself, by both heroes there
    BuffValue getPostAttribute(int post, int code) const;  // the attribute that counts there: its text id and value
    HeroStats statsOf(int code) const;                     // of nobody: none
    // The name of his main attribute, and what a skill (0 to 2) makes of so much of it; without it, its share of it.
    static BuffText getSkillEffect(int code, int skill, int level, double of = 0);
    static Stats getBestStats(int level, int starstep, int star);  // the most that heroes can have

    // What screens leave for each other.
    std::vector<int> herosToGain;        // heroes to gain, as the hero list shows them
    int chosenHero = 0;                  // whom the next screen of single heroes shows first
    bool isFirstLvUp = false;            // a hero was raised before
    std::map<int, Value> recruitPrizes;  // prizes of recruiting, by its type

private:
    struct Refresh {
        int times = 0;  // free ones left
        JobTime nextRefreshTime;
    };
    bool setStatus(int code, int status);
    void sort();

    std::vector<Hero> heros;
    std::unordered_map<int, Hero*> byCode, byName;
    int firstType = 0;
    std::vector<HeroOffer> offers;
    std::array<Refresh, 3> refreshes;
    std::map<int, int> heroAppoint, appointData;  // by hero: his building, his place there
};

namespace proxy {
inline HeroProxy& heroProxy = stateObject<HeroProxy>();
}
