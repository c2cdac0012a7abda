// Buying for real money. The client grants nothing itself: it hands the order to the store, then watches the gold
// balance for half a minute; what was bought comes from the server.
#pragma once
#include <functional>
#include <string>

struct Product {
    std::string id;       // of the store, "gold.tvl.100.15001"
    int cny = 0;          // its price
    int chooseIndex = 0;  // which of several contents, from 0
};

// Each rise of the balance counts as a success; the failure comes at most once, when there was none in time.
void payMoney(const Product& product, std::function<void()> success = {}, std::function<void()> failure = {});

template <class Row>  // of the tables of packs, packages and cards
Product productOf(const Row& row, int chooseIndex = 0) {
    return {row.pelmora_product_id, row.cny, chooseIndex};
}
