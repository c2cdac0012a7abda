// What the event centre and the benefits show below their strip of entries. A panel stands in a file of its own, which
// says for which entries it is:
//   class Treasure : public ActivityPanel {
//   public:
//       explicit Treasure(Activity& activity) : ActivityPanel(activity, "layout/Treasure.csb", 123130) { … }
//   };
//   static const PanelFor<Treasure> codes(90030);  // or from one code to another; the narrowest range holds
// It is built when its entry is first chosen, and kept until the strip is listed anew.
#pragma once
#include "activity/activity.h"
#include "ui/cells/claimrow.h"

class ActivityPanel : public Node {
public:
    // Its rules stand behind a button in the head.
    explicit ActivityPanel(Activity& activity, std::string_view file = LIST, const Words& rules = "");

    // How many rewards wait in it. `show` gets the number now, or once the server has told it.
    using ShowCount = std::function<void(int count)>;
    static void count(const Activity&, const ShowCount& show) { show(0); }

protected:
    static constexpr const char* LIST = "layout/ActivityList.csb";  // nothing but rows

    // In the head: from when to when, and the time left to that end or to the next change before it. The entry's own
    // times stand there from the start.
    void showTimes(int64_t begin, int64_t end, int64_t next = 0);

    // A row in the layout's "list" whose button sends for its reward. The reward comes to the player; then it flies in,
    // the row is done, and all badges count anew.
    struct Order {
        std::string message;
        Value content;
        Value reward;                        // counts by "200001", by "500002|2" for equipment of quality 2, …
        std::function<void()> success = {};  // what else the state needs
        std::function<void()> taken = {};    // and the panel
    };
    ClaimRow& addClaim(Claim claim, const Order& order);
    static void countAnew();

    // For those where gold could be spent too early: it wouldn't count.
    void coverUntilBegin();

    Activity& activity;  // lives as long as the panel
    Node& head;
    Node& layout;
};

class PanelCodes {
public:
    static const PanelCodes* find(int code);  // null: there is no such panel

    std::unique_ptr<Node> (*const build)(Activity& activity);
    void (*const count)(const Activity& activity, const ActivityPanel::ShowCount& show);

protected:
    PanelCodes(int first, int last, decltype(build) build, decltype(count) count);

private:
    const int first, last;
};

template <class T>
struct PanelFor : PanelCodes {
    explicit PanelFor(int code) : PanelFor(code, code) {}
    PanelFor(int first, int last)
        : PanelCodes(
              first, last, [](Activity& activity) -> std::unique_ptr<Node> { return std::make_unique<T>(activity); },
              T::count) {}
};
