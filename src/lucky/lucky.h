// What the screens of the lucky wheel share.
#pragma once
#include "link/request.h"
#include "model/lucky.h"
#include "ui/form.h"

enum class Lucky { Look = 1, Spin, Shuffle, Turn, GiveUp };
// What the reply brings is the player's, whether or not he still looks.
void askLucky(Lucky what, const Value& more, Request::Callbacks callbacks);

// A card, closed until it shows its face.
class CardNode : public FormNode {
public:
    CardNode();
    void open(std::string_view card);
    void close();
    void turn(std::function<void()> halfWay);  // once round, with the change in the middle
};

// What is made for a window 1067 high, in lower ones.
inline float fitted() { return std::min(director().window().height / 1067, 1.f); }

// `ended` gets the new prizes after a game that was given up.
void playCards(Node& wheel, const LuckyGame& game, std::function<void(const Value& wheel)> ended);

// What brings stones and balls.
enum class LuckyMoney { Stones = 1, Balls };
void openLuckyItems(LuckyMoney money);

void shareCards(const Value& cards);
