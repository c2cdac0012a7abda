/*
 * Shows mails as table rows that are remembered by id, taken either from one folder that arrives
 * page by page or from what the proxy has at hand. load() asks for a page, and its reply leads to
 * refresh(), which rebuilds ids, rows and the text for an empty table. The keep() hook leads to
 * refresh() as well.
 */
#include "ui/cells/mailtable.h"

#include "engine/place.h"
#include "link/request.h"
#include "tables/text.h"
#include "ui/colors.h"
#include "ui/keep.h"
#include "ui/popups/alert.h"

using proxy::emailProxy;

MailTable::MailTable(std::vector<std::string_view> kinds, float height, bool isSummed)
    : types(std::move(kinds)),
      height(height),
      isSummed(isSummed),
      isPaged(!isSummed && types.size() == 1 && emailProxy.getFolder(types[0])),
      isLoaded(!isPaged),
      nothing(add<Text>(text(109241), 22.f, COLOR_SOFT)) {
    setPlacement({{.size = Length{0, 1}}, {.size = Length{0, 1}}});
    nothing.setAnchor({0.5f, 0.5f});
    nothing.setPlacement({});
    nothing.setVisible(false);
    if (isPaged) {
        onMore = [this] {
            Alert::showLoading();
            load(true);
        };
        load(false);
    }
    keep(*this, [this] { refresh(); });
}

void MailTable::load(bool nextPage) {
    constexpr int NETWORK_ERROR = 101202;
    nothing.setText(text(isLoaded ? 109241 : NETWORK_ERROR));
    nothing.setVisible(!isLoaded && !Request::socketConnectedState);  // then it is asked once the line is back
    emailProxy.getList(types[0], nextPage,
        {.screen = on(this,
             [this](const Value&) {
                 isLoaded = true;
                 refresh();
             }),
            .finished = on(this, [this] {
                // Without a first page the text still holds the network error set above, so here
                // it is only made visible.
                if (isLoaded) nothing.setText(text(109241));
                else nothing.setVisible(true);
            })});
}

void MailTable::refresh() {
    // Before the first page is in, an empty folder says nothing yet, so neither rows nor callbacks
    // are touched.
    if (!isLoaded) return;
    auto* folder = isPaged ? emailProxy.getFolder(types[0]) : nullptr;
    // Remembers over several refreshes that there were rows; the exchange below resets it, so that
    // onEmptied is called once for each emptying.
    hadSome |= !shown.empty();
    shown.clear();
    for (const Mail* mail : folder ? folder->mails : emailProxy.getData(types)) shown.push_back(mail->id);
    reload(shown.size(), height, folder && !folder->isEnded);
    nothing.setVisible(shown.empty());
    if (onChanged) onChanged();
    const bool isOver = folder ? folder->isEnded : isSummed || emailProxy.getData().empty();
    if (shown.empty() && isOver && std::exchange(hadSome, false) && onEmptied) onEmptied();
}
