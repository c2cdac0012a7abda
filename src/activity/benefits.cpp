// The benefits: rewards for coming every day and for a growing castle, and offers that bring one daily.
#include "activity/centre.h"
#include "model/welfare.h"
#include "ui/doors/events.h"
#include "ui/popups/alert.h"

using proxy::welfareProxy;

namespace {
// The code picks the panel, as 1 does for MonthlyCards, and is also what the screen's page
// argument is compared with.
const Activity PAGES[] = {
    {.code = 1, .name = 101283, .icon = "ui/monthly_card_icon1.png", .iconbig = "activity/monthlycard.jpg"},
    {.code = 2, .name = 133187, .icon = "activity/dailysign.png", .iconbig = "activity/dailysign_bg.jpg"},
    {.code = 3, .name = 109102, .icon = "activity/hd4.png", .iconbig = "activity/hd13.jpg"},
    {.code = 4, .name = 109420, .icon = "activity/hd5.png", .iconbig = "activity/hd12.jpg"},
    {.code = 5, .name = 109421, .icon = "activity/hd6.png", .iconbig = "activity/hd14.jpg"}};
constexpr int EIGHT_DAYS = 4;

class SceneWelfareCenter : public CentreScreen {
public:
    explicit SceneWelfareCenter(int page) : CentreScreen(101283) {
        Alert::showLoading(this);
        welfareProxy.load(on(this, [this, page] {
            std::vector<Activity> pages(std::begin(PAGES), std::end(PAGES));
            // Works on the copy, so PAGES keeps all five for the next opening.
            if (!welfareProxy.isShowEightLogin())
                std::erase_if(pages, [](auto& each) { return each.code == EIGHT_DAYS; });
            // The page is a code and not an index: without the eight days, page 5 still finds its
            // entry though it now stands fourth. Page 4 is then not found, and list() falls back
            // to the first.
            list(std::move(pages), page);
        }));
    }
};
const bool opened = cls::SceneWelfareCenter.opens<SceneWelfareCenter>();
}  // namespace
