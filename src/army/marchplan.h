// A march as the player makes it up: who leads it, how many soldiers of each kind go, and what comes of that.
#pragma once
#include "army/formation.h"
#include "model/army.h"
#include "tables/objectkinds.h"

struct Hero;

double powerOf(const Hero* leader, const ArmsCounts& soldiers);

struct MarchOrder {  // what its opener has written
    int type = 0, code = 0, size = 1;
    std::string uid;                         // of the player it goes to
    int toPosX = 0, toPosY = 0, toSid = 0;   // toSid: the battle field's number, for a tile there
    int64_t resource = 0;                    // to gather there
    int64_t massLastTime = 0, massTime = 0;  // of a rally to join: it waits so long, from then on; milliseconds
    FIELDS(type, code, size, uid, toPosX, toPosY, toSid, resource, massLastTime, massTime)
};

class MarchPlan {
public:
    enum Fill { byHand, bestFirst, loadFirst, speedFirst };

    MarchPlan(const MarchOrder& order, int64_t room);  // room: for soldiers, 0 unless the target sets a limit

    void start();             // with the first idle hero and as many soldiers as make sense
    void setHero(int code);   // they are chosen anew, unless by hand: then none
    void setFill(Fill fill);  // chooses them that way
    void clear();
    void apply(const Formation& formation);
    bool refresh();  // after a change in the city; who was chosen stays so, if he is there. False: nothing was new
    void choose(int armsCode, int64_t count);  // as many of them as the others leave room for

    const Hero* hero() const;
    Fill fill() const { return filling; }
    int64_t capacity() const { return most; }
    const std::vector<Troops>& troops() const { return inCity; }  // in the order in which they are filled in
    int64_t chosen(int armsCode) const { return soldiers.at(armsCode); }
    ArmsCounts army() const;         // those who go
    std::string packedArmy() const;  // the same as a JSON text

    int64_t total() const;
    int64_t power() const;
    int64_t load() const;                           // that they can bring from the field
    int energy() const { return attacked.attack; }  // that it costs the lord
    bool isHunt() const { return attacked.isHunted; }
    double seconds() const;  // on the way

    std::string hindrance() const;                        // why they can't go; empty: they can
    void send(const Value& message, bool toWorld) const;  // the message of the opener, with them in it
    static int titleOf(int marchType);

private:
    void lead(int code);
    void muster();
    int64_t loadThere() const;

    const MarchOrder order;
    const int64_t room;
    const ObjectKind& attacked;  // as it stood there when they were called; free land if it is no attack
    int heroCode = 0;            // 0 for none
    int64_t most = 0;
    Fill filling = byHand;
    std::vector<Troops> inCity;
    ArmsCounts soldiers;  // chosen, of each kind in the city
};
