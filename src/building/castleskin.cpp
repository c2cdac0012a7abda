// The looks of the castle: those for sale and the player's own. The castle behind the panel wears the chosen one.
#include "building/panel.h"
#include "city/cityview.h"
#include "engine/image.h"
#include "engine/notice.h"
#include "link/request.h"
#include "model/global.h"
#include "model/notices.h"
#include "model/user.h"
#include "tables/goods.h"
#include "ui/cells/countdown.h"
#include "ui/cells/tabs.h"
#include "ui/doors/city.h"
#include "ui/format.h"
#include "ui/outside.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"

namespace {
constexpr const char* LAYOUT = "layout/Layer_CastleSkin.csb";
constexpr int COLUMNS = 3;

// One cell of the panel. A look for sale has a skin but no id, an owned one has an id, and the
// plain castle has neither.
struct Look {
    int64_t id = 0;                       // of the player's own; 0 for the plain castle
    const CastleSkinRow* skin = nullptr;  // null for the plain castle
    int64_t endTime = 0;                  // in milliseconds; -1: never
    bool isWorn = false;
};

// Stage 1 has no suffix: it gives pic400000.png, while stage 3 gives pic400000_3.png.
std::string plainCastle() {  // as it stands at its level
    const int stage = stageOf(proxy::userProxy.getLevel());
    return fmt::format("city/building/pic400000{}.png", stage > 1 ? fmt::format("_{}", stage) : "");
}

const CastleSkinRow* skinOf(int code) {  // null also for one that lacks its item
    return config::tempGoods.find(code) ? config::castleSkins.find(code) : nullptr;
}

// Tries looks on the real castle before they are bought or worn. Both tabs fill `looks` through
// show() and then call choose(), which sets `chosen` and `skin` and dresses the castle in the city
// and in the small world view. Leaving the panel puts back the skin that the player really wears.
class NodeSkin : public CityPanel {
public:
    explicit NodeSkin(int /*site*/) : CityPanel(LAYOUT, 108988) {
        tabs.add(layout.find<Button>("btn_shop"));
        tabs.add(layout.find<Button>("btn_owned"));
        // The shop is filled at once from the tables; the player's own looks have to come from the
        // server first.
        tabs.onChoose = [this](int tab) { tab ? loadOwned() : showShop(); };
        setTaps(layout, {{"btn_world", [this] { showWorld(!world.visible()); }}, {"btn_buy", [this] { buy(); }},
                            {"btn_use", [this] { use(); }}});
        // Settles the world view before tabs.choose(), which ends in choose() and draws that view
        // again as it finds it.
        showWorld(false);
        tabs.choose(0);
    }

    void entered() override {
        City* city = City::live();
        if (!city) return;
        constexpr Vec2 MIDDLE{0, 250};  // of the castle, over its site
        CityView& view = city->view;
        const Vec2 center{view.size().width / 2, view.size().height / 2};
        const Vec2 offset = view.offsetFor(City::spot(1) + MIDDLE, CityView::MIN_SCALE);
        view.setLayoutVisible(false);
        // Brings the castle to the middle of the world frame and not of the screen: the distance
        // between the two centres is added to the offset.
        view.moveTo(offset + world.windowBox().center() - center, CityView::MIN_SCALE, 0.3);
        showOnCastle();
    }

    void left() override {
        // What was tried on was only shown, so the castle goes back to the stored skin.
        setCastleSkin(global.castleSkin);
        CityPanel::left();
    }

private:
    void showShop() {
        std::vector<Look> forSale;
        for (auto& row : config::castleSkins)
            if (row.display && skinOf(row.code)) forSale.push_back({.skin = &row});
        show(std::move(forSale), true);
        choose(looks.empty() ? -1 : 0);
    }

    void loadOwned() {
        Alert::showLoading();
        Request::send("CS_GET_CASTLE_SKINS", {},
            {.screen = on(this, [this](const Value& reply) { showOwned(reply["mycastleskins"]); }),
                .finished = on(this, [this] { tabs.choose(isForSale ? 0 : 1); })});
    }

    void showOwned(const Value& records) {
        std::vector<Look> owned;
        for (Value each : records)
            owned.push_back({each["id"].num(), skinOf(int(each["skinCode"].num())), each["skinEndTime"].num(),
                each["inuse"].flag()});
        // The plain castle is no record of the server's, so it is added here, behind the others.
        owned.push_back({});
        show(std::move(owned), false);
        // The plain castle and skins that this client lacks are passed over; if nothing is found,
        // no look is chosen.
        auto worn = std::ranges::find_if(looks, [](const Look& look) { return look.skin && look.isWorn; });
        choose(worn == looks.end() ? -1 : int(worn - looks.begin()));
    }

