/*
 * Lists the places where a hero's books or shards are found, a row for each with a picture, words
 * and, where there is a way, a button. The functions at the end hand a note and a list of codes to
 * one popup, which looks the codes up in a table and adds rows in the order given.
 */
#include "hero/sources.h"

#include "engine/layout.h"
#include "ui/doors/events.h"
#include "ui/doors/heroes.h"
#include "ui/doors/lord.h"
#include "ui/doors/shop.h"
#include "ui/openers.h"
#include "ui/popups/listpopup.h"

namespace {
struct Source {
    int code;  // as the rows of heroes name it
    const char* picture;
    int words;
    void (*go)();  // none: what the opener does
};
enum { TAVERN = 1, SHOP = 2, SHARDS = 6, WORLD = 0 };
constexpr int PACKAGES = 4;  // of the shop's tabs
const Source SOURCES[] = {{TAVERN, "goods/item746.png", 172007, [] { cls::SceneNewPub.push(); }},
    {SHOP, "ui/kaigongfuli1.png", 104900, [] { openNetSceneShop(PACKAGES, 1); }},
    {3, "common/dailypack.png", 122300, [] { cls::LayerPackageNew.show(); }},
    {4, "ui/activity.png", 133218, [] { cls::SceneActivityCenter.push(); }},
    {5, "activity/hd5.png", 109420, [] { cls::SceneWelfareCenter.push(4); }},
    {SHARDS, "goods/item751.png", 123025, nullptr},
    {7, "icon/huodongbaoxiang.png", 101306, [] { cls::SceneTask.push(2); }},
    {9, "ui/tzzb.png", 123127, [] { cls::SceneActivityCenter.push(); }},
    {WORLD, "ui/limit_yjbx.png", 108655, [] { openWorld(); }}};

class Sources : public ListPopup {
public:
    Sources(int about, const std::vector<int>& codes, std::function<void()> exchange = {}) : ListPopup(123024) {
        constexpr const char* LAYOUT = "layout/Node_NewHero_comefrom.csb";
        setTexts(list.addRow(Layout::loadPart(LAYOUT, "note")), {{"txt_note", about}});
        for (int code : codes) {
            auto* source = std::ranges::find(SOURCES, code, &Source::code);
            // A code without an entry, such as 8, gets no row.
            if (source == std::end(SOURCES)) continue;
            Node& row = list.addRow(Layout::loadPart(LAYOUT, "row"));
            // The table's own way comes first. Only the shards have none there, so they take the
            // caller's exchange; if that is empty too, the row gets an added remark and loses its
            // button.
            std::function<void()> go = source->go ? source->go : exchange;
            row.find<Image>("img_source").setPicture(source->picture);
            setTexts(row, {{"txt_source", text(source->words) + (go ? "" : " (" + text(122702) + ")")}});
            row.find("btn_go").setVisible(go != nullptr);
            setTaps(row, {{"btn_go", [this, go] {
                               // Closes first, so that the list doesn't stay open over the place
                               // it leads to.
                               close();
                               go();
                           }}});
        }
        fit();
    }
};
}  // namespace

void showBookSources() { showPopup<Sources>(123043, std::vector<int>{TAVERN, SHOP, WORLD}); }
void showSkillBookSources() { showPopup<Sources>(123044, std::vector<int>{WORLD, SHOP}); }
// The exchange matters only if the hero's list contains the code of the shards, 6.
void showShardSources(const HeroRow& hero, std::function<void()> exchange) {
    showPopup<Sources>(123023, hero.org, std::move(exchange));
}
