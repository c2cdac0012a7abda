// What a mail says, and the gifts that come with it.
#include "engine/bars.h"
#include "engine/layout.h"
#include "engine/richtext.h"
#include "link/plugin.h"
#include "link/settings.h"
#include "mail/mail.h"
#include "model/user.h"
#include "ui/colors.h"
#include "ui/doors/mail.h"
#include "ui/effects/winnings.h"
#include "ui/format.h"
#include "ui/mailscreen.h"
#include "ui/openers.h"

using proxy::emailProxy;

// Both are subtypes of a mail: the first picks the words of a notice about a boss and its button
// to the place, the second turns the body into a battle report.
constexpr std::string_view BOSS = "noticeWorldBoss", BOSS_FIGHT = "fightWorldBoss";
constexpr int CITY_FALLEN = 102310, BOSS_APPEARS = 122232;

// Of all others their summary says everything.
static bool hasBody(const Mail& mail) {
    return mail.type == "mailNotice" || mail.type == "mailActivity" || mail.type == "mailAJiaSha";
}

// A number is the code of a text, while wordsOf and text give finished words. The order counts:
// the last line is reached by mailAJiaSha alone, and of these just an eventScore brings its own
// title.
static Words titleOf(const Mail& mail) {
    if (mail.type == "mailNotice") return 103733;
    if (mail.type == "mailActivity") return 103732;
    if (mail.type != "mailAJiaSha") return 105519;
    return mail.subtype == "eventScore" ? wordsOf(mail["title"]) : text(103734);
}

// Mails with a body keep the summary's detail as their subject. For the others bodyOf shows that
// detail, so the subject is the title and no line stands there twice.
static std::string subjectOf(const Mail& mail) {
    const MailSummary summary = summarize(mail);
    return hasBody(mail) ? summary.detail : summary.title;
}

static std::string bodyOf(const Mail& mail) {
    if (!hasBody(mail)) return summarize(mail).detail;
    if (mail.type == "mailNotice") return wordsOf(mail["firstContent"]);
    if (mail.subtype == "flyAway") return text(CITY_FALLEN);
    // A contentCode of zero or none falls back to content, which may itself hold a code. A number
    // that the text table doesn't know is shown as it came, as plain words.
    const Value content = mail["contentCode"].num() ? mail["contentCode"] : mail["content"];
    const int id = int(content.num());
    if (!id || !hasText(id)) return content.text();
    // A missing parameter is replaced by its own placeholder, so {0} or {1} stays visible in the
    // text.
    const std::string first = mail["para1"].text("{0}"), second = mail["para2"].text("{1}");
    if (mail.subtype != BOSS) return text(id, first, second);
    constexpr int STRONGER = 20;  // castle level that meets the second boss
    // The boss is named by the castle level of now, not by the mail: level 19 gives 122281, level
    // 20 gives 122282. In these mails para1 and para2 are coordinates and fill one placeholder
    // together, so para3 moves up to {2}.
    return text(id, text(proxy::userProxy.getLevel() < STRONGER ? 122281 : 122282),
        placeText(mail["para1"].num(), mail["para2"].num()), id == BOSS_APPEARS ? mail["para3"].text("{2}") : "{2}");
}

// In the order in which they are shown: by their code, and gold last; after a fight gold and resources first.
static Value giftsOf(const Mail& mail) {
    const Value gift = mail["gift"];
    std::vector<Value::Member> gifts;
    // Gold is held back here because it is added after sorting, under another key.
    for (auto [key, count] : gift.members())
        if (key != "eventPackageGold") gifts.emplace_back(key, count);
    // False sorts before true, so after a boss fight resources precede items, and gold precedes
    // other resources. For other mails findGain isn't asked, the first three parts are equal, and
    // the key alone decides.
    std::ranges::sort(gifts, {}, [&](auto& each) {
        auto* resource = mail.subtype == BOSS_FIGHT ? findGain(&Resource::key, each.first) : nullptr;
        return std::tuple(!resource, resource != &resource::gold, resource, each.first);
    });
    // This comes after the sort to stay last, even behind a boss fight's resources. An empty
    // amount adds no cell.
    if (Value gold = gift["eventPackageGold"]) gifts.emplace_back("gold", gold);
    return Value::map(gifts);
}

static Items cellsOf(const Value& gifts) {
    Items cells;
    for (auto [key, count] : gifts.members()) {
        // For "230100$…" the part before the mark, 230100, is the number handed to equipItem; a
        // key without the mark goes to itemOf whole.
        const size_t mark = key.find('$');  // "230100$…" is a piece of equipment
        cells.push_back(mark == key.npos ? itemOf(key, count.num())
                                         : equipItem(int(toNumber(key.substr(0, mark))), 0, count.num()));
        if (Item& cell = cells.back(); cell.num) cell.count = number_format(cell.num);  // in full, also of resources
    }
    return cells;
}