    // The rows fill from the bottom, but the top one is always full: 4 2 3 over 1.
    void show(std::vector<Look> shown, bool forSale) {
        // Replaces what `chosen` points into, so choose() has to follow each call of show().
        looks = std::move(shown);
        isForSale = forSale;
        layout.find("btn_buy").setVisible(forSale);
        layout.find("btn_use").setVisible(!forSale);
        list.content().removeChildren();
        // Rounds the rows up: 4 looks make (4 + 2) / 3 = 2 rows with a rest of 1.
        const int count = int(looks.size()), rows = (count + COLUMNS - 1) / COLUMNS, rest = count % COLUMNS;
        for (int i = 0; i < count; ++i) {
            // The index still counts on, so the place stays empty and the other cells keep their
            // numbers in `looks`.
            if (looks[size_t(i)].id && !looks[size_t(i)].skin) continue;  // the server has more than this client
            Node& cell = addCell(i, forSale);
            // Row 0 is the lowest. With 4 looks, index 0 stays there, 1 and 2 are lifted to the
            // top row, and 3 falls into its first column by plain division.
            const int row = rest && i >= rest && i < COLUMNS ? rows - 1 : i / COLUMNS;
            list.setInnerSize({list.size().width, cell.size().height * float(rows)});
            cell.setPosition(cell.size().width * float(i % COLUMNS), cell.size().height * float(row));
        }
        list.scrollTo(0);
    }

    Node& addCell(int index, bool forSale) {
        const Look& look = looks[size_t(index)];
        // The index is also the cell's tag, by which choose() finds the one to mark.
        Node& cell = list.content().add(std::make_unique<FormNode>(LAYOUT, "cell"), 0, index);
        auto& picture = cell.find<Image>("img_skin");
        if (look.skin) updateImgFromCDN(picture, "cityskins/" + look.skin->pic1new);
        else picture.setPicture(plainCastle());
        cell.find("cost").setVisible(forSale);
        if (forSale) setTexts(cell, {{"price", number_format(config::tempGoods[look.skin->code].price)}});
        cell.find("worn").setVisible(look.isWorn);

        auto& time = cell.find<Text>("time_text");
        // An end time of 0 hides the text, a positive one counts down in seconds, and -1 shows a
        // fixed text.
        time.setVisible(look.endTime);
        if (look.endTime > 0) countdown(time, {.end = secondsDown(look.endTime), .asks = [this] { loadOwned(); }});
        else time.setText(text(109002));
        press(cell, [this, index] { choose(index); });
        return cell;
    }

    void choose(int index) {  // -1: none, the castle looks as it does outside
        chosen = index < 0 ? nullptr : &looks[size_t(index)];
        for (auto& cell : list.content().children()) cell->find("chosen").setVisible(cell->tag() == index);
        for (auto name : {"btn_buy", "btn_use"}) {
            layout.find<Button>(name).setEnabled(chosen);
        }
        // With no choice the castle keeps the worn skin. The plain castle is a choice whose skin
        // is null, so it doesn't fall back to that.
        skin = chosen ? chosen->skin : skinOf(global.castleSkin);
        setTexts(layout, {{"txt_name", skin ? text(config::tempGoods[skin->code].name) : text(109000)}});
        showOnCastle();
        // Keeps the view as open or closed as it was, but draws it with the new skin.
        showWorld(world.visible());
    }

    void showOnCastle() { fire(notice::REFRESH_CITY_BUILD, {{"csbFile", skin ? skin->city : ""}}); }

    void showWorld(bool visible) {
        world.setVisible(visible);
        setTexts(layout, {{"txt_action", visible ? 102000 : 4303001}});
        layout.find<Image>("icon").setPicture(visible ? "ui/kit/icon_city.png" : "ui/kit/icon_world.png");
        Node& spot = world.find("spot");
        // Emptied even when hiding, so castles never pile up; a new one is made at each showing.
        spot.removeChildren();
        if (!visible) return;
        if (skin) spot.add(loadCastleSkin(skin->world));
        else spot.add<Image>(plainCastle()).setScale(0.4f);
    }

    void buy() {
        // `skin` isn't null here: the button is off without a choice, and every look for sale has
        // one. The item belongs to the tables and not to the panel, so `success` may refer to it.
        const GoodsRow& item = config::tempGoods[skin->code];
        submit({.question = text(102371),
            .button = text(108591),
            .price = item.price,
            .message = "CS_BUY_CASTLE_SKIN",
            .content = {{"code", item.code}},
            .success = [&item](const Value&) { Toast::show(text(104918, text(item.name))); }});
    }

    void use() {
        // For the plain castle the id sent is 0. `success` needs nothing of the panel and stores
        // the skin that the server names; the reload that moves the mark is tied to the panel.
        submit({.question = text(102371),
            .button = text(102137),
            .message = "CS_USE_CASTLE_SKIN",
            .content = {{"id", chosen->id}},
            .success = [](const Value& reply) { setCastleSkin(int(reply["skinCode"].num())); },
            .screen = on(this, [this](const Value&) { loadOwned(); })});
    }

    ScrollView& list = layout.find<ScrollView>("list");
    Node& world = layout.find("world");
    Tabs tabs;
    bool isForSale = true;
    std::vector<Look> looks;
    // Points into `looks`, or is null when nothing is chosen; the buttons are enabled by it.
    const Look* chosen = nullptr;
    const CastleSkinRow* skin = nullptr;  // that the castle wears now
};
const bool opened = cls::NodeSkin.opens<NodeSkin>();
}  // namespace
