// Draws the marches on the map: a band of footprints along each way, and the troops on it. Only what the window shows
// exists as nodes, so that hundreds of marches elsewhere cost next to nothing.
#pragma once
#include "engine/picture.h"
#include "world/marchway.h"
#include "world/troops.h"

struct MarchLook {
    const char* footprints = "world/track.png";
    float size = 1;                      // theirs; one follows the other after 64
    double slowest = 30, fastest = 120;  // a second; in between they keep up with the troops
    MarchStaging staging = {};           // of marches that bring none
};

class MarchTrack : public Node {
public:
    explicit MarchTrack(World& world);
    void setLook(const MarchLook& look);

    // The march has another state than before; one that has met its enemy fights first.
    void addTrack(const March& march) { addTrack(march, look.staging); }
    void addTrack(const March& march, const MarchStaging& staging);
    void removeTrack(const March& march);

    MarchTroops* getTroops(int64_t march) const;     // null when they are out of sight
    std::optional<Vec2> place(int64_t march) const;  // null when it isn't on its way, or fights
    std::function<void(int64_t march)> onTapped;

    void draw(Painter& painter, const Transform& at, Color shade) override;

private:
    struct Track {
        March march;
        MarchStaging staging;
        MarchWay way;
        Color color;
        Weak<MarchTroops> troops;
        bool isFighting() const { return troops && troops->isFighting(); }
    };
    MarchWay wayOf(const March& march) const;
    MarchTroops& build(Track& track);
    void endTrack(Track& track, const March& march);
    void tipArrive(const Track& track) const;  // in the other edition
    void moveAll();
    void move(Track& track);
    void drawBand(Painter& painter, const Transform& at, Color shade, const Track& track) const;

    World& world;
    MarchLook look;
    PicturePtr footprints;
    std::unordered_map<int64_t, Track> tracks;
    double now = 0;
    Rect view;  // what the window shows
};