static void showBossFight(Node& report, const Mail& mail) {
    const int64_t kind = mail["bossKind"].num(), hurt = mail["injuredNum"].num();
    // The fallen are what remains of the army: 1,000 in all, 200 hurt and 700 left make 100.
    // Numbers that don't add up give 0 rather than a negative loss.
    const int64_t lost = std::max<int64_t>(0, mail["totalArmyNum"].num() - hurt - mail["leftArmyNum"].num());
    // At least 1 is divided by, so a maximum of 0 does no harm. With neither value in the mail the
    // defaults give 999,999 / 10,000,000, which rounds to 10 percent below.
    const double health =
        double(mail["currentHp"].num(999'999)) / double(std::max<int64_t>(1, mail["maxHp"].num(10'000'000)));
    const int percent = int(std::lround(std::clamp(health, 0., 1.) * 100));
    const std::string score = number_format(mail["addScore"].num());
    // Damage and score are the same number, addScore. The lost force is turned round, so -1500 in
    // the mail reads as 1500. A kind other than the two named gets the name 122281.
    setTexts(
        report, {{"txt_name", kind == 100002   ? 122282
                              : kind == 100003 ? 122283
                                               : 122281},
                    {"txt_place", placeText(mail["x"].num(), mail["y"].num())}, {"txt_health", percentText(percent)},
                    {"txt_damage", score}, {"txt_score", score}, {"txt_wounded", number_format(hurt)},
                    {"txt_lost", number_format(lost)}, {"txt_force", number_format(-mail["lostForce"].num())}});
    report.find<Bar>("bar_health").setPercent(float(percent));
}

namespace {
// Rows stand in the order in which the constructor adds them: the body, the gifts with their
// button, the last words of a notice, the way to a boss. The gifts are worked out once and kept,
// as they are needed again when the claim is answered, when the mail passed in may be gone.
class SceneSystem : public MailScreen {
public:
    explicit SceneSystem(const Mail& mail, bool isEarlier = false)
        : MailScreen(mail, titleOf(mail), subjectOf(mail)), gifts(giftsOf(mail)) {
        if (mail.subtype == BOSS_FIGHT)
            showBossFight(list.addRow(Layout::loadNode("layout/Node_WorldBossMail.csb")), mail);
        else if (mail.type == "mailAJiaSha" && !isEarlier) addLines(bodyOf(mail));
        else addText(bodyOf(mail));
        // Version 0 is no higher than a RESVISION of 0 or more, so the earlier form gets the
        // button to claim.
        if (gifts.size() > 0) addClaim(mail, isEarlier ? 0 : mail["version"].num());
        if (mail.type == "mailNotice") addText(wordsOf(mail["lastContent"]));
        if (mail.subtype == BOSS) addWay(int(mail["para1"].num()), int(mail["para2"].num()));
    }

private:
    // "Read on at#https://…#and come back": the line in the middle opens that page.
    void addLines(const std::string& words) {
        // Each cut takes the piece up to the next '#' and leaves the rest in `after`, so the cuts
        // must stay in this order. Words without a '#' leave no page and are added whole as plain
        // text.
        std::string_view after = words;
        const std::string before(Cell::cut(after, '#')), page(Cell::cut(after, '#'));
        if (!page.starts_with("http")) return addText(words);
        auto& body = list.addRow<RichText>(WIDTH, 22.f);
        body.addText(before + "\n", COLOR_INK);
        // The page is copied into the handler, as the tap comes long after these words are gone.
        body.addLink(page, COLOR_GREEN, [page] { plugin::openWebView(page); });
        body.addText("\n" + std::string(Cell::cut(after, '#')), COLOR_INK);
    }

    Button& addButton(const std::string& title) {
        Node& row = list.addRow(Layout::loadPart("layout/Node_MailGifts.csb", "button"));
        auto& button = row.find<Button>("btn_ok");
        button.setTitle(title);
        return button;
    }

    void addClaim(const Mail& mail, int64_t version) {
        addGifts(cellsOf(gifts));
        // A mail that wants a newer client still shows its gifts, but the button leads to the
        // store and nothing can be claimed here.
        if (version > config::settings.RESVISION) {
            addButton(text(102999)).onTap([] { plugin::gotoAppGoogleStore(); });
            return;
        }
        auto& button = addButton(text(133005));
        button.setEnabled(!mail.isReceived);
        button.onTap([this, &button] {
            // Disabled before the request leaves, so that a second tap can't claim again while the
            // first is under way.
            button.setEnabled(false);
            emailProxy.claim(id, {.screen = on(this,
                                      [this](const Value&) {
                                          showLock();
                                          showWinnings(cellsOf(gifts));
                                      }),
                                     .finished = on(this, [this, &button] {
                                         // The mail is looked up afresh, as it may have been
                                         // deleted meanwhile. After a failed claim it is still not
                                         // received and the button works again; if it is received
                                         // or gone, the button stays off.
                                         const Mail* mail = emailProxy.getMail(id);
                                         button.setEnabled(mail && !mail->isReceived);
                                     })});
        });
    }

    void addWay(int x, int y) {
        addButton(text(2000214)).onTap([x, y] { openWorld({.x = x, .y = y}); });
    }

    const Value gifts;
};

// The first form: it knows no gifts that want a newer client, nor addresses to tap.
struct SceneAJiaSha : SceneSystem {
    explicit SceneAJiaSha(const Mail& mail) : SceneSystem(mail, true) {}
};
// Initialising this constant ties the screens to their doors. The && makes each step depend on the
// one before having returned true.
const bool opened = cls::SceneSystem.opens<SceneSystem>() && cls::SceneAJiaShaNew.opens<SceneSystem>() &&
                    cls::SceneAJiaSha.opens<SceneAJiaSha>();
}  // namespace
