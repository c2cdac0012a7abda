#include "ui/reboot.h"

#include "link/channel.h"
#include "ui/cls.h"

void reboot() {
    log("The client starts anew");
    Request::socketClose();
    director().popToRoot();
    cls::SceneLoading.replace();
}
