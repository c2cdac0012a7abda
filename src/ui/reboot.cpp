#include "ui/reboot.h"

#include "link/channel.h"
#include "model/state.h"
#include "ui/cls.h"

void reboot() {
    log("The client starts anew");
    Request::socketClose();
    resetState();
    director().popToRoot();
    cls::SceneLoading.replace();
}
