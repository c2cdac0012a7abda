// What screens share, each thing in its states side by side: to look at, and to tap through as a player would.
//   PICTURES=/tmp/gallery ./test Gallery      saves what the tests `look` at
#pragma once
#include "../client.h"
#include "engine/image.h"
#include "engine/place.h"
#include "ui/bases.h"

#include <cstdlib>

class Gallery : public testing::Test {
protected:
    class Page : public SceneBase {
    public:
        Page() : column(add<Plain>(Color{0xF4, 0xE6, 0xC8, 255}, director().window()).add<Column>()) {
            column.setGap(16);
            column.setPlacement({{.size = Length{600}}, {.fromEnd = Length{16}}});
        }
        Column& column;
    };

    // One more thing on the page, below those before it.
    template <class T, class... Args>
    T& place(Args&&... args) {
        return page.column.add<T>(std::forward<Args>(args)...);
    }
    void look(const std::string& picture) {
        if (const char* folder = std::getenv("PICTURES")) takeShot(std::string(folder) + "/" + picture + ".png");
    }

    Client client;
    Page& page = client.show<Page>();
};
