// What the screens of the court share.
#pragma once
#include "engine/fields.h"
#include "engine/image.h"
#include "engine/value.h"

#include <functional>

struct Seat {  // the king's, or that of an official
    std::string uid, name, head, guildName, kingdomName;
    int image = -1, index = 0, code = 0;  // code: the text that names the post
    int tax = 0;                          // its share, in percent
    Value buff;                           // figures by the text that tells of them
    FIELDS(uid, name, head, guildName, kingdomName, image, index, code, tax, buff)
};
std::vector<Seat> readSeats(const Value& roles);                 // in their order
void showHolder(Image& portrait, const Seat& seat, int number);  // of a vacant one its sign, by number from 1

// A number of 0 is the king himself. `dismissed` follows when the post has become free.
void openPost(const Seat& post, int number, const Seat& king, std::function<void()> dismissed = {});
void openGifts(const Seat& king);
void openGiftChoice(const std::string& uid);  // for that lord
void openTax();
