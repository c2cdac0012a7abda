// Pages side by side, one at a time in view; the ring goes on from the last to the first.
#pragma once
#include "engine/scroll.h"

class PageView : public ScrollView {
public:
    PageView();

    template <class T, class... Args>
    T& addPage(Args&&... args) {
        return content().add<T>(std::forward<Args>(args)...);
    }
    int pageCount() const { return count; }
    Node* page(int index) const;
    void setEndless(bool endless);

    int current() const;                         // also while it is still turning there
    void show(int page);                         // at once, and without a word to onTurn
    void turn(int pages, double seconds = 0.3);  // -1: one back
    std::function<void(int page)> onTurn;        // another page has come to rest

    void setSize(Size size) override;

protected:
    Limits limits() const override;
    void shifted() override;
    void itemsChanged(size_t first) override;
    void letGo(Vec2 way, Vec2 speed) override;

private:
    bool isRing() const { return isEndless && count > 1; }
    void settle(int target);

    int count = 0, target = 0;  // in a ring the target counts on past the last page
    int rested = 0;
    bool isEndless = false;
};
