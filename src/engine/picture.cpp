#include "engine/picture.h"

#include "engine/atlas.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/pixels.h"
#include "engine/timer.h"

#include <chrono>
#include <deque>
#include <filesystem>
#include <future>
#include <malloc.h>
#include <numbers>
#include <optional>
#include <thread>

namespace {

constexpr size_t KEPT_PIXELS = 12 << 20;  // beyond these, what was not seen for long goes
constexpr Size STAND_IN_SIZE{80, 80};

// How often a picture is halved or doubled to be shown at that scale.
int stepFor(float scale) {
    constexpr float BLOWN_UP = 1.15f;  // so much is not seen
    constexpr int LEAST = -3, MOST = 2;
    if (scale <= BLOWN_UP && scale > BLOWN_UP / 2) return 0;
    return scale > 0 ? std::clamp(int(std::ceil(std::log2(scale / BLOWN_UP))), LEAST, MOST) : 0;
}
float densityOf(int step) { return std::ldexp(Canvas::current().scale(), step); }

std::string findFile(std::string_view name) {
    if (!files::isSafeName(name)) {
        log("\"{}\" can't be the name of a picture", name);
        return {};
    }
    if (!files::find(name).empty()) return std::string(name);
    std::string drawing = std::filesystem::path(name).replace_extension(".svg");
    return files::find(drawing).empty() ? std::string() : drawing;
}

Color standInColor(std::string_view name) {
    auto turn = float(std::hash<std::string_view>()(name) % 360);
    auto light = [=](float shift) {
        return uint8_t(150 + 40 * std::cos((turn + shift) * std::numbers::pi_v<float> / 180));
    };
    return {light(0), light(120), light(240), 150};
}

struct Hash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};
template <class T>
using ByName = std::unordered_map<std::string, T, Hash, std::equal_to<>>;

}  // namespace

struct Pictures {
    using Clock = std::chrono::steady_clock;
    struct Frame {
        std::string of;
        Rect part;
    };
    struct Wanted {
        PicturePtr picture;
        int step = 0;
        bool gray = false;
        bool operator==(const Wanted&) const = default;
        bool isRead() const { return picture->file.empty() || picture->find(step, gray); }
    };
    struct Loading {
        Wanted wanted;
        std::function<void(bool)> done;
        std::future<Pixels> pixels;  // none when there is nothing to read
    };

    ByName<PicturePtr> known;
    ByName<Frame> frames;
    std::deque<Loading> loadings;
    Timer loader;
    size_t pixels = 0;  // in all copies
    int frame = 0;

    std::vector<Wanted>* missing = nullptr;  // while a frame is tried

    PicturePtr get(std::string_view name);
    void dropUnseen();
    void close();
    bool drawWhole(const std::function<void()>& draw, double patience);
    void load(std::string_view name, std::function<void(bool)> done);
    void load(const Wanted& wanted, bool isUrgent = false);
    void start();
    void goOn(Clock::time_point end);
    static void keep(const Wanted& wanted, const std::function<Pixels()>& read);
};

static Pictures& pictures() {
    static auto& all = *[] {
        mallopt(M_MMAP_THRESHOLD, 256 << 10);  // pixels that go give their memory back at once
        mallopt(M_ARENA_MAX, 2);               // else each thread that reads keeps what it once needed
        return new Pictures;
    }();
    return all;
}

// One on a texture: small ones share it.
struct Picture::Copy {
    Copy(const Pixels& from, int step, bool gray) : pixels(from.argb.size()), step(step), gray(gray) {
        if (from.width <= Patch::LARGEST && from.height <= Patch::LARGEST) {
            patch.emplace(from.width, from.height).update(from.argb.data());
        } else {
            own.emplace(from.width, from.height).update(0, 0, from.width, from.height, from.argb.data());
        }
        pictures().pixels += pixels;
    }
    ~Copy() { pictures().pixels -= pixels; }
    Look look() {
        seen = pictures().frame;
        return patch ? Look{patch->texture(), patch->uv(), WHITE} : Look{*own, {0, 0, 1, 1}, WHITE};
    }

