// Who stands on a tile or marches: heroes and soldiers; and what a field of resources is.
#include "engine/layout.h"
#include "engine/place.h"
#include "engine/timer.h"
#include "link/request.h"
#include "model/hero.h"
#include "model/palace.h"
#include "model/territory.h"
#include "model/user.h"
#include "model/world.h"
#include "rules/gathering.h"
#include "ui/cells/armyrows.h"
#include "ui/doors/shop.h"
#include "ui/doors/world.h"
#include "ui/format.h"
#include "ui/popups/listpopup.h"
#include "world/monster.h"

namespace {
constexpr const char* ROWS = "layout/Node_TroopItem.csb";

class TroopList : public ListPopup {
protected:
    using ListPopup::ListPopup;

    void addTotal(int64_t soldiers) { addHeading(fmt::format("{}: {}", text(108638), number_format(soldiers))); }
};

class PopupTroopInfo : public TroopList {
public:
    PopupTroopInfo(const std::string&, const Value& army, int hero) : TroopList(108724) {
        addTotal(countOf(army));
        // Hero 0 means that nobody leads, so no level is looked up.
        addArmy(list.content(), army, {hero, hero ? proxy::heroProxy.getLevel(hero) : 0});
        fit();
    }
};

class PopupReinforceInfo : public TroopList {
public:
    explicit PopupReinforceInfo(const Value& members) : TroopList(108724) {
        int64_t all = 0;
        // The total stands above the members' rows, so the armies are counted in a pass of their
        // own before any row is added.
        for (Value member : members) all += countOf(unpacked(member["army"]));
        addTotal(all);
        for (Value member : members) {
            const Value army = unpacked(member["army"]), hero = unpacked(member["hero"]);
            addHeading(fmt::format("{}: {}", member["userName"].text(), number_format(countOf(army))));
            addArmy(list.content(), army, read<Leader>(hero));
        }
        fit();
    }
};

// --- The player's own troops on a field

// Who rolls snowballs is told of them as of food. Null for what alliances have built.
const Resource* yieldOf(int code) {
    // A snowman's code is swapped for food's before the lookup, so speed, name and picture all
    // come out as food's.
    return findGain(&Resource::field, code == territory::SNOWMAN ? resource::food.field : code);
}

int64_t usualHourly(int code) {
    constexpr int ELSEWHERE = 100;
    auto* yield = yieldOf(code);
    // Without a yield there is no rate by player level, and the fixed one applies.
    return yield ? int64_t(gathering::usualHourly(yield->field, proxy::userProxy.getLevel())) : ELSEWHERE;
}

class PopupMyTroopInfo : public TroopList {
public:
    // The head row is added while the members are initialised, which puts it above the total and
    // the army. The field is kept as a copy, because follow() needs its amount and code when the
    // reply comes, after the constructor has returned.
    explicit PopupMyTroopInfo(const MapObject& field)
        : TroopList(""), field(field), head(list.addRow(Layout::loadPart(ROWS, "field"))) {
        auto* yield = yieldOf(field.code);
        const std::string name = yield ? text(yield->fieldName) : "";
        setTexts(layout, {{"txt_title", levelText(name, field.lv) + "  " + placeText(field.x, field.y)}});
        // The speed is the usual one, the bonus is blank and the collected amount is 0 until the
        // server has answered. If the reply has no speed, they stay like this.
        setTexts(head, {{"txt_total", fmt::format("{} {}", text(108870), number_format(field.amount))},
                           {"txt_speed", text(108869, number_format(usualHourly(field.code)))}, {"txt_bonus", ""},
                           {"txt_collected", text(108868, 0)}, {"btn_boost", 108873}});
        head.find<Image>("img_icon").setPicture((yield ? *yield : resource::food).picture);
        setTaps(head, {{"btn_boost", [this] {
                            close();
                            cls::SceneResourceCollect.push();
                        }}});
        const Value army = Value::parse(field.army), hero = Value::parse(field.hero);
        addTotal(countOf(army));
        addArmy(list.content(), army, read<Leader>(hero));
        fit();
        Request::send("World_Get_Resource_Collection_Info", onMap({{"mapId", field.id}}),
            {.screen = on(this, [this](const Value& reply) {
                if (reply["speed"]) follow(reply);
            })});
    }

private:
    void follow(const Value& reply) {
        const double speed = reply["speed"].real();
        // What is gone from the field was gathered before the reply. With an amount of 1000 and a
        // currentAmount of 700, before is 300; at a speed of 0.5 a second the text shows 330 after
        // a minute, and it stops at gatherMax.
        const int64_t before = field.amount - reply["currentAmount"].num(), most = reply["gatherMax"].num();
        // The speed is by the second, the usual rate by the hour. The small addition keeps the
        // cast from losing a whole unit: 1199.9999 would become 1199, but so it becomes 1200. Gold
        // always counts as having no bonus.
        const int64_t bonus =
            field.code == resource::gold.field ? 0 : int64_t(speed * 3600 + 0.001) - usualHourly(field.code);
        // A negative number brings its own sign; zero and above need the plus.
        setTexts(head, {{"txt_bonus", (bonus < 0 ? "" : "+") + text(105594, bonus)}});
        // The amount is worked out anew from the time since the reply, not added up frame by
        // frame, so uneven frames cause no drift.
        eachFrame(&head, [this, speed, before, most, since = runTime()](double) {
            const int64_t collected = std::min(most, before + int64_t((runTime() - since) * speed));
            setTexts(head, {{"txt_collected", text(108868, number_format(collected))}});
        });
    }

