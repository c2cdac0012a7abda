// The client without a window, played by a test: its clock stands still unless `wait` turns it.
#pragma once
#include "engine/app.h"
#include "engine/director.h"
#include "engine/layout.h"
#include "engine/log.h"
#include "engine/painter.h"
#include "engine/robot.h"
#include "tables/text.h"

#include <gtest/gtest.h>

#include <chrono>
#include <unistd.h>

class Client {
    Canvas canvas{640, 960};  // with it end the pictures and texts that a test has drawn

public:
    Client() {
        director().setWindow(canvas.design());
        Layout::onText([](int id) { return text(id); });
        captureLog([this](const std::string& line) { log.push_back(line); });
    }
    ~Client() {
        director().clear();
        captureLog(nullptr);
        // What a player would never see, but a developer must.
        for (auto& line : log)
            if (line.starts_with("There is no such node") || line.starts_with("Uncaught error")) ADD_FAILURE() << line;
    }

    template <class T, class... Args>
    T& show(Args&&... args) {
        auto scene = std::make_unique<T>(std::forward<Args>(args)...);
        T& shown = *scene;
        director().push(std::move(scene));
        wait();
        return shown;
    }

    void wait(double seconds = 0) {
        constexpr double FRAME = 1.0 / 60;
        do {
            advanceFrame(FRAME);
        } while ((seconds -= FRAME) > 0);
    }
    // Until it holds; a test that waits in vain fails. The network and other threads go by the real clock, on a busy
    // machine slowly: after so many seconds of the client's own clock that one goes no faster.
    void waitFor(const std::function<bool()>& holds, double seconds = 20) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        for (; !holds(); wait()) {
            usleep((seconds -= 1.0 / 60) > 0 ? 500 : 16'000);
            if (std::chrono::steady_clock::now() < end) continue;
            ADD_FAILURE() << "waited in vain; on the screen: " << testing::PrintToString(robot::texts());
            return;
        }
    }

    Node& find(std::string_view name) {
        if (Node* node = robot::find(name)) return *node;
        ADD_FAILURE() << "no " << name << " on the screen";
        static Node& none = *new Node;
        return none;
    }
    void tap(std::string_view name) {
        robot::tap(find(name));
        wait();
    }
    // Adds to what is in the field.
    void type(std::string_view name, std::string_view text) {
        robot::type(find(name), text);
        wait();
    }
    bool sees(std::string_view text) { return robot::sees(text); }
    bool logged(std::string_view text) {
        return std::any_of(log.begin(), log.end(), [&](auto& line) { return line.find(text) != std::string::npos; });
    }

    std::vector<std::string> log;
};

// Opens T in place of what lies behind a door, as long as it lives.
template <class T, class Door>
class StandIn {
public:
    explicit StandIn(Door& door) : door(door), before(door) { door.template opens<T>(); }
    ~StandIn() { door = before; }

private:
    Door& door;
    Door before;
};
template <class T, class Door>
[[nodiscard]] StandIn<T, Door> standIn(Door& door) {
    return StandIn<T, Door>(door);
}
template <class Base, class... Args>
struct Opened : Base {  // keeps with what its door was opened
    explicit Opened(const Args&... args) { last = {args...}; }
    inline static std::tuple<Args...> last;
};
