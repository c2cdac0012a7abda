// Earlier lists of the mailbox, in which one row stands for all notices, for all reports of a kind, …
#include "mail/list.h"
#include "ui/doors/mail.h"

namespace {
using Types = std::vector<std::string_view>;
const Types WARS{"mailWar", "mailScout", "mailOccupy", "mailWarTip"};

Types typesOf(int category) {
    static const std::map<int, Types> CATEGORIES = {{4000187, {"mailMessage"}}, {115000, {"mailGuild"}}, {105519, WARS},
        {133001, {"mailActivity"}}, {105305, {"mailNotice", "mailAJiaSha"}}, {103715, {"mailFightMonster"}},
        {108675, {"mailExplore"}}, {105516, {"mailGather"}}, {103731, {}}};
    // A category that is listed but has no types, such as 103731, returns its empty list here and
    // does not fall through to all types.
    if (auto found = CATEGORIES.find(category); found != CATEGORIES.end()) return found->second;
    // Any code not in the table, such as 0, gets everything: mailSiege first, then the types in
    // ascending order of category code, so mailFightMonster of 103715 comes next.
    Types all{"mailSiege"};
    for (auto& [id, types] : CATEGORIES) all.insert(all.end(), types.begin(), types.end());
    return all;
}

class Overview : public MailList {
public:
    Overview(const Types& types, int title, bool readsAll = false) : MailList({types, title, true, readsAll}) {}

protected:
    // If the type of the tapped mail has a folder, the row stands for that folder and openAll()
    // decides where it leads; otherwise this single mail is opened.
    void open(const Mail& mail) override {
        if (auto* folder = proxy::emailProxy.getFolder(mail.type)) return openAll(folder->type);
        openMail(mail.id, [](const Mail& mail) {
            if (mail.type == "mailAJiaSha") cls::SceneAJiaSha.push(mail);
            else showMail(mail);
        });
    }
    virtual void openAll(std::string_view type) { openFolder(type); }
};

struct SceneEmail : Overview {
    SceneEmail() : Overview(typesOf(0), 101205) {}
};

class SceneChildEmail : public Overview {
public:
    // Category 0 has no title of its own and takes the general one, 101205; 105305 serves both as
    // title and as key to its two types.
    explicit SceneChildEmail(int category) : Overview(typesOf(category), category ? category : 101205) {}

private:
    void openAll(std::string_view type) override {
        if (type == "mailWar" || type == "mailNotice" || type == "mailActivity")
            cls::SceneNotice.push(std::string(type));
        else openFolder(type);
    }
};

struct SceneEmailActivity : Overview {
    SceneEmailActivity() : Overview({"mailActivity", "mailExplore", "mailNotice"}, 108939, true) {}
};
struct SceneEmailFightMonster : Overview {
    SceneEmailFightMonster() : Overview({"mailFightMonster"}, 108942, true) {}
};
struct SceneEmailGather : Overview {
    SceneEmailGather() : Overview({"mailGather"}, 108941, true) {}
};
// The && stops at the first false, so each screen is registered only if those before it returned
// true.
const bool opened = cls::SceneEmail.opens<SceneEmail>() && cls::SceneChildEmail.opens<SceneChildEmail>() &&
                    cls::SceneEmailActivity.opens<SceneEmailActivity>() &&
                    cls::SceneEmailFightMonster.opens<SceneEmailFightMonster>() &&
                    cls::SceneEmailGather.opens<SceneEmailGather>();
}  // namespace
