// What the client shows of a lord without asking for it: he hears of each change, whatever has caused it.
#include "server/message.h"

namespace server {

static const std::vector<std::string> DEEDS = {"killingNum", "lossArmyNum", "treatArmyNum", "scoutNum",
    "attackCityWinNum", "attackCityLoseNum", "defenseCityWinNum", "defenseCityLoseNum"};

static int64_t countOf(const Player& player, std::string_view deed) {
    if (Value counted = player.more[deed]) return counted.num();
    static const Value begun = fixedReply("player"), fresh = fixedReply("newplayer");  // each message needs them
    return (player.more["isNew"] ? fresh : begun)[deed].num();
}

void Player::count(const std::string& deed, int64_t times) {
    if (times > 0) remember(deed, countOf(*this, deed) + times);
}

Value Player::figures() const {
    Value figures = powers();
    for (auto& deed : DEEDS) figures = figures.with(deed, countOf(*this, deed));
    return figures;
}

void Player::tellNews() {
    auto tell = [this](Value& told, int command, Value news) {
        const bool isNew = told && told.json() != news.json();
        told = news;
        if (isNew) push(command, std::move(news));
    };
    tell(toldFigures, 18012, figures());
    tell(toldBuffs, 18008, {{"totalBuff", toValue(buffs())}});
}

}  // namespace server
