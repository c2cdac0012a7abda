// The button that finishes something at once for gold. Its first tap asks. No tap counts in the second after that, nor
// after a payment, when the next price has come to lie under the same finger.
#pragma once
#include <functional>
#include <string>

class AtOnce {
public:
    // Without a price there is nothing to ask. `button`: what the question's own button says.
    void tapped(const std::string& what, int button, int64_t price, std::function<void()> pay);
    void rest();  // also to be called when it has been paid

private:
    bool hasAsked = false;
    double restsUntil = 0;
};
