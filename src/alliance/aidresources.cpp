// Sends resources to a member of the alliance. The market's level says how much they may weigh and what it keeps.
#include "engine/listview.h"
#include "model/alliance.h"
#include "model/building.h"
#include "model/user.h"
#include "tables/city.h"
#include "ui/cells/count.h"
#include "ui/doors/alliance.h"
#include "ui/format.h"
#include "ui/openers.h"
#include "ui/screen.h"

using proxy::userProxy;

namespace {
constexpr const char* LAYOUT = "layout/Layer_ResHelp.csb";

struct Resource {
    const char* key;
    int name;
    const char* picture;
    int weight;
    int castleLevel;  // from which a lord has it
};
constexpr Resource RESOURCES[] = {{"food", 102211, "UnionRes/lmnode4.png", 1, 0},
    {"wood", 102209, "UnionRes/lmbode3.png", 1, 0}, {"iron", 102210, "UnionRes/lmnode1.png", 6, 10},
    {"silver", 102208, "UnionRes/lmnode2.png", 24, 15}};

class SceneResHelp : public Screen {
public:
    SceneResHelp(const std::string& uid, bool toWorld) : Screen(LAYOUT, 115070), uid(uid), toWorld(toWorld) {
        const Market market;
        load = market.load, tax = market.tax;
        auto* member = proxy::unionMemberProxy.getMemberByUid(uid);
        setTexts(layout, {{"txt_name", member ? member->name : ""}, {"txt_tax", fmt::format("{}%", tax)}});
        showStocks();
        for (auto& resource : RESOURCES)
            if (userProxy.getLevel() >= resource.castleLevel)
                addRow(resource, member && member->castleLevel >= resource.castleLevel);
        recount();
        setTaps(layout, {{"btn_send", [this] { send(); }}});
    }

private:
    struct Market {
        int64_t load = 0, tax = 0;
        Market() {
            auto& levels = config::tempBuilding[building::market].currentInfo;
            const auto level = size_t(proxy::buildingProxy.getLevel(building::market));
            if (level < 1 || level > levels.size()) return;
            load = levels[level - 1][0].value;
            tax = levels[level - 1][1].value;
        }
    };
    struct Share {
        const Resource& resource;
        CountChooser* count;
        int64_t weight() const { return count->count() * resource.weight; }
    };

    void showStocks() {
        auto& safe = userProxy.securityData;
        const std::pair<int64_t, int64_t> stocks[] = {{userProxy.getFood(), safe.securityfood},
            {userProxy.getWood(), safe.securitywood}, {userProxy.getIron(), safe.securityiron},
            {userProxy.getSilver(), safe.securitysilver}};
        int number = 0;
        for (auto [held, kept] : stocks) {
            ++number;
            setTexts(
                layout, {{fmt::format("free_{}", number), UserProxy::formatResource(std::max<int64_t>(0, held - kept))},
                            {fmt::format("safe_{}", number), UserProxy::formatResource(kept)}});
        }
    }

    void addRow(const Resource& resource, bool canBeReceived) {
        auto& row = list.addRow<FormNode>(LAYOUT, "row");
        row.find<Image>("img_icon").setPicture(resource.picture);
        setTexts(row, {{"txt_name", resource.name}});
        auto& count = row.find("count").add<CountChooser>();
        shares.push_back({resource, &count});
        count.setRange({.least = 0, .most = canBeReceived ? load / resource.weight : 0});
        count.setCount(0);
        count.onChange = [this, share = shares.back()](int64_t) { limit(share); };
        row.find("lock").setVisible(!canBeReceived);
        if (!canBeReceived) press(row.find("lock"), {.darkens = false, .sound = ""}, {});
    }

    int64_t weight() const {
        int64_t sum = 0;
        for (auto& share : shares) sum += share.weight();
        return sum;
    }

    // What the others leave of the load.
    void limit(const Share& share) {
        const int64_t over = weight() - load;
        if (over > 0) share.count->setCount((share.weight() - over) / share.resource.weight);
        else recount();
    }

    void recount() {
        setTexts(layout, {{"txt_load", number_format(weight()) + "/" + number_format(load)}});
        for (size_t i = 0; i < shares.size(); ++i) {
            const double received = double(shares[i].count->count() * (100 - tax)) / 100;
            setTexts(layout, {{fmt::format("receives_{}", i + 1), returnFormat2(received)}});
        }
        layout.find<Button>("btn_send").setBright(weight() > 0);
    }

    void send() {
        Value content{{"fid", uid}};
        for (auto& resource : RESOURCES) content = content.with(resource.key, 0);
        for (auto& share : shares) content = content.with(share.resource.key, share.count->count());
        submit({.message = "Guild_Res_Help", .content = content, .screen = on(this, [toWorld = toWorld](const Value&) {
                    if (toWorld) openWorld();
                    else director().popToRoot();
                })});
    }

    const std::string uid;
    const bool toWorld;
    int64_t load = 0, tax = 0;
    ListView& list = layout.find<ListView>("list");
    std::vector<Share> shares;
};
const bool opened = cls::SceneResHelp.opens<SceneResHelp>();
}  // namespace
