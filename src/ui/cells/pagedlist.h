// A table that the server fills page by page. Pulled past its end it asks for more:
//   list.onMore = [this] { Alert::showLoading(); Request::send("Guild_Search_Union", {{"skip", found.size()}, …
//   list.reload(found.size(), 120, page.size() >= PagedList::PAGE);
#pragma once
#include "engine/label.h"
#include "engine/tableview.h"

class PagedList : public TableView {
public:
    static constexpr size_t PAGE = 10;  // rows that the server sends at a time; fewer are the last

    PagedList();

    void reload(size_t count, float height, bool more);  // says below the last row that there are more
    std::function<void()> onMore;

private:
    Weak<Text> hint;
};
