// The battles of the alliance that are under way: attacks and rallies, and the Black Knights that come for it.
#include "alliance/war.h"

#include "engine/layout.h"
#include "engine/listview.h"
#include "link/request.h"
#include "model/palace.h"
#include "model/system.h"
#include "model/user.h"
#include "ui/cells/countdown.h"
#include "ui/cells/tabs.h"
#include "ui/colors.h"
#include "ui/doors/alliance.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/openers.h"
#include "ui/outside.h"
#include "ui/screen.h"

using proxy::unionWarProxy, proxy::userProxy;

// A lord, with the picture that he has uploaded once it is known: each is asked for once.
static void showHead(Image& picture, int image, const std::string& uid) {
    // Shared by all pictures for as long as the program runs, so a lord who appears in several
    // rows or on a later visit isn't asked for again.
    static std::map<std::string, std::string> heads;
    // Enters the lord at once, before any reply, so that a second row with the same uid sees him
    // as known and sends no request.
    const bool isNew = heads.try_emplace(uid).second;
    // Draws with what is known now and again on each change of state. This is how rows that sent
    // no request themselves also get the uploaded picture.
    keep(picture, [&picture, image, uid] { updateHead(picture, image, heads[uid]); });
    // Black Knights come with an empty uid and have no picture to ask for.
    if (uid.empty() || !isNew) return;
    Request::send("GetHeadByUid", {{"fUid", uid}}, {.success = [uid](const Value& reply) {
        heads[uid] = reply["fHead"].text();
        // Makes the kept functions above run again, now with the picture in the map.
        stateChanged();
    }});
}

static std::pair<std::string, std::string> nameAndPicture(const March& march) {
    const int x = march.toPosX, y = march.toPosY;
    // Honor cities go first, as they have names and pictures of their own.
    if (auto* city = SpaProxy::getHonorCity(x, y))
        return {text(city->name), fmt::format("world/HonorCity_{}.png", city->index)};
    const int type = getObjectType(x, y);
    // A type other than 0 names the object on that spot. With type 0, a castle level means a
    // lord's castle, and no level means that the spot is treated as a fortress.
    if (type || !march.toCastleLv) {
        const ObjectKind& kind = objectKind(type ? type : MapObject::fortress);
        return {text(kind.name), kind.picture};
    }
    return {lordName(march.toGuildShortName, march.toUserName), castlePicture(march.toCastleLv)};
}

// Fills in the target's picture, name and place for a march; a tap on the place opens the world
// there.
void showTarget(const Node& in, const March& march) {
    const auto [name, file] = nameAndPicture(march);
    auto& picture = in.find<Image>("img_target");
    picture.setPicture(file);
    const Size size = picture.size(), room = in.find("picture").size();
    // The smaller ratio makes the whole picture fit without distortion: 200 by 100 in a room of
    // 100 by 100 gives a scale of 0.5. Smaller pictures are enlarged in the same way.
    picture.setScale(std::min(room.width / size.width, room.height / size.height));
    setTexts(in, {{"txt_name", name}, {"txt_place", placeText(march.toPosX, march.toPosY)}});
    press(in.find("place"), [x = march.toPosX, y = march.toPosY] { openWorld({.x = x, .y = y}); });
}

// A rally that still gathers has another text than a march on its way. WarRow makes the same
// distinction when it picks the time to count to, and the two must agree.
std::string countdownText(const March& march, int64_t left) {
    return text(march.state == "mass" ? 115130 : 115131, clockText(left));
}

