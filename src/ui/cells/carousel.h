// Pages that go round and round, with a dot for each. A page is built when it first comes into view.
//   auto& packages = panel.add<Carousel>(rows.size(), [&](int index) { return packagePage(rows[index]); });
#pragma once
#include "engine/pageview.h"
#include "engine/place.h"

class Carousel : public Node {
public:
    using Build = std::function<std::unique_ptr<Node>(int index)>;
    Carousel(size_t count, Build page);  // fills its parent until it is given another place

    int current() const { return pages.current(); }
    void show(int page);
    void turn(int count) { pages.turn(count); }                   // -1: one back
    void setEndless(bool endless) { pages.setEndless(endless); }  // else it ends with the last page
    void turnEvery(double seconds);                               // by itself, while no finger is on it
    std::function<void(int page)> onTurn;

    void setSize(Size size) override;

private:
    void build();
    void mark();
    void restart();

    PageView& pages;
    Row& dots;
    Build make;
    double pause = 0;
    Timer turning;
};
