// Looks for lords or alliances by their names.
#pragma once
#include "ui/cells/pagedlist.h"
#include "ui/cells/tabs.h"
#include "ui/screen.h"

struct LordAction {  // what can be done with each lord, by a button of his row
    int label = 0;
    std::function<void(const std::string& uid)> run = {};
};

class LordSearch : public Screen {
public:
    // With an action it begins with the members of the player's alliance.
    explicit LordSearch(LordAction action = {});

private:
    struct Results {
        PagedList& list;
        const char *message, *key;
        float height;
        std::string words = {};
        std::vector<Value> found = {};
        bool isLoaded = false;
    };

    void showResults();
    void showMembers();
    void showLord(Node& cell, const Value& lord);
    void search();
    void load(Results& results, bool nextPage);

    const LordAction action;
    Tabs kinds;
    Results lords{layout.find("results").add<PagedList>(), "Search_For_Lord", "users", 128};
    Results alliances{layout.find("results").add<PagedList>(), "Guild_Search_Union", "guildList", 136};
};