    const MapObject field;
    Node& head;
};

// --- What a field, ruins or a monster is

class PopupResourceInfo : public ListPopup {
public:
    explicit PopupResourceInfo(const MapObject& object) : ListPopup("") {
        const bool isRuins = object.type == MapObject::ruins;
        // The type is tested before the code, since the last branch does sums with the code that
        // only hold for resource fields.
        if (object.type == MapObject::monster) {
            setTexts(layout, {{"txt_title", 108915}});
            auto& monster = addPage(108916, 108925).add<Monster>(object.code);
            monster.setPosition(0, -Monster::FEET);
            monster.setScale(0.7f);
            monster.playStand();
        } else if (isRuins || object.code == resource::gold.field) {
            setTexts(layout, {{"txt_title", 108914}});
            auto& picture =
                addPage(108655, 108909).add<Image>(isRuins ? "world/ruins.png" : "world/resource_10005.png");
            picture.setScale(isRuins ? 0.4f : 0.8f);
        } else {
            // Text ids lie in a row by kind, counted from food. Each kind has one title but two
            // names and two descriptions, hence the doubling: kind 1 takes title 108911, names
            // 108919 and 108920, and descriptions 108903 and 108904. A new kind must keep to this
            // spacing.
            const int kind = object.code - resource::food.field;
            setTexts(layout, {{"txt_title", 108910 + kind}});
            for (int page : {0, 1}) {  // in the city, and out on the map
                Node& picture = addPage(108917 + 2 * kind + page, 108901 + 2 * kind + page);
                picture.add<Image>(fmt::format("world/resource_{}.png", object.code)).setScale(0.8f);
            }
        }
        fit();
    }

private:
    // Returns the empty holder inside the new row, not the row itself, so that callers can hang a
    // picture or a live monster there.
    Node& addPage(int name, int description) {  // where its picture goes
        Node& page = list.addRow(Layout::loadPart(ROWS, "page"));
        setTexts(page, {{"txt_name", name}, {"txt_description", description}});
        return page.find("picture");
    }
};

// Initialising this constant is what ties the popups to their doors. The && goes on to the next
// one only if the one before gave true.
const bool opened =
    cls::PopupTroopInfo.opens<PopupTroopInfo>() && cls::PopupReinforceInfo.opens<PopupReinforceInfo>() &&
    cls::PopupMyTroopInfo.opens<PopupMyTroopInfo>() && cls::PopupResourceInfo.opens<PopupResourceInfo>();
}  // namespace
