#include "ui/keep.h"

#include "engine/notice.h"

namespace {
class Keeper : public Node {
public:
    Keeper(const std::vector<std::string_view>& notices, std::function<void()> f) : refresh(std::move(f)) {
        for (auto notice : notices) listen(this, notice, [this](const Value&) { refresh(); });
    }
    void entered() override { refresh(); }

private:
    std::function<void()> refresh;
};
}  // namespace

void keep(Node& node, const std::vector<std::string_view>& notices, std::function<void()> f) {
    node.add<Keeper>(notices, std::move(f));
}
