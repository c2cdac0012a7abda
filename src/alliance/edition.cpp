// The alliance's home and its members as the other edition shows them.
#include "alliance/card.h"
#include "alliance/head.h"
#include "engine/tableview.h"
#include "link/request.h"
#include "model/alliancewar.h"
#include "model/buff.h"
#include "model/user.h"
#include "rules/alliances.h"
#include "ui/cells/alliance.h"
#include "ui/cells/tabs.h"
#include "ui/doors/alliance.h"
#include "ui/doors/chat.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"
#include "ui/screen.h"

using namespace proxy;

namespace {
constexpr const char* HOME = "layout/Scene_Union_pp.csb";

// One tile of the home. The functions are plain pointers, so the lambdas in the table may capture
// nothing; `count` stays null for a tile without a badge.
struct Entry {
    int title;
    const char* icon;
    void (*open)();
    size_t (*count)() = nullptr;
};
// The place in this table is the index of the cell, so reordering the lines reorders the tiles.
constexpr Entry ENTRIES[] = {
    {115190, "lm7", [] { cls::SceneUnionWar.push(true); }, [] { return unionWarProxy.getData().size(); }},
    {6530001, "lm9", [] { cls::SceneUnionManor.push(); }}, {115159, "lm6", [] { cls::SceneUnionTech.push(); }},
    {115206, "lm5", [] { cls::SceneUnionShop.push(); }},
    {115903, "lm8", [] { cls::SceneUnionHelp.push(); }, [] { return unionHelpProxy.getData().size(); }},
    {115929, "lm14", [] { cls::SceneAllianceMessage.push(userProxy.guildId); }}};

class SceneUnion_pp : public Screen {
public:
    SceneUnion_pp() : Screen(HOME, 102161, {.forMembers = true}), list(layout.find<TableView>("list")) {
        constexpr float HEIGHT = 184;
        setTaps(layout,
            {{"whine", [] { cls::SceneUnionEvent.push(); }}, {"btn_manage", [] { cls::SceneUnionManager_pp.push(); }},
                {"btn_chat", [] { cls::SceneChatAlliance.push(); }},
                {"btn_invite", [] { cls::SceneInviteEntry.push(); }},
                {"btn_members", [] { cls::SceneUnionMember.push(); }}});
        // Six entries in three columns fill two rows.
        list.setColumns(3);
        list.setCells([] { return std::make_unique<FormNode>(HOME, "entry"); },
            [](FormNode& cell, int index) {
                const Entry& entry = ENTRIES[index];
                auto& icon = cell.find<Image>("img_icon");
                icon.setPicture(fmt::format("UnionRes/{}.png", entry.icon));
                // The count is taken when the cell is drawn, so a badge changes only when the list
                // is refilled. A tile without a count gets 0.
                setBadge(icon, entry.count ? int(entry.count()) : 0);
                setTexts(cell, {{"txt_name", entry.title}});
                press(cell, {.slack = 20}, entry.open);
            });
        list.reload(std::size(ENTRIES), HEIGHT);
        keep(*this, [this] { refresh(); });
        // What the client knows can be shown meanwhile; the reply goes into the proxies by
        // applyReply and the page is drawn again from there.
        Request::send("Guild_Get_Info", {{"guildId", userProxy.guildId}},
            {.success = applyReply, .screen = on(this, [this](const Value&) { refresh(); })});
    }

    // Back leads to the root and not to the page below, whichever way he came.
    void onKeyBack() override { director().popToRoot(); }

private:
    void refresh() {
        const Value& record = userProxy.getGuildInfo();
        // Without a record the layout stays as it is.
        if (!record) return;
        // The limit of members is worked out here from the buffs and put into a changed value for
        // showAlliance; the stored record keeps its own.
        showAlliance(layout, record.with("maxNumbers", alliances::members(buffOf)));
        setTexts(layout, {{"txt_whine", announcementOf(record)}});
        // Fills the tiles again for the sake of their badges.
        list.refill();
    }

    TableView& list;
};

// Where its lords meet.
struct SceneUnionManor : Screen {
    SceneUnionManor() : Screen("layout/Layer_unionManor.csb", 6530001) {}
};

// The numbers are roles and also places in isOpen. Between OFFICERS, 2, and NEWCOMERS, 5, lie two
// roles without a name here, and REQUESTS, 6, is no role but the group of those who ask to join.
enum Group { LEADER = 1, OFFICERS, NEWCOMERS = 5, REQUESTS };
// Place 0 is unused, as roles begin at 1. The flags live outside the page, so a group that he has
// opened is still open when the page is built again.
bool isOpen[REQUESTS + 1] = {false, true};  // at first the leader's alone

// All ranks in one list: of the own alliance from what the client knows already.
class SceneUnionMember : public Screen {
public:
    explicit SceneUnionMember(const Value& other)
        : Screen("layout/Layer_UnionMember.csb", 115027, {.forMembers = !other}),
          roster(other),
          list(layout.find<ListView>("list")) {
        layout.find("leader").remove();
        setTaps(layout, {{"btn_rights", [] { cls::ScenePermission.push(); }}});
        keep(*this, [this] { refresh(); });
        // The own members are in the shared proxy and need no request; those of another alliance
        // have to be fetched before there is anything to show.
        if (roster.isOwn()) return;
        Alert::showLoading(this);
        roster.load(this, [this] { refresh(); });
    }

private:
    void refresh() {
        list.refill([this] { fill(); });
    }

    void fill() {
        // Roles count up while ranks count down, together 6: role 1 takes R5Name and the icon
        // \"mengzhu\", role 2 takes R4Name and \"r4\", role 5 takes R1Name and \"r1\".
        for (int role = LEADER; role <= NEWCOMERS; ++role)
            show(role, roster.titleOf(6 - role), role == LEADER ? "mengzhu" : fmt::format("r{}", 6 - role),
                roster.members().getData(role));
        // A lower role number means more rights, so roles 1 and 2 see who is asking.
        if (roster.isOwn() && userProxy.guildRole <= OFFICERS) {
            std::vector<const Member*> asking;
            // These pointers lead into the proxy's requests and are used just while addGroup
            // builds the rows.
            for (auto& each : roster.members().getRequests()) asking.push_back(&each);
            show(REQUESTS, text(115304), "xinchengyuan", asking);
        }
    }

    void show(int group, const std::string& title, const std::string& icon, const std::vector<const Member*>& lords) {
        addGroup(
            list,
            {.name = fmt::format("group_{}", group),
                .title = title,
                .icon = fmt::format("icon/allance_{}.png", icon),
                .count = std::to_string(lords.size()),
                .isOpen = isOpen[group],
                .lords = lords},
            [this](Node& to, const Member& lord) {
                auto& card = to.add<MemberCard>();
                card.show(lord, true, roster.isOwn());
                // The lord is copied into the tap, because the reference may lead nowhere once the
                // proxy has new data. Whatever is done with him ends in a refresh.
                press(card, {.slack = 20}, [this, lord] { roster.open(lord, on(this, [this] { refresh(); })); });
            },
            [this] { refresh(); });
    }

    Roster roster;
    ListView& list;
};
}  // namespace

// The manor page is registered under two names, so SceneUnionMessage opens it as well. The chain
// stops at the first registration that yields false.
static const bool opened =
    cls::SceneUnion_pp.opens<SceneUnion_pp>() && cls::SceneUnionMember.opens<SceneUnionMember>() &&
    cls::SceneUnionManor.opens<SceneUnionManor>() && cls::SceneUnionMessage.opens<SceneUnionManor>();
