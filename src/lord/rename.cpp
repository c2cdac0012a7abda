// A new name: for the lord, or by the king for the kingdom.
#include "engine/edit.h"
#include "link/request.h"
#include "link/settings.h"
#include "model/goods.h"
#include "model/user.h"
#include "ui/colors.h"
#include "ui/doors/kingdom.h"
#include "ui/doors/lord.h"
#include "ui/form.h"
#include "ui/popups/toast.h"
#include "ui/strings.h"
#include "ui/warning.h"

namespace {
// Counted with utfstrlen, in characters and not in bytes.
constexpr size_t SHORTEST = 3, LONGEST = 16;

// Holds what both renamings have in common: the field, the verdict under it and the tests before
// sending. A derived popup gives the title and the price, and sends the name in its own rename.
class NamePopup : public FormPopup {
protected:
    // Costs gold, unless that is 0.
    NamePopup(int title, int64_t gold) : FormPopup("layout/Layer_ChangeName.csb") {
        setTexts(layout, {{"txt_title", title}, {"txt_tip", ""}, {"txt_price", number_format(gold)}});
        // Just one of the two buttons is visible, the plain one at price 0 and the gold one
        // otherwise. Both lead to confirm.
        layout.find("btn_rename").setVisible(!gold);
        layout.find("btn_renameByGold").setVisible(gold);
        setTaps(layout, {{"btn_rename", [this] { confirm(); }}, {"btn_renameByGold", [this] { confirm(); }}});
        // Each change wipes the last verdict, which was about another name; the server is asked
        // only when the editing ends.
        edit.changed = [this] { judge("", true); };
        edit.ended = [this] { check(); };
    }

    virtual void rename(const std::string& name) = 0;

    Edit& edit = layout.find<Edit>("edit_name");

private:
    // Empty words hide both icons, so judge("", true) clears the verdict.
    void judge(const std::string& words, bool isGood) {
        setTexts(layout, {{"txt_tip", words}});
        layout.find<Text>("txt_tip").setColor(isGood ? COLOR_GREEN : COLOR_RED);
        layout.find("icon_accept").setVisible(isGood && !words.empty());
        layout.find("icon_refuse").setVisible(!isGood && !words.empty());
    }

    void check() {
        const std::string name = edit.text();
        const size_t length = utfstrlen(name);
        // Too short a name is refused on the spot, without a request.
        if (length < SHORTEST) return judge(text(105223), false);
        Request::send("User_Can_Be_Rename", {{"name", name}}, {.screen = on(this, [=, this](const Value& reply) {
            // An answer about a name that is no longer in the field would be a verdict on the
            // wrong one.
            if (edit.text() != name) return;  // he has typed on
            const bool isFree = reply["canBeRename"].flag();
            // A free name is told how many characters remain: one of 5 leaves 11.
            judge(isFree ? text(105224, int64_t(LONGEST - length)) : text(105251), isFree);
        })});
    }

    // Tests the text as it is at the press, since a button can be tapped before any verdict has
    // come. The first test that fails shows a toast and nothing is sent.
    void confirm() {
        const std::string name = edit.text();
        // Only on this one platform are banned words looked for; elsewhere the text stays empty
        // and the test passes.
        const std::string banned = config::settings.PLATFORM == "3906" ? warningStrGsubIS(name) : "";
        if (!banned.empty()) return Toast::show(text(105252, banned));
        if (utfstrlen(name) < SHORTEST) return Toast::show(text(105223));
        rename(name);
    }
};

class PopupRename : public NamePopup {
    static constexpr int ITEM = 200021;

public:
    explicit PopupRename(std::function<void()> renamed)
        : NamePopup(104152, hasItem() ? 0 : config::tempGoods[ITEM].price),
          renamed(std::move(renamed)),
          usesGold(!hasItem()) {}

private:
    static bool hasItem() { return proxy::goodsProxy.getGoodsNum(ITEM) > 0; }

    void rename(const std::string& name) override {
        submit({.message = "User_Change_Name",
            .content = {{"newName", name}, {"isUseGold", usesGold}},
            .success =
                [](const Value& reply) {
                    // The old name stays if the reply brings none.
                    proxy::userProxy.name = reply["name"].text(proxy::userProxy.name);
                    applyGoods(reply);
                },
            .screen = on(this, [this](const Value&) {
                close();
                // Calling an empty std::function throws, hence the test.
                if (renamed) renamed();
                Toast::show(text(105227));
            })});
    }

    const std::function<void()> renamed;
    // Fixed at opening, so that the request matches the button and the price the player was shown,
    // even if his goods change meanwhile.
    const bool usesGold;
};

class PopupRenameKingdom : public NamePopup {
public:
    explicit PopupRenameKingdom(std::function<void(const std::string&)> renamed)
        : NamePopup(110029, 0), renamed(std::move(renamed)) {
        edit.setPlaceholder("");
    }

private:
    void rename(const std::string& name) override {
        submit({.message = "CS_OFFICIAL_RENAME",
            .content = {{"newName", name}},
            .screen = on(this, [this](const Value& reply) {
                // The new name goes to whoever opened the popup, as the server returned it;
                // nothing is stored here.
                if (renamed) renamed(reply["name"].text());
                close();
            })});
    }

    const std::function<void(const std::string&)> renamed;
};
const bool opened = cls::PopupRename.opens<PopupRename>() && cls::PopupRenameKingdom.opens<PopupRenameKingdom>();
}  // namespace
