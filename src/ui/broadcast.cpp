// What the server tells all players at once.
#include "model/notices.h"
#include "model/state.h"
#include "ui/flyin.h"
#include "ui/horn.h"
#include "ui/toast.h"

// The type picks the form: 1 and 3 pass on the whole record, 2 and any other number just its
// content, as a toast or a horn notice.
static const PushCommand push(10000, [](const Value& news) {
    switch (news["type"].num()) {
        case 1: return palacePushAnimal(news);
        case 2: return Toast::show(news["content"].text());
        case 3: return fire(notice::RECORD_ANIMAL_PUSH, {{"firstParam", news}});
        default: return PopupHorn::push({{"type", PopupHorn::NOTICE}, {"content", news["content"].text()}});
    }
});
