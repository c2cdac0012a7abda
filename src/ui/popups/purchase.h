// Buying for real money. The client grants nothing itself: the player agrees to the price in the store, the order goes
// to the server, and what was bought comes from there. An order is kept on the device until the server has answered it,
// so that neither a lost answer nor a closed client costs the player anything.
#pragma once
#include "tables/text.h"

#include <functional>
#include <string>
#include <string_view>

struct Product {
    std::string id;         // of the store, "gold.tvl.100.15001"
    int cny = 0;            // its price
    int chooseIndex = 0;    // which of several contents, from 0
    std::string name = {};  // what the store calls it
};

// One of them is called: `success` once the purchase has arrived, `failure` when the player or the store has declined
// or the server doesn't answer for half a minute. The player is told why. Screens that show what can be bought follow
// PELMORA_PAY and the notices of the shop's state. In a test a tap on "btn_pay" agrees.
void payMoney(const Product& product, std::function<void()> success = {}, std::function<void()> failure = {});

void resumeOrders();  // after a login: what is paid for and not yet answered

// Paid for, and not answered: where one comes at a time, its button is closed meanwhile and says ON_ITS_WAY.
bool isOrdered(std::string_view product);
inline constexpr int ON_ITS_WAY = 6548000;  // text

std::string priceText(int cny, const std::string& dollars);  // "￥30"; "Free" for nothing

template <class Row>  // of the tables of packs, packages and cards
Product productOf(const Row& row, int chooseIndex = 0) {
    return {row.pelmora_product_id, row.cny, chooseIndex, text(row.name)};
}
template <class Row>
std::string priceOf(const Row& row) {
    return priceText(row.cny, row.price);
}