    int seen = pictures().frame;
    const size_t pixels;
    const int step;
    const bool gray;
    std::optional<Patch> patch;
    std::optional<Texture> own;
};

Picture::Picture(std::string_view name) : called(name) {
    auto& frames = pictures().frames;
    if (auto frame = frames.find(name); frame != frames.end()) {
        whole = picture(frame->second.of);
        part = frame->second.part;
        extent = {part.width, part.height};
    } else {
        file = findFile(name);
    }
}

Picture::~Picture() = default;

void Picture::fail(std::string_view why) {
    log("The picture {} isn't shown: {}", file, why);
    file.clear();
    extent = STAND_IN_SIZE;
}

Size Picture::size() {
    if (extent.width > 0) return extent;
    extent = STAND_IN_SIZE;
    if (file.empty()) return extent;
    try {
        extent = readPixels(file, 0).size;
    } catch (const std::exception& error) {
        fail(error.what());
    }
    return extent;
}

Picture::Copy* Picture::find(int step, bool gray) const {
    for (auto& each : copies)
        if (each->step == step && each->gray == gray) return each.get();
    return nullptr;
}

int Picture::stepAt(float scale) const {
    constexpr float ICON = 512 * 512;
    const bool isIcon = file.ends_with(".svg") && extent.width * extent.height <= ICON;
    return isIcon ? stepFor(scale) : std::min(stepFor(scale), 0);  // a photo has no more to show, a background no need
}

void Picture::readAhead(bool gray, float scale) {
    if (whole) return whole->readAhead(gray, scale);
    const Pictures::Wanted wanted{shared_from_this(), stepAt(scale), gray};
    if (pictures().missing && !wanted.isRead()) pictures().load(wanted);
}

Picture::Look Picture::look(bool gray, float scale) {
    if (whole) {
        Look look = whole->look(gray, scale);
        float across = look.uv.width / whole->size().width, down = look.uv.height / whole->size().height;
        look.uv = {look.uv.x + part.x * across, look.uv.y + part.y * down, part.width * across, part.height * down};
        return look;
    }
    const int step = stepAt(scale);
    Copy* copy = find(step, gray);
    if (!copy && !file.empty()) {
        const Pictures::Wanted wanted{shared_from_this(), step, gray};
        if (pictures().missing) {
            pictures().missing->push_back(wanted);
            Canvas::current().discard();
        } else {
            Pictures::keep(wanted, [&] { return readPixels(file, densityOf(step), gray); });
            copy = find(step, gray);
        }
    }
    if (copy) return copy->look();
    Vec2 white = Patch::first().white();
    Color color = standInColor(called);
    return {Patch::first(), {white.x, white.y, 0, 0}, gray ? color.gray() : color};
}

void Pictures::keep(const Wanted& wanted, const std::function<Pixels()>& read) {
    Picture& picture = *wanted.picture;
    try {
        const Pixels pixels = read();
        picture.extent = pixels.size;
        picture.copies.push_back(std::make_unique<Picture::Copy>(pixels, wanted.step, wanted.gray));
    } catch (const std::exception& error) {
        picture.fail(error.what());
    }
}

void Pictures::dropUnseen() {
    constexpr int LATELY = 60;  // frames
    std::vector<std::pair<int, Picture*>> unseen;
    for (auto& [name, picture] : known)
        for (auto& copy : picture->copies)
            if (copy->seen < frame - LATELY) unseen.emplace_back(copy->seen, picture.get());
    std::ranges::sort(unseen);
    for (auto& [seen, picture] : unseen) {
        if (pixels <= KEPT_PIXELS / 8 * 7) break;  // not again in the next frame
        std::erase_if(picture->copies, [seen = seen](const auto& copy) { return copy->seen == seen; });
    }
}

bool drawWhole(const std::function<void()>& draw, double patience) { return pictures().drawWhole(draw, patience); }

