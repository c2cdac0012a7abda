// The king looks for a lord: for a post of his court, or for a gift.
#include "kingdom/court.h"
#include "ui/cells/lordsearch.h"
#include "ui/doors/kingdom.h"

namespace {
class SceneAppointSearch : public LordSearch {
public:
    explicit SceneAppointSearch(int post)
        : LordSearch({110064, [this, post](const std::string& uid) {
                          submit({.message = "CS_OFFICIAL_APPOINT",
                              .content = {{"roleUid", uid}, {"roleId", post}},
                              .screen = on(this, [](const Value&) { director().pop(); })});
                      }}) {}
};

class SceneSearchAward : public LordSearch {
public:
    SceneSearchAward() : LordSearch({110116, [](const std::string& uid) { openGiftChoice(uid); }}) {}
};
const bool opened =
    cls::SceneAppointSearch.opens<SceneAppointSearch>() && cls::SceneSearchAward.opens<SceneSearchAward>();
}  // namespace
