/*
 * Closes the socket, pops to the root scene and puts the loading scene there.
 */
#include "ui/reboot.h"

#include "link/channel.h"
#include "ui/doors/start.h"

void reboot() { leaveGame({}); }

void leaveGame(const std::string& why) {
    log("The client starts anew. {}", why);
    Request::socketClose();
    director().popToRoot();
    cls::SceneLoading.replace(why);
}
