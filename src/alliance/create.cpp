// A lord founds an alliance of his own.
#include "engine/edit.h"
#include "link/request.h"
#include "model/user.h"
#include "rules/alliances.h"
#include "ui/doors/alliance.h"
#include "ui/form.h"
#include "ui/openers.h"
#include "ui/popups/alert.h"
#include "ui/popups/toast.h"

namespace {
class CreateUnion : public FormPopup {
public:
    CreateUnion()
        : FormPopup("layout/Node_UnionCreate.csb", {.closesOnTap = false}), name(layout.find<Edit>("edit_name")) {
        setTexts(layout, {{"txt_price", number_format(alliances::FOUND)}});
        setTaps(layout, {{"btn_cancel", [this] { close(); }}, {"btn_ok", [this] { found(); }}});
        // Runs when he leaves the field, and asks the server just for names that pass isName.
        name.ended = [this] {
            // A name that is taken is told at once.
            if (alliances::isName(name.text())) Request::send("Guild_Iscan_Create", {{"name", name.text()}});
        };
    }

private:
    void found() {
        // Checked again here, since he can tap with a name that failed when the field was left,
        // and that one was passed over silently.
        if (!alliances::isName(name.text())) return Toast::show(text(115010));
        submit({.message = "Guild_Create_Task",
            .content = {{"name", name.text()}, {"notice", layout.find<Edit>("edit_notice").text()}},
            .success = [](const Value& reply) { proxy::userProxy.updateUnionData(reply); },
            .screen = on(this, [this](const Value&) {
                // Whichever way he answers the question, the alliance's home takes the place of
                // the present page. The success step has stored the new alliance by its reply,
                // which that home draws from.
                auto enter = [] { allianceHome().replace(); };
                Alert::ask({.words = text(115012, name.text()), .then = enter, .declined = enter});
            })});
    }

    Edit& name;
};
}  // namespace

static const bool opened = cls::CreateUnion.opens<CreateUnion>();
