// Rows or a grid of any length out of a few cells: those that scroll out of view are filled again for the next ones.
//   table.setCells([] { return std::make_unique<Row>(); }, [this](Row& row, int index) { row.show(mails[index]); });
//   table.reload(mails.size(), 120);
#pragma once
#include "engine/scroll.h"

class TableView : public ScrollView {
public:
    explicit TableView(Direction direction = Direction::Vertical) : ScrollView(direction) { hangsFromTop = true; }

    template <class Make, class Fill>
    void setCells(Make make, Fill fill) {
        using Cell = typename std::invoke_result_t<Make>::element_type;
        setNodes(std::move(make),
            [fill = std::move(fill)](Node& cell, int index) mutable { fill(static_cast<Cell&>(cell), index); });
    }
    void setColumns(int count) { columns = count; }  // cells side by side in a row; before reload

    // The same part stays in view, as far as it still exists.
    void reload(size_t count, float length);  // of each row: its height, or its width in a table that runs across
    void reload(size_t count, const std::function<float(int row)>& length);
    void refill();  // the cells in view

    int count() const { return total; }
    Node* cell(int index) const;                                                // null while out of view
    float startOf(int index) const { return starts[size_t(index / columns)]; }  // its row's, from the table's beginning

    void setSize(Size size) override;

protected:
    void shifted() override;
    int itemAt(Vec2 point) const override;

    float roomBelow = 0;  // free after the last row; before reload

private:
    void setNodes(std::function<std::unique_ptr<Node>()> make, std::function<void(Node&, int)> fill);
    bool isAcross() const { return direction() == Direction::Horizontal; }
    float breadth() const { return (isAcross() ? size().height : size().width) / float(columns); }
    void fitContent();
    int rowAt(float place) const;
    void place(Node& cell, int index) const;
    void show(int index);
    void retire(Node* cell);

    std::function<std::unique_ptr<Node>()> make;
    std::function<void(Node&, int)> fill;
    int total = 0, columns = 1;
    std::vector<float> starts{0};  // of each row, and the end of the last
    int first = 0;                 // index of the first cell in view
    std::vector<Node*> shown, spare;
};
