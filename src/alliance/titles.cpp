// What the alliance calls its ranks.
#include "engine/edit.h"
#include "engine/listview.h"
#include "model/user.h"
#include "ui/doors/alliance.h"
#include "ui/popups/toast.h"
#include "ui/screen.h"

using proxy::userProxy;

namespace {
// Shows the alliance's five ranks in a form where a member can type new titles. One row is built
// per rank and kept by its number, so that filling in the titles and sending them walk the same
// array. Saving sends all five titles in one request, and its reply handler reads the guild info
// again to fill the rows.
constexpr const char* LAYOUT = "layout/Node_Change6.csb";
constexpr int RANKS = 5;

// Rank 3 is read from "R3Name" here, while send() writes it as "R3": the two sets of keys differ.
std::string titleOf(int rank) { return userProxy.getGuildInfo()[fmt::format("R{}Name", rank)].text(); }

class SceneChangeTitle : public Screen {
public:
    SceneChangeTitle()
        : Screen(LAYOUT, 115032, {.closesAll = true, .forMembers = true}), save(layout.find<Button>("btn_save")) {
        setTaps(layout, {{"heading", [] { cls::SceneInfoChange.replace(); }}, {"btn_save", [this] { send(); }}});
        save.setEnabled(false);
        // Counts down, so the row of rank 5 is added first and that of rank 1 last.
        for (int rank = RANKS; rank >= 1; --rank) {
            Node& row = layout.find<ListView>("list").addRow<FormNode>(LAYOUT, "title");
            rows[rank] = &row;
            row.setName(fmt::format("rank_{}", rank));
            row.find<Image>("img_rank").setPicture(fmt::format("common/allance_{}.png", rank));
            row.find("img_mark").setVisible(false);
            row.find<Edit>("edit_title").ended = [this, &row] {
                const bool isGood = !row.find<Edit>("edit_title").text().empty();
                auto& mark = row.find<Image>("img_mark");
                mark.setVisible(true);
                mark.setPicture(isGood ? "ui/kit/yes.png" : "ui/kit/no.png");
                save.setEnabled(isGood);
            };
        }
        showTitles();
    }

private:
    void showTitles() {
        for (int rank = 1; rank <= RANKS; ++rank) setTexts(*rows[rank], {{"txt_title", titleOf(rank)}});
    }

    // A rank whose field is empty keeps its title.
    void send() {
        Value titles = Value::map({});
        for (int rank = 1; rank <= RANKS; ++rank) {
            const std::string given = rows[rank]->find<Edit>("edit_title").text();
            // The result has to be assigned back, since with() hands over the extended map.
            titles = titles.with(fmt::format("R{}", rank), given.empty() ? titleOf(rank) : given);
        }
        submit({.message = "Guild_Set_RankName", .content = titles, .screen = on(this, [this](const Value&) {
                    save.setEnabled(false);
                    showTitles();
                    Toast::show(text(115123));
                })});
    }

    Button& save;
    // Indexed by rank itself, so slot 0 stays null and the loops run from 1 to RANKS.
    Node* rows[RANKS + 1] = {};
};
}  // namespace

static const bool opened = cls::SceneChangeTitle.opens<SceneChangeTitle>();
