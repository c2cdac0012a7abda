// What the server tells all players at once.
#include "model/guide.h"
#include "model/notices.h"
#include "model/reward.h"
#include "model/state.h"
#include "tables/text.h"
#include "ui/effects/flyin.h"
#include "ui/effects/horn.h"
#include "ui/popups/toast.h"

// "Alaric has won |200001,1;200002,3"
static std::string findFootballNotice(const std::string& news) {
    const size_t gifts = news.find('|');
    if (gifts == news.npos) return news;
    std::string told = news.substr(0, gifts);
    for (auto& gift : readRewards(std::string_view(news).substr(gifts + 1)))
        told += fmt::format("{}{} × {}", told.size() > gifts ? ", " : "", text(gift.name()), gift.num);
    return told;
}

static const PushCommand gift(Push::gift, [](const Value& body) { collectGoodsAnimal(body["gift"], true); });

static const PushCommand push(Push::news, [](const Value& news) {
    switch (news["type"].num()) {
        case 1:
            if (!proxy::guideProxy.isLed()) palacePushAnimal(news);  // a new lord has other things to learn
            return;
        case 2: return Toast::show(findFootballNotice(news["content"].text()));
        case 3: return fire(notice::RECORD_ANIMAL_PUSH, {{"firstParam", news}});
        default:
            return PopupHorn::push(
                {{"type", PopupHorn::NOTICE}, {"content", findFootballNotice(news["content"].text())}});
    }
});
