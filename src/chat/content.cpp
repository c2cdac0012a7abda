/*
 * Turns the raw text of a chat line into something that can be drawn. readShare() knows a share by
 * its prefix, parses the JSON that is left and gives a result only if check() accepts it. Other
 * text goes to Content, which limits its length, takes off the mark of a shared place and splits
 * the rest at pairs of coordinates, while addWords() picks out the emoji between them. Both
 * write() methods put their text through add(), which keeps it within a width if one is given.
 */
#include "chat/content.h"

#include "engine/image.h"
#include "engine/label.h"
#include "engine/richtext.h"
#include "model/user.h"
#include "tables/goods.h"
#include "tables/text.h"
#include "ui/colors.h"
#include "ui/strings.h"

// --- Shares

static const struct {
    // The position in SHARES is the Share::Kind: readShare() casts the index to it and words()
    // looks it up by kind. A new share must be added at the same position in both.
    std::string_view prefix;
    int words;
} SHARES[] = {{"equipSend|", 109230}, {"luckyShare|", 109305}, {"scoutShare|", 122079}, {"newheroShare|", 122697},
    {"treasureShare|", 122269}};

// Empty for an id that is 0, negative or without a text, which check() then refuses.
static std::string named(const Value& textId) {
    const int id = int(textId.num());
    return id > 0 && hasText(id) ? text(id) : "";
}

// The name of what is shared; none when the data can't be what they claim to be.
static std::optional<std::string> check(Share::Kind kind, const Value& data) {
    std::string name;
    switch (kind) {
        case Share::Equipment:
            if (auto* row = config::DB_tempEquips.find(int(data["code"].num()))) name = text(row->name);
            break;
        case Share::LuckyRoll:
            // A roll has no name, so its form decides: a list of one to nine maps. The empty
            // string returned here means accepted, unlike an empty name at the end.
            for (Value card : data)
                if (!card.isMap()) return {};
            if (data.isList() && data.size() >= 1 && data.size() <= 9) return "";
            return {};
        case Share::Scout:
            if (data.isList() && data[2].isMap()) name = data[2]["name"].text();
            break;
        case Share::NewHero: name = data.isMap() ? named(data["name"]) : ""; break;
        case Share::Treasure: name = data.isList() ? named(data[0]) : ""; break;
    }
    return name.empty() ? std::nullopt : std::optional(name);
}

// The first prefix found anywhere in the text decides the kind. If its data fail the check no
// other kind is tried, and the caller treats the line as ordinary text.
std::optional<Share> readShare(std::string_view text) {
    for (size_t i = 0; i < std::size(SHARES); ++i) {
        const std::string_view prefix = SHARES[i].prefix;
        if (text.find(prefix) == text.npos) continue;
        std::string json(text);
        // Searches from the start after each removal, so a prefix that only forms when another is
        // taken out goes too: "luckyShluckyShare|are|" leaves nothing.
        for (size_t at; (at = json.find(prefix)) != json.npos;) json.erase(at, prefix.size());
        const auto kind = Share::Kind(i);
        Value data = Value::parse(json);
        auto name = check(kind, data);
        return name ? std::optional(Share{kind, data, *name}) : std::nullopt;
    }
    return {};
}

std::string Share::words() const { return text(SHARES[kind].words, name); }

// With a width, as much as finds room in one line of it.
static void add(RichText& to, const std::string& text, Color ink, float width) {
    // With a width of 300 and 180 already written, 120 are left for this text. A width of 0 means
    // no limit and has to be tested first, as left is then no use.
    const float left = width - to.size().width;
    if (width <= 0) to.addText(text, ink);
    else if (left > 0) to.addText(cutText(text, left, to.style()), ink);
}

void Share::write(RichText& to, Color ink, float barWidth) const {
    if (kind != Equipment) return add(to, words(), ink, barWidth);
    constexpr std::string_view GAP = "{0}";
    const std::string& form = text(SHARES[kind].words);
    // For "Got {0}!" gap is 4, which gives "Got ", the name and "!". Without a {0} it becomes the
    // length of the form rather than npos, so the name follows the whole form and the sum below
    // can't wrap round.
    const size_t gap = std::min(form.find(GAP), form.size());
    // Whatever number the sender put in, the quality ends up from 1 to 6.
    Color color = qualityColor(int(std::clamp<int64_t>(data["quality"].num(), 0, 5)) + 1);
    if (barWidth > 0)
        for (auto* part : {&color.r, &color.g, &color.b}) *part = uint8_t(128 + *part / 2);
    // The three parts are added in reading order, each getting only the width that those before it
    // left.
    if (gap > 0) add(to, form.substr(0, gap), ink, barWidth);
    add(to, name, color, barWidth);
    if (gap + GAP.size() < form.size()) add(to, form.substr(gap + GAP.size()), ink, barWidth);
}

// --- Words, places and emoji

static bool isDigit(char c) { return c >= '0' && c <= '9'; }

