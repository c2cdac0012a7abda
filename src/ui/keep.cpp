/*
 * Hangs child nodes on a screen's node that run a function for it. Keeper runs it at each entry
 * and at the notices it was given; Asker runs it only after a new login.
 */
#include "ui/keep.h"

#include "engine/notice.h"
#include "link/request.h"
#include "model/notices.h"

namespace {
class Keeper : public Node {
public:
    Keeper(const std::vector<std::string_view>& notices, std::function<void()> f) : refresh(std::move(f)) {
        for (auto notice : notices) listen(this, notice, [this](const Value&) { refresh(); });
    }
    void entered() override {
        Request::Asking asking;
        refresh();
    }

private:
    std::function<void()> refresh;
};

class Asker : public Node {
public:
    explicit Asker(std::function<void()> f) : ask(std::move(f)) {
        listenAlways(this, notice::LOGGED_IN_AGAIN, [this](const Value&) {
            // The login is noted first: a node that is awake asks at once through entered(),
            // another when the player returns to its screen.
            isOld = true;
            if (awake()) entered();
        });
    }
    void entered() override {
        Request::Asking asking;
        // Clearing the flag along with the test makes several logins while away lead to one
        // question.
        if (std::exchange(isOld, false)) ask();
    }

private:
    std::function<void()> ask;
    bool isOld = false;
};
}  // namespace

void keep(Node& node, std::function<void()> f) { keep(node, {notice::STATE_CHANGED}, std::move(f)); }

void keepTicking(Node& node, std::function<void()> f) {
    keep(node, {notice::STATE_CHANGED, notice::SERVER_TIME_CHANGED}, std::move(f));
}

void keep(Node& node, const std::vector<std::string_view>& notices, std::function<void()> f) {
    node.add<Keeper>(notices, std::move(f));
}

void askEachLogin(Node& node, std::function<void()> f) { node.add<Asker>(std::move(f)); }
