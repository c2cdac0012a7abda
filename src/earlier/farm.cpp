// The earliest farm: one picture on its site, below all buildings.
#include "city/city.h"
#include "engine/image.h"
#include "tables/city.h"
#include "ui/door.h"

static void openFarm(const Value& arguments) {
    City* city = City::live();
    const int site = int(arguments[0].num());
    if (!city || !config::pitConfig.find(site)) return;
    if (Node* before = city->cityBgr.child(site)) before->remove();
    city->cityBgr.add(std::make_unique<Image>("ui/xueyuan.png"), 0, site).setPosition(City::spot(site));
}

static const bool opened = (addDoor("Farm", openFarm), true);
