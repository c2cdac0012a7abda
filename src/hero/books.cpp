/*
 * Shows progress within a level as a bar, above or beside five cells of books that can be tapped.
 * Taps go out through read as a map of book codes and amounts; no book is used up here. New
 * progress comes in through show(), which sets it at once, or growTo(), whose timer ends in
 * show().
 */
#include "hero/books.h"

#include "engine/bars.h"
#include "engine/press.h"
#include "hero/sources.h"
#include "model/goods.h"
#include "ui/cells/items.h"
#include "ui/effects/effects.h"
#include "ui/format.h"
#include "ui/keep.h"
#include "ui/popups/toast.h"

using proxy::goodsProxy;

static constexpr int KINDS = 5;

Books::Books(Of of, std::function<void(const Value& books, bool areAll)> read)
    : FormNode("layout/Node_HeroBooks.csb"), of(of) {
    for (int i = 0; i < KINDS; ++i) {
        const int book = of + i;
        auto& cell = find("books").add<ItemCell>();
        // count() finds the cell again by this tag.
        cell.setTag(book);
        press(cell, {.sound = "sound52"}, [of, read, book] {
            // Without such a book the tap leads to its sources instead.
            if (goodsProxy.getGoodsNum(book) > 0) read({{std::to_string(book), 1}}, false);
            else of == Hero ? showBookSources() : showSkillBookSources();
        });
    }
    setTaps(*this, {{"btn_all", [this, read] {
                         if (const Value books = held(); books.size()) read(books, true);
                         else Toast::show(text(102198));
                     }}});
    keep(*this, [this] { count(); });
}

std::string Books::Progress::written() const { return need > 0 ? shareText(exp, need) : text(121987); }

Value Books::held() const {
    Value books = Value::map({});
    // Books with a count of 0 are left out, so an empty map means there is nothing to read.
    for (int book = of; book < of + KINDS; ++book)
        if (const int64_t num = goodsProxy.getGoodsNum(book)) books = books.with(std::to_string(book), num);
    return books;
}

void Books::count() {
    for (int book = of; book < of + KINDS; ++book) {
        const int64_t num = goodsProxy.getGoodsNum(book);
        Item item = goodsItem(book);
        item.count = number_format(num);
        item.details = {};
        auto& cell = static_cast<ItemCell&>(*find("books").child(book));
        cell.show(item);
        grayOut(cell, num == 0);
    }
}

void Books::tell(int level) { setTexts(*this, {{"txt_level", levelText(level)}}); }

void Books::show(const Progress& progress) {
    // Otherwise the next tick of a running growth would write over what is set here.
    growing.stop();
    shown = progress;
    tell(shown.level);
    setTexts(*this, {{"txt_exp", shown.written()}});
    find<Bar>("bar_exp").setPercent(shown.percent());
    count();
}

// Once over the whole bar for each level; a skill does so once for all of them, and slowly.
void Books::growTo(const Progress& progress) {
    // Copied before show() replaces it. That call sets the new experience and amounts at once;
    // level and bar then start again from the old ones.
    const Progress before = shown;
    show(progress);
    const int gained = shown.level - before.level;
    // A skill needs 120 ticks of 0.02 seconds for a whole bar, 2.4 seconds.
    const float step = of == Skill ? 100 / 120.f : 15 + 3 * float(gained);
    // A hero going from level 3 at 50% to level 5 at 20% has gained 2, step 21 and end 220. The
    // bar passes 71 and 92, then 113, drawn as 13 at level 4; at 239 show() sets the exact end and
    // stops the timer.
    const float end = shown.percent() + 100 * float(of == Skill ? std::min(gained, 1) : gained);
    tell(before.level);
    growing = every(this, 0.02, [this, before, step, end, at = before.percent()]() mutable {
        at += step;
        if (at >= end) return show(shown);
        find<Bar>("bar_exp").setPercent(std::fmod(at, 100.f));
        tell(before.level + int(at / 100));
    });
}
