/*
 * Draws one line of a conversation and answers touches on it. Unless nothing has changed, show()
 * stores the shared line and then fills in the head, name, words, note and frame. writeWords()
 * tells shares, invitations and ordinary text apart and leaves share and place behind for tap(),
 * which opens the map or the bar of actions. A bubble is used again for other lines, so its
 * handlers read spoken when they are touched, not when they are set up.
 */
#include "chat/bubble.h"

#include "engine/place.h"
#include "engine/richtext.h"
#include "link/request.h"
#include "model/system.h"
#include "model/user.h"
#include "ui/cells/alliance.h"
#include "ui/colors.h"
#include "ui/doors/alliance.h"
#include "ui/doors/chat.h"
#include "ui/doors/lord.h"
#include "ui/openers.h"
#include "ui/outside.h"
#include "ui/popups/alert.h"

using proxy::userProxy;

// Bounds for the width of the words, both in a bubble and in SpokenWords.
static constexpr float CONTENT_MIN_WIDTH = 130, CONTENT_MAX_WIDTH = 300;

bool Spoken::isOwn() const { return line.fromId == UserProxy::uid; }

// Gives "(ABC)Name", or the name alone without an alliance. The name is cut at a width of 200 and
// the alliance at 100, measured at size 18.
std::string nameOf(const ChatLine& line) {
    constexpr float LONGEST = 200;
    const std::string name = cutText(line.fromName, LONGEST, {.size = 18});
    return line.shortName.empty() ? name
                                  : fmt::format("({}){}", cutText(line.shortName, LONGEST / 2, {.size = 18}), name);
}

void showHead(Image& head, const ChatLine& line) {
    constexpr int SOMEONE = 10001;
    // A system line has its own icon, and a banner above 0 shows the flag. No banner and a guest's
    // banner of 0 both lead to the sender's head, with SOMEONE in place of a picture that doesn't
    // exist.
    if (line.isSystem()) head.setPicture(line.headIcon());
    else if (line.banner.value_or(0)) head.setPicture(bannerPicture(*line.banner));
    else updateHead(head, pictureExists(line.headIcon()) ? line.image : SOMEONE, line.head);
}

Bubble::Bubble(bool isOwn)
    : FormNode("layout/Node_Chat.csb", isOwn ? "own" : "other"),
      name(find<RichText>("txt_name")),
      words(find<RichText>("txt_content")),
      balloon(find("bubble")) {
    press(balloon, {.darkens = false}, [this] { tap(); });
    // Only the head of another sender can be tapped.
    if (isOwn) return;
    press(find("img_head"), [this] {
        // Has to be asked at the time of the tap, as the same bubble may show a player's line now
        // and a system line later.
        if (spoken->line.isSystem()) return;
        Alert::showLoading();
        Request::send("Lord_Info", {{"otherUid", lordId(spoken->line.fromId)}},
            {.screen = on(this, [](const Value& reply) { cls::SceneOtherUserInfo.push(reply); })});
    });
}

void Bubble::show(const SpokenPtr& shown, std::function<void()> whenChanged) {
    // The bubble compares with its own copy of the translation: the shared line is changed in
    // place, so the pointer alone wouldn't tell. On this early return the new callback isn't taken
    // over either.
    if (spoken == shown && translation == shown->translation) return;  // most stay when a new one comes
    spoken = shown;
    translation = shown->translation;
    changed = std::move(whenChanged);
    const ChatLine& line = spoken->line;
    showHead(find<Image>("img_head"), line);
    writeName(line);
    writeWords();
    writeNote();
    frame(line);
    setSize(children()[0]->size());
}

// Compares the shared line itself, not its text, so two lines with the same words are still told
// apart.
bool Bubble::shows(const SpokenPtr& line) const { return spoken == line && visible() && parent()->visible(); }

void Bubble::writeName(const ChatLine& line) {
    name.clear();
    if (const std::string flag = flagPicture(line.userflag); !flag.empty()) {
        auto picture = std::make_unique<Image>(flag);
        picture->setSize({27, 18});
        name.addPicture(std::move(picture));
        name.addText(" ");
    }
    if (line.fromVipLevel > 0) name.addText(fmt::format("VIP {} ", line.fromVipLevel), COLOR_RED);
    name.addText(nameOf(line), line.isSystem() ? COLOR_SOFT : COLOR_INK);
}

// A pin stands before a place that was shared from the map.
static void writeContent(RichText& to, const Content& content) {
    // The kingdom is above 0 only for text that began with the mark of a shared place; a plain
    // 512:300 has 0 and gets no pin.
    if (content.place && content.place->kingdom) {
        auto pin = std::make_unique<Image>("common/zuobiaodingwei.png");
        pin->setSize({22, 22});
        to.addPicture(std::move(pin));
    }
    content.write(to, COLOR_INK, COLOR_GREEN);
}

