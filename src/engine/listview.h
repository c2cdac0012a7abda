// Rows one under the other, or side by side, each a node of its own size. They make room by themselves when one
// comes, goes or changes its size. Only those in view cost anything while it scrolls.
#pragma once
#include "engine/scroll.h"

class ListView : public ScrollView {
public:
    explicit ListView(Direction direction = Direction::Vertical);

    template <class T, class... Args>
    T& addRow(Args&&... args) {
        return content().add<T>(std::forward<Args>(args)...);
    }
    Node& addRow(std::unique_ptr<Node> row) { return content().add(std::move(row)); }
    void clear() { content().removeChildren(); }
    void refill(const std::function<void()>& fill);  // with other rows; the same part stays in view, if there is one

    // Rows are the children of content() and all have z 0; a row leaves by its own remove().
    int rowCount() const { return int(rows().size()); }
    Node* row(int index) const { return index >= 0 && index < rowCount() ? rows()[size_t(index)].get() : nullptr; }
    void showRow(int index, double seconds = 0);      // scrolls as far as needed to have it whole
    void scrollToRow(int index, double seconds = 0);  // until it is the first in view, if enough rows follow it

    void setGap(float between);
    void setSize(Size size) override;
    void setDirection(Direction direction) override;

protected:
    void itemsChanged(size_t first) override;
    void shifted() override;
    std::pair<size_t, size_t> itemsInView() const override { return {firstShown, std::min(endShown, rows().size())}; }
    int itemAt(Vec2 point) const override;

private:
    const std::vector<std::unique_ptr<Node>>& rows() const { return const_cast<ListView*>(this)->content().children(); }
    bool isAcross() const { return direction() == Direction::Horizontal; }
    float startOf(const Node& row) const;  // from the list's beginning
    float endOf(const Node& row) const;
    size_t firstEndingAfter(float place) const;

    float gap = 0;
    size_t firstShown = 0, endShown = 0;
};
