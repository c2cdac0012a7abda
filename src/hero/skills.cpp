/*
 * Puts a hero's skills into words and pictures, and raises them with books. The fixed part of a
 * skill comes from the hero's row and its level from the hero himself, both by the same index. The
 * texts made here serve the tooltip as well as the popup. The popup keeps the hero's code, sends
 * the chosen books to the proxy and, when the reply comes, redraws itself before it calls back to
 * its opener.
 */
#include "hero/skills.h"

#include "hero/books.h"
#include "ui/format.h"
#include "ui/popups/tip.h"
#include "ui/popups/toast.h"

using proxy::heroProxy;

static const HeroSkill& rowOf(const Hero& hero, int skill) { return hero.row().skills.at(size_t(skill)); }
static const Hero::Skill& learned(const Hero& hero, int skill) { return hero.skills.at(size_t(skill)); }

bool isOpen(const Hero& hero, int skill) { return hero.level >= heroes::SKILLS_OPEN_AT[skill]; }

std::string whatOpens(const Hero& hero, int skill) {
    // The first skill has no words of its own, so its 0 counts only if that skill were still
    // closed.
    constexpr int WORDS[] = {0, 122704, 122705};
    return isOpen(hero, skill) ? "" : text(WORDS[skill]);
}

std::string skillName(const Hero& hero, int skill) {
    const std::string name = text(rowOf(hero, skill).skill);
    // The first skill is shown without a level; the others carry theirs.
    return skill > 0 ? levelText(name, learned(hero, skill).lv) : name;
}

// Asks for the effect twice: with the hero's main attribute for the value in the first line,
// without it for the name and value in the second.
std::string skillEffect(const Hero& hero, int skill) {
    const int level = learned(hero, skill).lv;
    const BuffText effect = HeroProxy::getSkillEffect(hero.code, skill, level, hero.stats().main());
    const BuffText share = HeroProxy::getSkillEffect(hero.code, skill, level);
    return fmt::format(
        "{} ({})\n({}{})", text(rowOf(hero, skill).buffdes), effect.value, text(share.name), share.value);
}

void showSkill(Image& icon, const Hero& hero, int skill) {
    icon.setPicture("icon/" + rowOf(hero, skill).skillicon + ".jpg");
    icon.setGray(!isOpen(hero, skill));
}

void tellSkill(Image& icon, int skill, std::function<const Hero*()> whose) {
    // The handlers share this slot: a press fills it, release and cancel empty it. The weak
    // reference is tested first, as the tooltip may be gone already.
    auto tip = std::make_shared<Weak<Node>>();
    auto hide = [tip](const Touch&) {
        if (*tip) (*tip)->remove();
    };
    icon.stopTouch();
    icon.onTouch({.pressed =
                      [&icon, skill, whose = std::move(whose), tip](const Touch& touch) {
                          const Hero* hero = whose();
                          if (!hero || !icon.covers(touch.at)) return false;
                          std::string words = skillName(*hero, skill) + "\n" + skillEffect(*hero, skill);
                          if (!isOpen(*hero, skill)) words += "\n(" + whatOpens(*hero, skill) + ")";
                          constexpr int OVER_ALL = 10001;
                          auto made = std::make_unique<Tooltip>(words, 420.f);
                          const Rect at = icon.windowBox();
                          // Centred in the window, with its lower edge 12 above the icon. An icon
                          // at y 300, 80 high, and a tooltip 100 high give 300 + 80 + 12 + 50 =
                          // 442.
                          made->setPosition(
                              director().window().width / 2, at.y + at.height + 12 + made->size().height / 2);
                          *tip = director().running()->add(std::move(made), OVER_ALL);
                          return true;
                      },
        .released = hide,
        .cancelled = hide});
}

namespace {
class SkillPopup : public FormPopup {
public:
    SkillPopup(int code, int skill, std::function<void()> raised)
        : FormPopup("layout/Node_NewHero_skillUpgrade.csb"),
          code(code),
          skill(skill),
          raised(std::move(raised)),
          books(layout.find("study").add<Books>(Books::Skill, [this](const Value& books, bool) { read(books); })) {
        showSkill(layout.find<Image>("img_skill"), *hero(), skill);
        books.show(progress());
        tell();
    }

private:
    const Hero* hero() const { return heroProxy.getHeroByName(code); }

    Books::Progress progress() const {
        const auto [level, exp] = learned(*hero(), skill);
        // The table is read at the current level. At the highest there is no next step, so the
        // need is 0 and the table isn't touched.
        return {level, exp, level < heroes::highestSkill() ? config::tempHeroSkillExp[level].exp.at(0) : 0};
    }

    void tell() {
        setTexts(layout, {{"txt_name", skillName(*hero(), skill)}, {"txt_effect", skillEffect(*hero(), skill)}});
    }

    void read(const Value& offered) {
        if (!offered.size()) return Toast::show(text(102198));
        heroProxy.skilllevelUp(
            hero()->code, rowOf(*hero(), skill).skill, offered, {.screen = on(this, [this](const Value&) {
                // The hero may be gone when the reply comes. This must stay ahead of progress()
                // and tell(), which use him without asking.
                if (!hero()) return close();
                books.growTo(progress());
                tell();
                raised();
            })});
    }

    const int code, skill;
    const std::function<void()> raised;
    Books& books;
};
}  // namespace

void raiseSkill(const Hero& hero, int skill, std::function<void()> raised) {
    showPopup<SkillPopup>(hero.code, skill, std::move(raised));
}