namespace {
constexpr const char* LAYOUT = "layout/Layer_UnionWar.csb";
constexpr const char *SWORD = "icon/allance_icon23.png", *SHIELD = "icon/allance_icon24.png";

bool isOurs(const March& march) {
    const bool fromHome = march.fromPosX == userProxy.x && march.fromPosY == userProxy.y;
    // His own march counts if it starts from his castle, even without an alliance. The test for
    // guildId keeps a lord without an alliance from matching marches that have none either.
    return (march.uid == UserProxy::uid && fromHome) || (userProxy.guildId && march.guildId == userProxy.guildId);
}

// What a row shows of one party, whichever half of the row it lands in. The mark also tells the
// attacker from the defender.
struct Side {
    std::string uid, name;
    int image = 0, x = 0, y = 0;
    const char* mark = SWORD;
};

// A Black Knight gets a fixed name and no uid, so that no uploaded picture is looked for. A lord's
// alliance is put in his name only if the march has one.
Side attacker(const March& march) {
    const bool isKnight = march.type == March::blackKnight;
    return {isKnight ? "" : march.uid,
        isKnight ? text(109032) : lordName(march.guildId ? march.guildShortName : "", march.userName), march.image,
        march.fromPosX, march.fromPosY};
}
Side defender(const March& march) {
    return {march.targetUid, lordName(march.toGuildShortName, march.toUserName), march.toImage, march.toPosX,
        march.toPosY, SHIELD};
}

// The part that all rows have in common: the title in green for marches of the alliance and red
// for those against it, and the time.
class WarRow : public FormNode {
public:
    WarRow(const char* part, const March& march) : FormNode(LAYOUT, part) {
        const bool isAttack = isOurs(march);
        setTexts(*this, {{"txt_title", isAttack ? 115220 : 115221}});
        find<Text>("txt_title").setColor(isAttack ? COLOR_GREEN : COLOR_RED);
        countdown(find<Text>("txt_time"),
            {.end = march.state == "mass" ? march.goTime : march.arriveTime,
                .write = [march](int64_t left) { return countdownText(march, left); },
                .ended = [id = march.id] { unionWarProxy.forget(id); }});  // the row stays until there are news
    }
};

// An attack or a Black Knight. The alliance's side is on the left in both cases, so attacker and
// defender change places when it is being attacked.
class AttackRow : public WarRow {
public:
    explicit AttackRow(const March& march) : WarRow("attack", march) {
        const bool isAttack = isOurs(march);
        show(find("left"), isAttack ? attacker(march) : defender(march), march);
        show(find("right"), isAttack ? defender(march) : attacker(march), march);
    }

private:
    static void show(Node& in, const Side& side, const March& march) {
        // Compares the pointers and not the text, which works because attackers keep the very
        // SWORD that Side starts with. Only the knight gets the fixed picture; the lord he marches
        // on gets his own.
        if (march.type == March::blackKnight && side.mark == SWORD)
            in.find<Image>("img_head").setPicture("ui/anbs.png");
        else showHead(in.find<Image>("img_head"), side.image, side.uid);
        in.find<Image>("img_side").setPicture(side.mark);
        setTexts(in, {{"txt_name", side.name}, {"txt_place", placeText(side.x, side.y)}});
        press(in, {.slack = 20}, [x = side.x, y = side.y] { openWorld({.x = x, .y = y}); });
    }
};

// A rally, with the heads of those who join. The rallying side is built on the left and moved only
// if the rally is against the alliance.
class RallyRow : public WarRow {
public:
    RallyRow(const AllianceMarch& march, bool toWorld) : WarRow("rally", march) {
        showTarget(find("target"), march);
        // A target with neither a lord's name nor an alliance is no lord, and its half of the row
        // is hidden.
        const bool isAttack = isOurs(march), isOnLord = !march.toUserName.empty() || !march.toGuildShortName.empty();
        Node &rally = find("left"), &target = find("right");
        showSide(rally, attacker(march));
        showSide(target, defender(march));
        // Shows four heads at most, while the number below counts everyone: seven members give
        // four heads and a 7.
        for (size_t i = 0; i < std::min<size_t>(march.massArmy2.size(), 4); ++i) {
            auto& member = march.massArmy2[i];
            updateHead(addHead(rally), member.image, member.head);
        }
        setTexts(rally, {{"txt_count", number_format(march.massArmy2.size())}});
        target.setVisible(isOnLord);
        if (isOnLord) showHead(addHead(target), march.toImage, march.targetUid);
        if (!isAttack) {  // the alliance stands on the left
            // Takes the target's half out and puts it back in first place. The return then leaves
            // out the tap, so a rally against the alliance doesn't open its details.
            find("armies").insert(target.detach(), 0);
            return;
        }
        if (march.type == March::joinRally) rally.find("heads").add(Layout::loadPart(LAYOUT, "join"));
        press(find("armies"), {.slack = 20}, [id = march.id, toWorld] { cls::SceneUnionMass.push(id, toWorld); });
    }

private:
    static void showSide(Node& in, const Side& side) {
        in.find<Image>("img_side").setPicture(side.mark);
        setTexts(in, {{"txt_name", side.name}});
    }
    static Image& addHead(const Node& in) {
        return in.find("heads").add(Layout::loadPart(LAYOUT, "head")).find<Image>("img_head");
    }
};

class SceneUnionWar : public Screen {
public:
    SceneUnionWar(bool toWorld, bool knightsFirst) : Screen(LAYOUT, 115190), toWorld(toWorld) {
        tabs.add(layout.find<Button>("tab_wars"), [this]() -> Node& { return page(1); });
        tabs.add(layout.find<Button>("tab_knights"), [this]() -> Node& { return page(2); });
        tabs.onChoose = [this](int index) {
            setTitle(index ? 109032 : 115190);
            Node& record = layout.find("record");
            record.setVisible(index == 0);
            // On the tab of the knights the strip with the record button is hidden and shrinks to
            // a narrow gap.
            record.setSize({608, index ? 8.f : 88.f});
        };
        // The flag serves as the index: false opens the wars, true the knights.
        tabs.choose(knightsFirst);
        setTaps(layout, {{"btn_record", [] {
                              submit({.message = "GET_GUILD_RECORDWAR_INFO", .screen = [](const Value& reply) {
                                          cls::SceneUnionWarRecord.push(reply["guildAttackRecordMap"]);
                                      }});
                          }}});
        // Both lists are rebuilt on each change of state, not just the one in view, so changing
        // tabs needs no redraw.
        keep(*this, [this] {
            showWars();
            showKnights();
        });
    }

private:
    Node& page(int number) {
        Node& page = layout.find(fmt::format("page_{}", number));
        page.setVisible(true);
        return page;
    }

    // Finds the list of a page and shows or hides the note for an empty one on the way, so the
    // caller has to give the right count before it fills the list.
    ListView& listOf(int number, size_t count) {
        const Node& page = layout.find(fmt::format("page_{}", number));
        page.find("txt_none").setVisible(count == 0);
        return page.find<ListView>("list");
    }

    void showWars() {
        auto& wars = unionWarProxy.getData();
        auto& list = listOf(1, wars.size());
        list.refill([&] {
            // Only plain attacks get the short row; every other type in this list is drawn as a
            // rally.
            for (auto& war : wars)
                if (war.type == March::attack) list.addRow<AttackRow>(war);
                else list.addRow<RallyRow>(war, toWorld);
        });
    }

    void showKnights() {
        auto& knights = unionWarProxy.getBlackData();
        auto& list = listOf(2, knights.size());
        list.refill([&] {
            for (auto& knight : knights) list.addRow<AttackRow>(knight);
        });
    }

    // Handed through the rally rows to the screen with the details of a rally.
    const bool toWorld;
    Tabs tabs;
};
const bool opened = cls::SceneUnionWar.opens<SceneUnionWar>();
}  // namespace