// Up to 1200, with blanks round it: a coordinate.
static std::optional<int> coordinate(std::string_view text) {
    while (text.starts_with(' ')) text.remove_prefix(1);
    while (text.ends_with(' ')) text.remove_suffix(1);
    // Only digits and at most one point pass, so signs and exponents are out. "511.8" gives 511,
    // while "1201", "." and an empty text give none.
    const bool isNumber = !text.empty() && text.find_first_not_of("0123456789.") == text.npos &&
                          std::count(text.begin(), text.end(), '.') <= 1 && text != ".";
    const double value = isNumber ? toReal(text) : -1;
    return value >= 0 && value <= 1200 ? std::optional(int(value)) : std::nullopt;
}

// "#012" is a picture, if there is such a one.
static void addWords(std::vector<Piece>& pieces, std::string_view text) {
    // Everything before from is already in pieces. "Hi #012!" becomes the words "Hi ", the picture
    // and the words "!"; without such a picture it all stays one piece of words.
    size_t from = 0;
    auto flush = [&](size_t end) {
        if (end > from) pieces.push_back({Piece::Words, std::string(text.substr(from, end - from))});
    };
    for (size_t at = text.find('#'); at != text.npos; at = text.find('#', at + 1)) {
        const std::string_view number = text.substr(at + 1, 3);
        if (number.size() < 3 || !std::all_of(number.begin(), number.end(), isDigit)) continue;
        std::string picture = fmt::format("emoji/emoji{}.png", number);
        if (!pictureExists(picture)) continue;
        flush(at);
        pieces.push_back({Piece::Emoji, std::move(picture)});
        // Skips the # and its three digits.
        from = at + 4;
    }
    flush(text.size());
}

// "#:1001 512:300 Meet me here" is a place shared from the map of kingdom 1001. The battle field has a name instead.
static int takeKingdom(std::string& written) {
    // Returns the kingdom and takes the mark off the text: "#:1001 512:300" becomes "1001
    // 512:300". With no blank after the number, or a number out of range, it returns 0 and leaves
    // the text alone.
    constexpr std::string_view MARK = "#:";
    if (!written.starts_with(MARK)) return 0;
    const size_t end = written.find(' ');
    const int64_t kingdom = end == written.npos ? 0 : toNumber(written.substr(MARK.size(), end - MARK.size()));
    if (kingdom <= 0 || kingdom > 1'000'000) return 0;
    if (kingdom == proxy::userProxy.getBattleField().fieldSid) written.replace(0, end, text(6403032));
    else written.erase(0, MARK.size());
    return int(kingdom);
}

Content::Content(std::string_view written) {
    // Players write up to 255 letters in one line, the server somewhat more.
    constexpr int LONGEST = 1000, MOST_FEEDS = 20;
    // A letter takes up to four bytes in UTF-8, so this first cut leaves room for LONGEST of them
    // and spares the later steps an endless text.
    std::string text = utf8sub(showable(written.substr(0, 4 * LONGEST)), 1, LONGEST);
    // The first twenty line feeds stay; the others become blanks.
    for (int feeds = 0; char& c : text)
        if (c == '\n' && ++feeds > MOST_FEEDS) c = ' ';
    const int kingdom = takeKingdom(text);
    const std::string_view whole = text;
    constexpr size_t REACH = 3;  // further digits of each number
    // Everything before done is already in pieces, so no part of the text is used twice.
    size_t done = 0;
    for (size_t colon = whole.find(':'); colon != whole.npos; colon = whole.find(':', colon + 1)) {
        // The first test also covers a colon at the very start, where colon - 1 would be out of
        // range.
        if (colon <= done || colon + 1 >= whole.size() || !isDigit(whole[colon - 1]) || !isDigit(whole[colon + 1]))
            continue;
        // As much on each side as still reads as a number.
        size_t start = std::max(done, colon - 1 - std::min(colon - 1, REACH));
        while (!coordinate(whole.substr(start, colon - start))) ++start;
        // Both sides shrink until they read as a coordinate, at worst to the one digit next to the
        // colon, so the values read below exist. For "1300:5" the left side is over 1200 as a
        // whole and becomes 300; the 1 stays among the words.
        size_t end = std::min(whole.size(), colon + 2 + REACH);
        // The next pair may follow at once: 12:34:56 is 12:3 and 4:56.
        if (size_t next = whole.find(':', colon + 3); next < end && next + 1 < whole.size() && isDigit(whole[next + 1]))
            end = next - 1;
        while (end > colon + 2 && !coordinate(whole.substr(colon + 1, end - colon - 1))) --end;
        if (!kingdom || !place)  // a shared place keeps its own
            place = {kingdom, *coordinate(whole.substr(start, colon - start)),
                *coordinate(whole.substr(colon + 1, end - colon - 1))};
        addWords(pieces, whole.substr(done, start - done));
        pieces.push_back({Piece::Place, std::string(whole.substr(start, end - start))});
        done = end;
    }
    addWords(pieces, whole.substr(done));
}

void Content::write(RichText& to, Color ink, Color placeInk, float width) const {
    for (auto& [kind, text] : pieces) {
        if (width > 0 && to.size().width >= width) return;
        // Pictures can't be cut like text, so an emoji is added whole if any width is left.
        if (kind == Piece::Emoji) {
            auto picture = std::make_unique<Image>(text);
            picture->setSize({28, 28});
            to.addPicture(std::move(picture));
        } else {
            add(to, text, kind == Piece::Place ? placeInk : ink, width);
        }
    }
}
