// A member looks for lords without an alliance and invites them into his own.
#include "alliance/card.h"
#include "engine/edit.h"
#include "engine/place.h"
#include "link/request.h"
#include "model/user.h"
#include "rules/alliances.h"
#include "ui/cells/pagedlist.h"
#include "ui/doors/alliance.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::userProxy;

namespace {
// The constructor sends no request: the list stays empty until the player searches. Each reply
// goes into found, and refresh() shows from there, also after an invitation has taken a lord out.
class SceneInviteEntry : public Screen {
public:
    SceneInviteEntry()
        : Screen("layout/Layer_InviteEntry.csb", 105075, {.forMembers = true}),
          list(layout.find("list").add<PagedList>()) {
        list.setPlacement({{.size = Length{0, 1}}, {.size = Length{0, 1}}});
        list.setColumns(2);
        list.setCells([] { return std::make_unique<MemberCard>(); },
            [this](MemberCard& card, int index) {
                const Member& lord = found[size_t(index)];
                card.show(lord, true);
                // The uid is copied, because found can be changed or emptied by a search while the
                // card still stands.
                press(card, {.slack = 20}, [this, uid = lord.uid] { invite(uid); });
            });
        list.onMore = [this] { load(true); };
        setTaps(layout, {{"btn_search",
                             [this] {
                                 // Kept apart from the field, so that further pages belong to the
                                 // same search even if he has typed something else since.
                                 words = layout.find<Edit>("edit_name").text();
                                 load(false);
                             }},
                            {"btn_announce", announce}});
    }

private:
    void load(bool nextPage) {
        Alert::showLoading();
        // Further pages skip what was received, not what is still shown. If 20 lords came and 2
        // were invited, found holds 18, yet the next request skips 20.
        Request::send("Guild_Get_Player", {{"skip", nextPage ? received : 0}, {"findStr", words}},
            {.screen = on(this, [this, nextPage](const Value& reply) {
                const auto page = read<std::vector<Member>>(reply["users"]);
                // The old results go only when the reply is there, so they stay visible while the
                // player waits.
                if (!nextPage) {
                    found.clear();
                    received = 0;
                }
                found.insert(found.end(), page.begin(), page.end());
                received += int64_t(page.size());
                // A full page suggests that more follow. If the last page happens to be full, one
                // more request brings an empty one and ends it.
                hasMore = page.size() >= PagedList::PAGE;
                refresh();
            })});
    }

    void refresh() {
        constexpr float HEIGHT = 136;
        list.reload(found.size(), HEIGHT, hasMore);
        setTexts(layout, {{"txt_nobody", 115204}});
        // Goes by what was received, so a list that he has emptied by inviting everyone does not
        // claim that nobody was found.
        layout.find("txt_nobody").setVisible(received == 0);
    }

    void invite(const std::string& uid) {
        Request::send("Guild_Invite_Friend", {{"fid", uid}}, {.screen = on(this, [this, uid](const Value&) {
            // Searched by uid, not by index, since the list may have changed before the reply. If
            // the lord is no longer in it, nothing is erased.
            std::erase_if(found, [&](auto& lord) { return lord.uid == uid; });
            refresh();
            Toast::show(text(115259));
        })});
    }

    static void announce() {
        constexpr int OFFICER = 2;
        // Ranks count downwards from the leader's 1, so 1 and 2 may announce and 3 and above are
        // turned away.
        if (userProxy.guildRole > OFFICER) return Alert::tell(text(115272));
        submit({.question = text(115263),
            .button = text(105302),
            .price = alliances::ANNOUNCE,
            .message = "Guild_Notice_Invite",
            .success = [](const Value& reply) {
                // If the reply names no gold, the price is taken off the stock known here: were it
                // 200, a stock of 1000 would become 800.
                userProxy.setStock(
                    resource::gold, reply["gold"].num(userProxy.stock(resource::gold) - alliances::ANNOUNCE));
                Toast::show(text(115264));
            }});
    }

    PagedList& list;
    std::string words;
    std::vector<Member> found;  // not yet invited
    int64_t received = 0;       // in all, for the next page
    bool hasMore = false;
};
}  // namespace

static const bool opened = cls::SceneInviteEntry.opens<SceneInviteEntry>();
