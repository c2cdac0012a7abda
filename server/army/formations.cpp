// The formations that a player has saved.
#include "server/message.h"

namespace server {

namespace {
struct Formation {
    std::string name;
    int assignType = 0;  // 1 soldiers, 2 percent of the march
    bool openRecommend = false;
    int heroCode = 0;
    // Keyed by soldier code; the amount is a count when assignType is 1 and a percentage when it
    // is 2, hence the double.
    std::map<int, double> armys;
    FIELDS(name, assignType, openRecommend, heroCode, armys)
};
}  // namespace

static const Part<std::map<int64_t, Formation>> formationsOf("formations");  // by slot

static const Message save("SAVE_ARMY_MARSHALLING", [](Player& player, const Value& content) -> Value {
    const int64_t slot = content["id"].num();
    const auto formation = read<Formation>(content);
    demand(slot >= 1 && slot <= 3, "There are three formations");
    demand(!formation.name.empty(), "A formation needs a name");
    demand(formation.assignType == 1 || formation.assignType == 2, "They are counted or shared out");
    double sum = 0;
    for (auto& [code, amount] : formation.armys) {
        demand(amount >= 0, "Fewer than none can't go");
        sum += amount;
    }
    // Shares may be fractions, so a little is left for rounding: three of 33.335 make 100.005 and
    // pass, three of 33.34 make 100.02 and are refused. Counts have no upper bound here.
    demand(formation.assignType == 1 || sum < 100.01, "More than the whole march can't go");
    // Comes after the checks, so a refused request leaves the slot as it was.
    formationsOf(player)[slot] = formation;
    return {{"armyMarshallings", toValue(formationsOf(player))}};
});

}  // namespace server
