/*
 * Keeps a conversation as a deque of entries, oldest first, where an entry is either a spoken line
 * or a note such as a date or the unread mark. The table asks for the height of every row in
 * advance, so each line is measured on the way in by a spare cell, the gauge, which runs the same
 * code as the cells on view. Whatever changes the entries must end in reload(), and whatever
 * changes the look of a line must measure it again first.
 */
#include "chat/list.h"

#include "engine/place.h"
#include "model/block.h"
#include "model/system.h"
#include "ui/colors.h"

static constexpr float PULL = 60, NEAR_END = 60, NOTE = 40;
static constexpr int UNREAD = 108534;

// Shows any entry: what that takes is built once it is needed.
class ChatList::Cell : public Node {
public:
    // A cell is reused for other rows, so the parts not wanted now are hidden rather than removed.
    // Each part is built at most once per cell.
    void show(const Entry& entry, std::function<void()> changed) {
        const bool isOwn = entry.spoken && entry.spoken->isOnRight();
        if (own) own->setVisible(entry.spoken && isOwn);
        if (other) other->setVisible(entry.spoken && !isOwn);
        if (note) note->setVisible(!entry.spoken);
        const float width = director().window().width;
        if (!entry.spoken) {
            if (!note) note = &add<FormNode>("layout/Node_Chat.csb", "note");
            auto& words = note->find<Text>("txt_note");
            words.setText(entry.note);
            note->find("plate").setSize({words.size().width + 32, 28});
            setSize({width, NOTE});
            return;
        }
        // A reference to the member itself, so that the bubble built below is remembered for the
        // next call.
        Bubble*& bubble = isOwn ? own : other;
        if (!bubble) bubble = &add<Bubble>(isOwn);
        bubble->show(entry.spoken, std::move(changed));
        bubble->setPosition(isOwn ? width - bubble->size().width : 0, 0);
        setSize({width, bubble->size().height});
    }

private:
    Bubble *own = nullptr, *other = nullptr;
    Node* note = nullptr;
};

ChatList::ChatList() : gauge(std::make_unique<Cell>()) {
    setPlacement({{.size = Length{0, 1}}, {.size = Length{0, 1}}});
    setCells([] { return std::make_unique<Cell>(); },
        [this](Cell& cell, int index) {
            const Entry& entry = entries[size_t(index)];
            // Holds on to the line and not to its index, which shifts as soon as older lines are
            // put in front.
            cell.show(entry, on(this, [this, spoken = entry.spoken] { refresh(spoken); }));
        });
    hint = &content().add<Text>(text(105321), 18.f, COLOR_SOFT);
    hint->setAnchor({0.5f, 0.5f});
    hint->setPosition(director().window().width / 2, 20);
    onScroll = [this] {
        if (auto pulled = onPull; pulled && pastStart() > PULL) pulled();
    };
}

ChatList::~ChatList() = default;

void ChatList::setHint(int id) { hint->setText(text(id)); }

float ChatList::measure(const Entry& entry) {
    gauge->show(entry, {});
    return gauge->size().height;
}

ChatList::Entry ChatList::entryOf(const ChatLine& line) {
    Entry entry{.spoken = std::make_shared<Spoken>(Spoken{line})};
    entry.height = measure(entry);
    return entry;
}

void ChatList::reload() {
    TableView::reload(entries.size(), [this](int row) { return entries[size_t(row)].height; });
}

void ChatList::clear() {
    entries.clear();
    reload();
}

// Goes from the last line to the first, pushing each to the front: a, b, c goes in as c, b, a and
// so reads a, b, c, with the date on top. The offset counts from the end, so restoring it leaves
// the same lines in view.
void ChatList::addOlder(const ChatLines& lines) {
    const Vec2 before = offset();  // from the end
    for (size_t i = lines.size(); i > 0; --i)
        if (!proxy::blockProxy.isBlocked(lines[i - 1].fromId)) entries.push_front(entryOf(lines[i - 1]));
    if (!lines.empty())
        entries.push_front({.note = SystemProxy::formatDate(lines[0].time).substr(0, 16), .height = NOTE});
    reload();
    setOffset(before);
}

void ChatList::addNew(const ChatLine& line) {
    // Has to be read before the new row moves the end. At -30 the list follows the new line, at
    // -200 the reader is left where he is.
    const bool follows = offset().y > -NEAR_END;
    entries.push_back(entryOf(line));
    reload();
    if (follows) showEnd(0.2);
}

// Looks for the longest run that both ends the lines shown and begins the newest ones. With a b c
// d shown and c d e f given, 4 and 3 fail, 2 fits, and e and f are added. No overlap, or nothing
// given, returns false and leaves the list as it was.
bool ChatList::addMissed(ChatLines newest) {
    // addOlder() leaves out blocked senders too; with them kept here the two runs would not match.
    std::erase_if(newest, [](const ChatLine& line) { return proxy::blockProxy.isBlocked(line.fromId); });
    ChatLines shown;
    for (auto& entry : entries)
        if (entry.spoken) shown.push_back(entry.spoken->line);
    auto isSame = [](const ChatLine& a, const ChatLine& b) {
        return std::tie(a.time.value, a.fromId, a.content) == std::tie(b.time.value, b.fromId, b.content);
    };
    for (size_t known = std::min(shown.size(), newest.size()); known > 0; --known) {
        const auto after = newest.begin() + long(known);
        if (!std::equal(newest.begin(), after, shown.end() - long(known), isSame)) continue;
        std::for_each(after, newest.end(), [this](const ChatLine& line) { addNew(line); });
        return true;
    }
    return false;
}

// It has been translated, or its sender blocked.
void ChatList::refresh(const SpokenPtr& spoken) {
    std::erase_if(entries,
        [](const Entry& entry) { return entry.spoken && proxy::blockProxy.isBlocked(entry.spoken->line.fromId); });
    for (auto& entry : entries)
        if (entry.spoken == spoken) entry.height = measure(entry);
    reload();
}

int ChatList::lineCount() const {
    return int(std::ranges::count_if(entries, [](const Entry& entry) { return entry.spoken != nullptr; }));
}

// Steps back over the entries and counts only spoken ones, so notes in between don't use up the
// count. A count larger than the list puts the mark at the very top. An earlier mark is taken out
// first, so there is one at most.
void ChatList::markUnread(int count) {
    std::erase_if(entries, [](const Entry& entry) { return entry.note == text(UNREAD); });
    auto place = entries.end();
    while (count > 0 && place != entries.begin())
        if ((--place)->spoken) --count;
    entries.insert(place, {.note = text(UNREAD), .height = NOTE});
    reload();
    showEnd();
}

void ChatList::showUnread() {
    auto mark = std::ranges::find(entries, text(UNREAD), &Entry::note);
    // Brings the mark to the upper edge of the view. With 2000 of content, a view of 800 and the
    // mark at 900, the offset is 900 + 800 - 2000 = -300.
    if (mark != entries.end())
        setOffset({0, startOf(int(mark - entries.begin())) + size().height - innerSize().height}, 0.3);
}