bool Pictures::drawWhole(const std::function<void()>& draw, double patience) {
    const auto end = Clock::now() + std::chrono::microseconds(int64_t(patience * 1e6));
    ++frame;
    if (pixels > KEPT_PIXELS) dropUnseen();
    while (true) {
        std::vector<Wanted> lacking;
        missing = &lacking;
        draw();
        missing = nullptr;
        if (lacking.empty()) return true;
        // The largest takes longest and so comes first.
        std::ranges::sort(lacking, {}, [](auto& each) {
            const Size size = each.picture->extent;
            return std::ldexp(size.width * size.height, 2 * each.step);
        });
        for (auto& each : lacking) load(each, true);
        while (!std::ranges::all_of(lacking, &Wanted::isRead)) {
            if (Clock::now() >= end) return false;
            goOn(end);
        }
    }
}

PicturePtr Pictures::get(std::string_view name) {
    if (auto found = known.find(name); found != known.end()) return found->second;
    if (known.empty()) Canvas::onClose([] { pictures().close(); });
    auto made = std::make_shared<Picture>(name);
    known.emplace(name, made);
    return made;
}

// Nodes may outlive the canvas, their pictures' textures don't.
void Pictures::close() {
    loadings.clear();
    for (auto& [name, picture] : known) picture->copies.clear();
    known.clear();
}

PicturePtr picture(std::string_view name) { return pictures().get(name); }
bool pictureExists(std::string_view name) { return !picture(name)->isStandIn(); }
void forgetPicture(std::string_view name) {
    auto& known = pictures().known;
    if (auto found = known.find(name); found != known.end()) known.erase(found);
}

void addFrame(std::string_view name, std::string_view of, const Rect& part) {
    pictures().frames.insert_or_assign(std::string(name), Pictures::Frame{std::string(of), part});
    forgetPicture(name);
}

void loadPicture(std::string_view name, std::function<void(bool)> done) { pictures().load(name, std::move(done)); }

void Pictures::load(std::string_view name, std::function<void(bool)> done) {
    PicturePtr wanted = get(name);
    while (wanted->whole) wanted = wanted->whole;
    loadings.push_back({{wanted}, std::move(done), {}});
    start();
}

void Pictures::load(const Wanted& wanted, bool isUrgent) {
    auto found = std::ranges::find(loadings, wanted, &Loading::wanted);
    if (found == loadings.end()) {
        if (isUrgent) loadings.push_front({wanted, {}, {}});
        else loadings.push_back({wanted, {}, {}});
    } else if (isUrgent && !found->pixels.valid()) {
        std::rotate(loadings.begin(), found, found + 1);
    }
    start();
}

void Pictures::start() {
    // A little patience: most are there within the frame.
    if (!loader.running())
        loader = eachFrame(nullptr, [this](double) { goOn(Clock::now() + std::chrono::milliseconds(4)); });
}

// Reads the first ones on all cores, and takes over what is there.
void Pictures::goOn(Clock::time_point end) {
    static const size_t atOnce = std::max(2u, std::thread::hardware_concurrency());
    for (size_t i = 0; i < std::min(atOnce, loadings.size()); ++i) {
        auto& [wanted, done, read] = loadings[i];
        if (read.valid() || wanted.isRead()) continue;
        const bool isNeeded = done || wanted.picture.use_count() > 2;  // by others than this queue and the names
        if (!isNeeded && pixels > KEPT_PIXELS) continue;
        read = std::async(std::launch::async, readPixels, wanted.picture->file, densityOf(wanted.step), wanted.gray);
    }
    auto isReady = [=](const Loading& each) {
        return !each.pixels.valid() || each.pixels.wait_until(end) == std::future_status::ready;
    };
    for (size_t i = 0; i < atOnce && !loadings.empty() && isReady(loadings.front()); ++i) {
        Loading ready = std::move(loadings.front());
        loadings.pop_front();
        if (ready.pixels.valid() && !ready.wanted.isRead()) keep(ready.wanted, [&] { return ready.pixels.get(); });
        if (ready.done) guarded("a loaded picture", [&] { ready.done(!ready.wanted.picture->isStandIn()); });
        if (Clock::now() > end) break;
    }
    if (loadings.empty()) loader.stop();
}
