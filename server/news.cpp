// What the client shows of a lord without asking for it: he hears of each change, whatever has caused it.
#include "server/message.h"

namespace server {

static const std::vector<std::string> DEEDS = {"killingNum", "lossArmyNum", "treatArmyNum", "scoutNum",
    "attackCityWinNum", "attackCityLoseNum", "defenseCityWinNum", "defenseCityLoseNum"};

static Part<int64_t> fame(const std::string& deed) { return Part<int64_t>(deed, asAtFirst); }

void Player::count(const std::string& deed, int64_t times) {
    if (times > 0) fame(deed)(*this) += times;
}

Value Player::figures() const {
    Value figures = powers();
    for (auto& deed : DEEDS) figures = figures.with(deed, fame(deed)(*this));
    return figures;
}

void Player::tellNews() {
    auto tell = [this](Value& told, Push::Command command, Value news) {
        const bool isNew = told && told.json() != news.json();
        told = news;
        if (isNew) push(command, std::move(news));
    };
    tell(toldFigures, Push::strength, figures());
    tell(toldBuffs, Push::bonuses, {{"totalBuff", toValue(buffs())}});
}

}  // namespace server
