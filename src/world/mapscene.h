// The screen of a map: its camera, what comes from the server, the marches and the controls over them.
#pragma once
#include "ui/doors/world.h"
#include "world/indicator.h"
#include "world/tileloader.h"

class MapScene : public SceneBase {
public:
    MapScene(const MapKind& kind, const WorldVisit& visit, Tile start);

    void entered() override;
    void onKeyBack() override;

protected:
    WorldCamera& camera;

private:
    void connectMarches();
    void tileChanged(bool isMoving);
    void goHome();
    void refreshEdge();  // the list of marches and the arrow to his city
    void leadBack();

    TileLoader& tiles;
    Indicator& indicator;
    Node& layout;
    Weak<class MarchTip> list;
    std::function<void(Scene&)> opened;
    bool isFirst = true, leadsBack;
    const int64_t since;  // he is here
};
