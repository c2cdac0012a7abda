// A line in a conversation: who says it, and his words in a bubble. Lists use one again for other lines.
#pragma once
#include "chat/content.h"
#include "model/chat.h"
#include "ui/form.h"

class Image;
class RichText;

struct Spoken {
    ChatLine line;
    std::string translation, language;  // shown in place of its text; the language that it is from
    const std::string& words() const { return translation.empty() ? line.content : translation; }
    bool isOwn() const;
    bool isOnRight() const { return line.banner ? *line.banner > 0 : isOwn(); }
};
using SpokenPtr = std::shared_ptr<Spoken>;

std::string nameOf(const ChatLine& line);  // of its sender, with his alliance
void showHead(Image& head, const ChatLine& line);

class Bubble : public FormNode {
public:
    explicit Bubble(bool isOwn);
    void show(const SpokenPtr& spoken, std::function<void()> changed);  // changed: another text stands in it now
    bool shows(const SpokenPtr& line) const;                            // in a row that can be seen
    Rect box() const { return balloon.windowBox(); }

private:
    void writeName(const ChatLine& line);
    void writeWords();
    void writeNote();
    void frame(const ChatLine& line);
    void tap();

    SpokenPtr spoken;
    std::string translation;  // that it shows now
    std::function<void()> changed;
    std::optional<Share> share;
    std::optional<MapPlace> place;
    RichText &name, &words;
    Node& balloon;
};

// The bar of what one can do with a line, beside its bubble.
void showActions(
    const Bubble& bubble, const SpokenPtr& spoken, const std::optional<Share>& share, std::function<void()> changed);
