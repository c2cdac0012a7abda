// Who marches on the map: soldiers in their ranks, a scout or a cart. They fight at their target.
#pragma once
#include "model/march.h"
#include "ui/figures/ranks.h"

class World;

struct MarchStaging {
    RankLook ranks;
    double fadesIn = 0;     // seconds from rank to rank, as they come through the gate
    double fight = 5;       // seconds, if they win
    bool isSilent = false;  // their fight is neither heard nor hailed
    bool flies = false;     // by balloon, in the other edition
    // Marches of the tutorial's scenes follow no server.
    bool isMyAction = false, isEnemyAction = false;
    bool isGuide = false;  // can't be tapped
};

class MarchTroops : public Node {
public:
    MarchTroops(const March& march, float degrees, const MarchStaging& staging = {});

    static bool isReadable(const March& march);  // others have no soldiers to show
    static bool dies(int resultState) { return resultState == 0 || resultState == 4; }
    void fight(const World& world, const March& march, Vec2 target);  // then they are gone
    bool isFighting() const { return fights; }
    void endFight() { ends = 0; }  // at once
    void entered() override;
    void playStand();              // and stay here, whatever the time
    void playAttack(Vec2 target);  // the same, at what they besiege
    void setPaused(bool paused);   // in the middle of a step, until they go on
    bool isStanding() const { return stands; }
    bool isHeld() const { return fights || stands || isPaused; }  // it doesn't go by the clock now

private:
    void lineUp(const March& march, float degrees);
    Soldier& addSoldier(std::string_view kind, Vec2 place);
    void addBanner(const March& march);
    void board(const March& march, float degrees);

    const MarchStaging staging;
    const int direction;
    double began = 0, ends = 0;  // their fight, by the server's clock
    bool fights = false, stands = false, isPaused = false;
    std::vector<Soldier*> soldiers;
};
