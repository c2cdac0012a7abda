// What the player has bought, and what the shop offers him.
#pragma once
#include "model/state.h"
#include "tables/offers.h"

#include <set>

struct MonthlyCard {
    enum State { none = 0, open = 1, collected = 2 };  // today's reward
    int state = none;
    Seconds endTime;
    FIELDS(state, endTime)
};

// The kinds of the shop's package tab, in its order: the first of five packages each.
inline constexpr int PACKAGE_KINDS[] = {30681, 30619, 30686, 30148, 30047, 30002, 30007, 30012, 30017, 30022};
inline constexpr int PACKAGE_LEVELS = 5;

inline constexpr int FIRST_PURCHASE = 30046;  // the package that is offered until the player has bought it

class ShopProxy : public Owner {
public:
    void setData(const Value& firstCharge);
    bool isFirstCharge(int pack) const {
        return firstCharge.contains(pack);
    }  // the bonus for the first purchase of that gold pack is open

    void setMonthlyCard(const Value& monthlyCard);
    MonthlyCard getMonthlyPackage(int code) const;
    int getMonthlyPackageRestDay(int code) const;
    void collectMonthlyPackage(int code);

    // What the login changes in the offers of the tables.
    void setOffers(const Value& reply);
    double getRatio(int package) const;       // how many times its content a package holds
    CardRow getSubscription(int code) const;  // as the store sells it now; empty when there is none
    std::vector<std::string> getProductIds(int subscription) const;  // in the store; discounts have their own

    // Which of its alternatives a package shall bring, from 1.
    int getChoice(int package) const;
    void setChoice(int package, int choice) { choices[package] = choice; }

    void deliver(const std::string& productId);  // a purchase has arrived
    bool isBoughtToday(int package) const;
    bool sellsVipPackage(const Value& level) const;  // its free gift waits until that is bought

    void setPackagePush(const Value& eventPackagePush);
    const std::map<int, Value>& getPackagePush() const { return pushed; }  // packages offered now, by code
    void setPackageCode(const Value& code);
    int getPackageCode() const { return packageCode; }
    int drawOffer(int place);  // for two places of the screen, 0 and 1: never the same; 0 for none
    int drawPackageKind();     // a kind of the package tab, drawn once

private:
    std::set<int> firstCharge;  // gold packs whose bonus is open
    std::map<int, MonthlyCard> cards;
    std::map<int, Value> pushed;
    std::map<int, double> ratios;
    Value subscriptions;  // what the store calls them now
    std::map<int, int> choices;
    std::map<int, int64_t> boughtOn;  // the day of the last purchase, by package
    std::array<int, 2> drawn{};
    int packageCode = 30002, packageType = 0;
};

namespace proxy {
inline ShopProxy& shopProxy = stateObject<ShopProxy>();
}
