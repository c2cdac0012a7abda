#include "ui/cells/mailtable.h"

#include "engine/place.h"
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
    emailProxy.getList(types[0], nextPage, {.screen = on(this, [this](const Value&) {
        isLoaded = true;
        refresh();
    })});
}

void MailTable::refresh() {
    if (!isLoaded) return;
    auto* folder = isPaged ? emailProxy.getFolder(types[0]) : nullptr;
    const bool hadSome = !shown.empty();
    shown.clear();
    for (const Mail* mail : folder ? folder->mails : emailProxy.getData(types)) shown.push_back(mail->id);
    reload(shown.size(), height, folder && !folder->isEnded);
    nothing.setVisible(shown.empty());
    if (onChanged) onChanged();
    const bool isOver = folder ? folder->isEnded : isSummed || emailProxy.getData().empty();
    if (hadSome && shown.empty() && isOver && onEmptied) onEmptied();
}
