// What the text of a line holds. Other players write it, so nothing in it is taken on trust.
#pragma once
#include "engine/geometry.h"
#include "engine/value.h"

#include <optional>

class RichText;

// What a lord shows to others: "luckyShare|" and what it is, as JSON.
struct Share {
    enum Kind { Equipment, LuckyRoll, Scout, NewHero, Treasure };
    Kind kind;
    Value data;
    std::string name;  // of the piece, the enemy, the hero or the treasure

    std::string words() const;
    // A piece of equipment is named in the colour of its quality. In the dark chat bar that is lighter, and what finds
    // no room in its width is cut.
    void write(RichText& to, Color ink, float barWidth = 0) const;
};
std::optional<Share> readShare(std::string_view text);  // none when anything in it is amiss

struct MapPlace {
    int kingdom = 0;  // 0: the one whose map the reader sees
    int x = 0, y = 0;
};

struct Piece {
    enum Kind { Words, Place, Emoji };
    Kind kind;
    std::string text;  // of an emoji: its picture
};

struct Content {
    explicit Content(std::string_view text);
    // All of it, or with a width what finds room in one line.
    void write(RichText& to, Color ink, Color placeInk, float width = 0) const;

    std::vector<Piece> pieces;
    std::optional<MapPlace> place;  // the last one that it names
};
