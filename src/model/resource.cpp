/*
 * Sums the hourly yield of the player's buildings of one kind and applies the bonuses to it. The
 * basic income and the extra of boosted buildings are added first, then multiplied by the buff in
 * a single step. The whole buff comes from harvest::bonus, while the shares of research and
 * talents are summed here from the table of sources.
 */
#include "model/resource.h"

#include "model/alliance.h"
#include "model/buff.h"
#include "model/lordskill.h"
#include "model/stateobject.h"
#include "model/study.h"
#include "model/system.h"
#include "rules/harvest.h"
#include "tables/city.h"

template ResourceProxy& stateObject<ResourceProxy>();

// Where the bonus of a kind comes from.
struct Sources {
    int kind, ofAlliance;
    std::array<int, 2> research;
    std::array<int, 2> talents;
};
// The mines name one talent, which leaves their second slot at zero; getLordSkillIncomeBuff skips
// such slots.
constexpr Sources sources[] = {
    {building::farm, 251100, {700200, 701300}, {610200, 610900}},
    {building::sawmill, 251200, {700100, 701200}, {610100, 610800}},
    {building::ironMine, 251300, {700600, 701700}, {611000}},
    {building::mithrilMine, 251400, {700800, 701900}, {611700}},
};

// A kind without an entry gets one full of zeros, so callers can use the result without a check
// for null.
static const Sources& sourcesOf(int kind) {
    static const Sources none{};
    auto found = std::find_if(std::begin(sources), std::end(sources), [&](auto& each) { return each.kind == kind; });
    return found == std::end(sources) ? none : *found;
}

static auto& buildingsOf(int kind) { return proxy::buildingProxy.getBuildingByCodeList(kind); }

int ResourceProxy::getOneBuildingBasicIncome(const Building& of) {
    return config::tempBuilding[of.code].codeFigure(of.level);
}

int64_t ResourceProxy::getIncome(int kind) const {
    int64_t sum = 0;
    for (auto* each : buildingsOf(kind)) sum += getOneBuildingBasicIncome(*each);
    return sum;
}

double ResourceProxy::getIncomeBuff(int kind) const { return harvest::bonus(kind, buffOf); }

static int64_t boosted(int kind) {
    int64_t sum = 0;
    for (auto* each : buildingsOf(kind))
        if (proxy::buildingProxy.isSpeedState(each->location)) sum += ResourceProxy::getOneBuildingBasicIncome(*each);
    return sum;
}

int64_t ResourceProxy::withBuff(int kind, int64_t income) const {
    return int64_t(double(income) * (1 + getIncomeBuff(kind)) + 1e-6);  // 100 and 15 percent are 115, not 114
}

int64_t ResourceProxy::getBuildingTotalBonus(int kind) const { return withBuff(kind, getIncome(kind) + boosted(kind)); }
int64_t ResourceProxy::getBuildingIncomeSpeedUp(int kind) const { return withBuff(kind, boosted(kind)); }

double ResourceProxy::getScienceIncomeBuff(int kind) const {
    double sum = 0;
    for (int code : sourcesOf(kind).research) sum += proxy::studyProxy.getBuffValue(code);
    return sum + UnionTechProxy::getBuffValue(sourcesOf(kind).ofAlliance);
}

double ResourceProxy::getLordSkillIncomeBuff(int kind) const {
    double sum = 0;
    for (int code : sourcesOf(kind).talents)
        if (code) sum += proxy::lordSkillProxy.getBuffValue(code);
    return sum;
}
