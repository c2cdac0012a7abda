#include "hero/welcome.h"

#include "engine/place.h"
#include "tables/war.h"
#include "ui/cls.h"
#include "ui/herocard.h"

namespace {
class Welcome : public FormPopup {
public:
    Welcome(int code, bool asShards) : FormPopup("layout/Scene_NewHero_heroshow.csb") {
        const int shards = config::tempHeroDetail[code].star == 1 ? 10 : 30;
        setTexts(layout, {{"txt_title", asShards ? fmt::format("{}×{}", text(122698), shards) : text(122699)}});
        setTaps(layout, {{"btn_ok", [this] { close(); }}});
        Node& card = layout.find("card").add<HeroCard>(code, 1);
        card.setAnchor({0.5f, 0.5f});
        card.setPlacement({});
        card.find("level").setVisible(!asShards);
        card.setScale(3);
        card.run(scaleTo(0.5, 1.5f));
    }
};
}  // namespace

void welcome(int code, bool asShards) { showPopup<Welcome>(code, asShards); }

static const bool opened = cls::LayerNewHeroheroshow.opens<Welcome>();
