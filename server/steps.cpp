/*
 * Gives drive scripts their steps for the server's side of the game, the screens, the tutorial and
 * the clock. Some are short scripts made of simpler steps, the others callbacks that get the rest
 * of their line as text. Those that take JSON share a wrapper, which splits off the first word and
 * parses what follows. Many callbacks hold a reference to the server, so it has to outlive them.
 */
#include "server/steps.h"

#include "engine/robot.h"
#include "engine/timer.h"
#include "link/plugin.h"
#include "model/building.h"
#include "model/guide.h"
#include "model/march.h"
#include "model/system.h"
#include "server/activity/activities.h"
#include "server/message.h"
#include "server/server.h"
#include "server/world/marches.h"
#include "ui/openers.h"
#include "ui/screen.h"

void addDriveSteps(GameServer& server) {
    auto withJson = [](auto run) {
        return [run](const std::string& rest) {
            const size_t cut = rest.find(' ');
            run(rest.substr(0, cut),
                server::withTimes(Value::parse(cut == rest.npos ? "" : std::string_view(rest).substr(cut))));
        };
    };
    // Into the city, past whatever greets there.
    Drive::addSteps("enter", "wait btn_enter 60\ntap btn_enter\nwait btn_bag 60\nsleep 0.5\nback");
    Drive::addSteps("train", "tap site_6/panel\nchoose Train\ntap btn_trainNow\ntap btn_ok");
    Drive::add("push", withJson([&server](const std::string& command, const Value& body) {
        server.push(server.player().uid, int(toNumber(command)), body);
    }));
    // A second reply to the same message replaces the members of the first.
    Drive::add("reply",
        withJson([&server](const std::string& message, const Value& members) { server.additions[message] = members; }));
    Drive::add("go", [](const std::string& site) { openCity({.site = int(toNumber(site)), .isPointed = false}); });
    Drive::add("home", [](const std::string&) { closeAllLayers(); });
    Drive::add("guide", [](const std::string& step) { proxy::guideProxy.setStep(int(toNumber(step))); });
    Drive::add("led", [&server](const std::string& rest) {
        // Shared by all calls, so a new "led" replaces the one that runs. It is stopped before
        // seconds is checked, which is how 0 ends it.
        static Timer reading;
        const double seconds = toReal(rest.substr(0, rest.find(' ')));
        const bool isLost = rest.ends_with("away");
        reading.stop();
        if (seconds <= 0) return;
        // Odd turns touch, even turns bring the push or the break. With 2 seconds and "away", the
        // line is gone for half a second, so it can be back before the next touch.
        reading = every(nullptr, seconds, [&server, isLost, seconds, turn = 0]() mutable {
            if (++turn % 2 == 0)
                return isLost
                           ? server.leaveFor(seconds / 4)
                           : server.push(server.player().uid, Push::stocks, {{"resource", server.player().stocks()}});
            // The first one found gets the tap, so an open PopupDialog goes before guide_frame.
            for (auto* name : {"PopupDialog", "guide_frame"})
                if (const Node* shown = robot::find(name)) return robot::tap(*shown);
        });
    });
    Drive::add("open", withJson([](const std::string& door, const Value& arguments) {
        if (!openDoor(door, arguments)) log("There is no door {}", door);
    }));
    Drive::add("restart", [](const std::string&) { plugin::logout(); });  // a new session, with a new login
    Drive::add("raid", [&server](const std::string& kind) {
        if (kind == "knight") server.answer("CS_START_BLACK_KNIGHT_ACTIVE", {});
        else
            server::sendRaid(
                server.player(), kind.starts_with("scout") ? March::scout : March::attack, !kind.ends_with(" troops"));
    });
    Drive::add("event", [](const std::string& rest) {
        // The order of the two matters: seconds must hold the whole text before cut takes the code
        // off its front.
        std::string_view seconds = rest, code = Cell::cut(seconds, ' ');
        if (auto* event = server::Event::find(int(toNumber(code)))) event->hasten(toNumber(seconds));
    });
    Drive::add("later", [](const std::string& seconds) {
        setWallTime(wallTime() + int64_t(toReal(seconds) * 1000));
        proxy::systemProxy.setServerTime(server::now() / 1000);
    });
    Drive::add("away", [&server](const std::string& seconds) { server.leaveFor(toReal(seconds)); });
}
