// Reports that are read in their list: each entry is the whole report. Opening it marks all of them read.
#pragma once
#include "report/parts.h"
#include "ui/cells/items.h"
#include "ui/cells/mailtable.h"
#include "ui/screen.h"

struct ReportKind {
    std::string_view type;
    int title;
    const char* entry;  // its layout
    float height;       // of an entry, with the gap below it
    void (*show)(Node& entry, const Mail& report);
};

class ReportList : public Screen {
public:
    explicit ReportList(const ReportKind& kind);

private:
    void erase();

    const std::string_view type;
};

// Its date, and the tile, which leads there.
void showPlace(Node& entry, const Mail& report, const char* x = "x", const char* y = "y");

struct Journey {  // a fight or an exploration
    int result;
    std::string target;
    Items gains = {};
    std::string source = {};  // of them
    std::string words = {};   // in place of gains
    bool isLost = false;
};
void showJourney(Node& entry, const Mail& report, const Journey& journey);
Items goodsOf(const Mail& report);
Item experience(int64_t amount);
