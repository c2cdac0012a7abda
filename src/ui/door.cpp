#include "ui/door.h"

#include "tables/text.h"
#include "ui/toast.h"

void Door::sayLater() const { Toast::show(text(101207)); }
