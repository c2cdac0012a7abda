#include "server/steps.h"

#include "engine/notice.h"
#include "engine/robot.h"
#include "link/plugin.h"
#include "model/building.h"
#include "model/notices.h"
#include "server/message.h"
#include "server/server.h"

void addDriveSteps(GameServer& server) {
    auto withJson = [](auto run) {
        return [run](const std::string& rest) {
            const size_t cut = rest.find(' ');
            run(rest.substr(0, cut),
                server::withTimes(Value::parse(cut == rest.npos ? "" : std::string_view(rest).substr(cut))));
        };
    };
    Drive::add("push", withJson([&server](const std::string& command, const Value& body) {
                   server.push(server.player().uid, int(toNumber(command)), body);
               }));
    Drive::add("reply", withJson([&server](const std::string& message, const Value& members) {
                   server.additions[message] = members;
               }));
    Drive::add("go", [](const std::string& site) {
        proxy::buildingProxy.sceneMainLocation = int(toNumber(site));
        fire(notice::GO_TO, {{"notShowFinger", true}});
    });
    Drive::add("restart", [](const std::string&) { plugin::logout(); });  // a new session, with a new login
    Drive::add("away", [&server](const std::string& seconds) { server.leaveFor(toReal(seconds)); });
}