void Bubble::writeWords() {
    const ChatLine& line = spoken->line;
    words.clear();
    // Width 0 lets the text run on unbroken, so that its natural width can be measured at the end.
    words.setWidth(0);
    share = readShare(line.content);
    // Without this a tap would still open the place named by the line shown before.
    place.reset();
    if (share && spoken->translation.empty()) {
        if (share->kind != Share::Equipment) words.addText("#", COLOR_GREEN);
        share->write(words, share->kind == Share::Equipment ? COLOR_INK : COLOR_GREEN);
    } else if (line.type == ChatLine::joinUs) {
        words.addText(line.content, COLOR_INK);
        auto open = [](const Value& reply) { cls::SceneUnionInfo.push(reply["guildInfo"]); };
        // Only a player without an alliance gets the link. It reads guildId when it is tapped.
        if (!userProxy.getGuildInfo())
            words.addLink(text(115068), COLOR_GREEN, [this, open] {
                Alert::showLoading();
                Request::send("Guild_Get_Info", {{"guildId", spoken->line.guildId}}, {.screen = on(this, open)});
            });
    } else {
        const Content content(spoken->words());
        place = content.place;
        writeContent(words, content);
    }
    // Text 80 wide gets 130, 210 gets 211, and 900 gets 300 and wraps.
    words.setWidth(std::clamp(words.size().width + 1, CONTENT_MIN_WIDTH, CONTENT_MAX_WIDTH));
}

void Bubble::writeNote() {
    // A translated line tells the language it came from in place of the time.
    const bool isTranslated = !spoken->translation.empty();
    // The hours and minutes of 2024-05-31 18:30:00.
    find<Text>("txt_note")
        .setText(
            isTranslated ? text(4000222, spoken->language) : SystemProxy::formatDate(spoken->line.time).substr(11, 5));
}

// What the sender is tells the frame of his head and the look of his bubble.
void Bubble::frame(const ChatLine& line) {
    enum Mark { KING = 1, CITY = 100 };
    const int vip = line.fromVipLevel;
    // VIP 3 gives "1_4", and so the head frame ui/h_1_4.png and the balloon ui/c_1_4.png.
    const char* rank = vip <= 0 ? "0" : vip <= 4 ? "1_4" : vip <= 7 ? "5_7" : vip == 10 ? "10" : "8_9";
    std::string head = fmt::format("ui/h_{}.png", rank);
    std::string back = vip <= 0 ? "ui/chat_bg.png" : fmt::format("ui/c_{}.png", rank);
    // The later choice wins: a king's or city's mark replaces both pictures, a post only the
    // balloon and only if its picture exists, and the system, horn and invitation look below
    // replaces any balloon.
    if (line.special == KING || line.special == CITY) {
        const char* mark = line.special == KING ? "king" : "city_1";
        head = fmt::format("ui/h_{}.png", mark);
        back = fmt::format("ui/c_{}.png", mark);
    } else if (std::string post = fmt::format("ui/c_post_{}.png", line.special);
               line.special > 1 && pictureExists(post)) {
        back = post;
    }
    if (line.isSystem() || line.type == ChatLine::horn || line.type == ChatLine::joinUs) back = "ui/c_born.png";
    find<Image>("img_frame").setPicture(head);
    auto& picture = find<Image>("img_bubble");
    picture.setPicture(back);
    // Those with gems at their corners are drawn with some room round them.
    const bool hasRoom = back != "ui/chat_bg.png";
    // The wider edges keep the corners unstretched, and the -4 at both ends makes the picture
    // larger than the balloon to make up for its margin.
    const float edge = hasRoom ? 30 : 20;
    picture.setEdges({edge, edge, edge, edge});
    const Span whole{.fromStart = Length{hasRoom ? -4.f : 0}, .fromEnd = Length{hasRoom ? -4.f : 0}};
    picture.setPlacement({whole, whole});
}

void Bubble::tap() {
    // A place goes before the actions, so a line that names one opens the map when tapped.
    if (place) openKingdom(place->kingdom, {.x = place->x, .y = place->y});
    else showActions(*this, spoken, share, changed);
}

namespace {
// The words of a line without a bubble round them, for use elsewhere: same widths and same pin,
// but a share is all in ink apart from the name of equipment.
class SpokenWords : public RichText {
public:
    explicit SpokenWords(const std::string& said) : RichText(0, 24) {
        if (auto share = readShare(said)) share->write(*this, COLOR_INK);
        else writeContent(*this, Content(said));
        setWidth(std::clamp(size().width + 1, CONTENT_MIN_WIDTH, CONTENT_MAX_WIDTH));
    }
};
const bool opened = cls::SpokenWords.opens<SpokenWords>();
}  // namespace
