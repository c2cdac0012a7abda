/*
 * Keeps pictures by name, each with copies for the densities it was asked for, and drops copies
 * not seen for long when they take too much room. A frame drawn by drawWhole() is a trial: look()
 * notes each copy that is lacking, reader threads decode it, take() makes a texture of it on the
 * calling thread, and the frame is drawn again. Outside a trial, look() reads on the spot. The
 * mutex guards the list of loadings and what the readers share; known pictures and their copies
 * are not touched by the readers.
 */
#include "engine/picture.h"

#include "engine/atlas.h"
#include "engine/files.h"
#include "engine/log.h"
#include "engine/pixels.h"
#include "engine/timer.h"

#include <chrono>
#include <condition_variable>
#include <filesystem>
#include <future>
#include <list>
#include <malloc.h>
#include <mutex>
#include <numbers>
#include <optional>
#include <thread>

namespace {

constexpr size_t KEPT_PIXELS = 11 << 20;  // beyond these, what was not seen for long goes
constexpr size_t SPARE_PIXELS = 1 << 20;  // for these, however much is seen: what moves comes again and again
constexpr int LATELY = 15;                // frames
constexpr Size STAND_IN_SIZE{80, 80};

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
    // The name picks a turn on the colour circle and the channels lie a third of it apart, each
    // between 110 and 190. A turn of 0 gives 190 and twice about 130, a dull red.
    auto turn = float(std::hash<std::string_view>()(name) % 360);
    auto light = [=](float shift) {
        return uint8_t(150 + 40 * std::cos((turn + shift) * std::numbers::pi_v<float> / 180));
    };
    return {light(0), light(120), light(240), 150};
}

// With is_transparent and equal_to<>, find() takes a string_view without making a string of it.
struct Hash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};
template <class T>
using ByName = std::unordered_map<std::string, T, Hash, std::equal_to<>>;

}  // namespace

struct Pictures {
    using Clock = std::chrono::steady_clock;
    struct Wanted {
        PicturePtr picture;
        float density = 1;  // in pixels a unit
        bool gray = false;
        bool operator==(const Wanted&) const = default;
        bool isRead() const { return picture->file.empty() || picture->find(density, gray); }
        float pixels() const { return picture->extent.width * picture->extent.height * density * density; }
    };
    struct Trial {  // of a frame
        std::vector<Wanted> missing, near;
        bool lacksHidden = false;
    };
    // One reading, from the wish to the texture. The std::list keeps its address fixed, so a
    // reader can work on it with the mutex released while others are added or taken out.
    struct Loading {
        Wanted wanted;
        std::packaged_task<Pixels()> read;
        // 0 for what is read ahead; what a frame lacks has 1 and its pixels on top.
        float urgency = 0;
        std::vector<std::function<void()>> done = {};
        enum { Waiting, BeingRead, Read } state = Waiting;
    };

    ByName<PicturePtr> known;
    size_t pixels = 0;  // in all copies
    int frame = 0;

    std::optional<Trial> trial;
    bool hasLacked = false;  // the last one

    std::mutex mutex;
    // The first wakes readers when there is something to read, the second wakes take() when
    // something was read.
    std::condition_variable_any work, news;
    std::list<Loading> loadings;
    std::vector<std::jthread> readers;
    bool hasRead = false;  // lately: memory that was needed for it lies empty
    Timer taking;

    PicturePtr get(std::string_view name);
    void dropUnseen();
    void close();
    bool drawWhole(const std::function<void()>& draw, double patience);
    void load(std::string_view name, std::function<void(bool)> done);
    void load(const Wanted& wanted, float urgency, std::function<void()> done = {});
    void readOn(std::stop_token stop);
    bool take(Clock::time_point end);
    static void keep(const Wanted& wanted, const std::function<Pixels()>& read);
};

static Pictures& pictures() {
    // Made once and never destroyed: ~Copy() counts down here, and a picture may be held by
    // something that goes only after main().
    static auto& all = *[] {
        mallopt(M_MMAP_THRESHOLD, 256 << 10);  // large pictures give their memory back at once
        return new Pictures;
    }();
    return all;
}

// One on a texture: small ones share it.
struct Picture::Copy {
    // The pixels are counted before the body can move them away.
    Copy(Pixels&& from, float density, bool gray) : pixels(from.argb.size()), density(density), gray(gray) {
        if (from.width <= Patch::LARGEST && from.height <= Patch::LARGEST) {
            patch.emplace(from.width, from.height).update(from.argb.data());
        } else {
            own.emplace(from.width, from.height, std::move(from.argb));
        }
        pictures().pixels += pixels;
    }
    ~Copy() { pictures().pixels -= pixels; }
    Look look() {
        // This keeps the copy from dropUnseen() for the next frames.
        seen = pictures().frame;
        return patch ? Look{patch->texture(), patch->uv(), WHITE} : Look{*own, {0, 0, 1, 1}, WHITE};
    }

    int seen = pictures().frame;
    const size_t pixels;
    const float density;
    const bool gray;
    std::optional<Patch> patch;
    std::optional<Texture> own;
};

Picture::Picture(std::string_view name) : called(name), file(findFile(name)) {}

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
        // A density of 0 asks for the size alone, so no pixels are decoded here.
        extent = readPixels(file, 0).size;
    } catch (const std::exception& error) {
        fail(error.what());
    }
    return extent;
}

Picture::Copy* Picture::find(float density, bool gray) const {
    for (auto& each : copies)
        if (each->density == density && each->gray == gray) return each.get();
    return nullptr;
}

// A photo has no more to show than it has, and a large drawing no need to.
float Picture::densityAt(float scale) const {
    constexpr float BLOWN_UP = 1.15f;  // so much is not seen
    constexpr float ENOUGH = 1 << 20;  // pixels of one that is enlarged
    const float window = Canvas::current().scale(), needed = scale / BLOWN_UP;
    if (!file.ends_with(".svg")) {
        // Photos go down by halves while the next half is still enough. With a window scale of 1
        // and a scale of 0.5, 0.43 is needed, so 0.5 is taken.
        float density = 1;
        while (density > 0.125f && density / 2 >= needed * window) density /= 2;
        return density;
    }
    const float area = std::max(extent.width * extent.height, 1.f) * window * window;
    // A step makes the sides 1.41 times as long and so doubles the pixels, hence the logarithm of
    // the area counts the steps that fit. Even a huge drawing gets the window's density, and none
    // more than 4 times that.
    const float most = std::clamp(std::floor(std::log2(ENOUGH / area)), 0.f, 4.f);
    // Rounded up to half powers of two, so that a slowly growing picture needs few copies. With
    // room enough, a scale of 1 gives the window's density, 1.5 gives 1.41 times and 2 gives twice
    // that. A scale of 0 ends at an eighth.
    return window * std::exp2(std::clamp(std::ceil(2 * std::log2(needed)), -6.f, most) / 2);
}

void Picture::readAhead(bool gray, float scale) {
    const float density = densityAt(scale);
    // A copy that is there is marked as seen, so that it isn't dropped just before its use. One
    // that lacks is only noted: drawWhole() loads it when the frame itself is whole.
    if (Copy* copy = find(density, gray)) copy->seen = pictures().frame;
    else if (pictures().trial && !file.empty()) pictures().trial->near.push_back({shared_from_this(), density, gray});
}

Picture::Look Picture::look(bool gray, float scale) {
    const float density = densityAt(scale);
    Copy* copy = find(density, gray);
    if (!copy && !file.empty()) {
        const Pictures::Wanted wanted{shared_from_this(), density, gray};
        // A trial is drawn again, so the reading goes to the background and drawing goes on, to
        // find all that is lacking in one go. Without a trial no second drawing follows, so the
        // picture is read here.
        if (pictures().trial) {
            pictures().trial->missing.push_back(wanted);
            pictures().load(wanted, 1 + wanted.pixels());  // the largest takes longest and so comes first
            Canvas::current().discard();
        } else {
            Pictures::keep(wanted, [&] { return readPixels(file, density, gray); });
            copy = find(density, gray);
        }
    }
    if (copy) return copy->look();
    // An area of no size at one white point of the first patch texture, which the colour then
    // tints. This serves for missing files, failed ones and those still being read.
    Vec2 white = Patch::first().white();
    Color color = standInColor(called);
    return {Patch::first(), {white.x, white.y, 0, 0}, gray ? color.gray() : color};
}

void Pictures::keep(const Wanted& wanted, const std::function<Pixels()>& read) {
    Picture& picture = *wanted.picture;
    try {
        Pixels pixels = read();
        picture.extent = pixels.size;
        // The copy keeps the density that was wished for, even if fewer pixels were made.
        // Otherwise find() would miss it and it would be read again and again.
        picture.copies.push_back(std::make_unique<Picture::Copy>(std::move(pixels), wanted.density, wanted.gray));
    } catch (const std::exception& error) {
        picture.fail(error.what());
    }
}

void Pictures::dropUnseen() {
    std::vector<std::pair<int, Picture*>> unseen;
    size_t seenPixels = 0;
    for (auto& [name, picture] : known)
        for (auto& copy : picture->copies)
            if (copy->seen < frame - LATELY) unseen.emplace_back(copy->seen, picture.get());
            else seenPixels += copy->pixels;
    // By the frame they were last seen in, so the oldest go first.
    std::ranges::sort(unseen);
    for (auto& [seen, picture] : unseen) {
        // ~Copy() lowers the count as copies go, so this ends as soon as enough is free. With 12
        // << 20 pixels seen lately the limit is 13 << 20, with few it is KEPT_PIXELS.
        if (pixels <= std::max(KEPT_PIXELS, seenPixels + SPARE_PIXELS)) break;
        // All copies of this picture last seen in that frame go together; a second entry for them
        // then finds nothing.
        std::erase_if(picture->copies, [seen = seen](const auto& copy) { return copy->seen == seen; });
    }
    Patch::dropEmpty();
}

bool drawWhole(const std::function<void()>& draw, double patience) { return pictures().drawWhole(draw, patience); }
bool isDrawnAgain() { return pictures().hasLacked; }

// Clears the list of what lacked so far, so drawWhole() won't wait for it; the loadings that were
// begun go on. The mark that remains keeps isDrawnAgain() true.
void hideDrawn() {
    auto& trial = pictures().trial;
    if (!trial || trial->missing.empty()) return;
    *trial = {.lacksHidden = true};
    Canvas::current().cover();
}

bool Pictures::drawWhole(const std::function<void()>& draw, double patience) {
    const auto end = Clock::now() + std::chrono::microseconds(int64_t(patience * 1e6));
    if (++frame % 8 == 0 && pixels > KEPT_PIXELS) dropUnseen();
    while (true) {
        trial.emplace();
        draw();
        // Ends the trial before anything else, so that a look() between frames reads for itself.
        const Trial now = *std::exchange(trial, {});
        hasLacked = now.lacksHidden || !now.missing.empty();
        if (now.missing.empty()) {
            // Reading ahead starts only now, so it doesn't compete with what the frame lacked.
            for (auto& each : now.near) load(each, 0);
            return true;
        }
        // Each call takes over one picture, perhaps not one of these. When all are there the frame
        // is drawn anew, and may then ask for others. After the patience has run out the loadings
        // go on.
        while (!std::ranges::all_of(now.missing, &Wanted::isRead))
            if (!take(end)) return false;
    }
}

PicturePtr Pictures::get(std::string_view name) {
    if (auto found = known.find(name); found != known.end()) return found->second;
    if (known.empty()) Canvas::onClose([] { pictures().close(); });
    // Names without a file are kept too, so the search isn't repeated; a file that turns up later
    // counts only once the name is forgotten.
    auto made = std::make_shared<Picture>(name);
    known.emplace(name, made);
    return made;
}

// Nodes may outlive the canvas, their pictures' textures don't.
void Pictures::close() {
    // All are told to stop before clear() waits for each, so that they finish side by side. Only
    // then may the loadings go, since a reader holds a pointer to the one it reads.
    for (auto& reader : readers) reader.request_stop();
    readers.clear();
    loadings.clear();
    for (auto& [name, picture] : known) picture->copies.clear();
    known.clear();
}

PicturePtr picture(std::string_view name) { return pictures().get(name); }
bool pictureExists(std::string_view name) { return !picture(name)->isStandIn(); }
// Who still holds the old picture keeps it with its copies. They count among the pixels until the
// last holder goes, but dropUnseen() no longer reaches them.
void forgetPicture(std::string_view name) {
    auto& known = pictures().known;
    if (auto found = known.find(name); found != known.end()) known.erase(found);
}
void forgetPictures() { pictures().known.clear(); }

void loadPicture(std::string_view name, std::function<void(bool)> done) { pictures().load(name, std::move(done)); }

void Pictures::load(std::string_view name, std::function<void(bool)> done) {
    const PicturePtr picture = get(name);
    const Wanted wanted{picture, picture->densityAt(1)};
    auto answer = [=, done = std::move(done)] {
        if (done) done(!picture->isStandIn());
    };
    if (wanted.isRead()) after(nullptr, 0, answer);
    else load(wanted, 0, answer);
}

void Pictures::load(const Wanted& wanted, float urgency, std::function<void()> done) {
    const std::lock_guard lock(mutex);
    // One loading serves all who wish for the same picture, density and grayness: a further wish
    // can raise its urgency and adds its callback.
    auto loading = std::ranges::find(loadings, wanted, &Loading::wanted);
    if (loading == loadings.end()) {
        // The task has its own copy of the file name, as it runs on another thread while fail()
        // may clear the picture's.
        auto read = [file = wanted.picture->file, density = wanted.density, gray = wanted.gray] {
            return readPixels(file, density, gray);
        };
        loading = loadings.insert(loading, {wanted, std::packaged_task<Pixels()>(read)});
    }
    loading->urgency = std::max(loading->urgency, urgency);
    work.notify_one();
    if (done) loading->done.push_back(std::move(done));
    if (readers.empty())
        for (unsigned i = 0; i < std::max(2u, std::thread::hardware_concurrency()); ++i)
            readers.emplace_back([this](std::stop_token stop) { readOn(std::move(stop)); });
    if (!taking.running())
        taking = eachFrame(nullptr, [this](double) {
            // With a time long past take() doesn't wait. The clock is looked at after each
            // picture, so a large one can take more than the 4 milliseconds. The timer ends when
            // the list is empty, and the next load() starts it again.
            for (const auto end = Clock::now() + std::chrono::milliseconds(4); take({}) && Clock::now() < end;) {
            }
        });
}

void Pictures::readOn(std::stop_token stop) {
    constexpr auto QUIET = std::chrono::seconds(1);
    std::unique_lock lock(mutex);
    Loading* next = nullptr;
    const auto isThere = [&] {
        constexpr int AHEAD = 3;  // at once: each takes much memory, and cores that a frame may need
        const auto isAhead = [](auto& each) { return each.state == Loading::BeingRead && !each.urgency; };
        const bool isRoom = std::ranges::count_if(loadings, isAhead) < AHEAD;
        next = nullptr;
        // The most urgent wins, and of equals the one that came first. Urgent ones don't need the
        // room that AHEAD limits.
        for (auto& each : loadings)
            if (each.state == Loading::Waiting && (each.urgency || isRoom) && (!next || each.urgency > next->urgency))
                next = &each;
        return next != nullptr;
    };
    while (!stop.stop_requested()) {
        // After something was read a reader waits only for a second. If nothing came in that time,
        // the first to notice clears the flag and gives the empty memory back to the system; later
        // waits have no limit.
        if (hasRead ? work.wait_for(lock, stop, QUIET, isThere) : work.wait(lock, stop, isThere)) {
            next->state = Loading::BeingRead;
            // Others may use the list while this one decodes. Its entry stays, because take()
            // removes only what is marked as Read, and an exception is stored in the task instead
            // of ending the thread.
            lock.unlock();
            next->read();
            lock.lock();
            next->state = Loading::Read;
            hasRead = true;
            news.notify_one();
        } else if (std::exchange(hasRead, false)) {
            lock.unlock();
            malloc_trim(0);
            lock.lock();
        }
    }
}

// Takes over what was read; false when nothing is there by that time.
bool Pictures::take(Clock::time_point end) {
    // The entry leaves the list under the lock but is used after it: callbacks may call load(),
    // which locks the same mutex.
    std::list<Loading> ready;
    {
        std::unique_lock lock(mutex);
        auto next = loadings.end();
        const auto isThere = [&] {
            next = std::ranges::find(loadings, Loading::Read, &Loading::state);
            return next != loadings.end();
        };
        if (!news.wait_until(lock, end, isThere)) return false;
        ready.splice(ready.end(), loadings, next);
        if (loadings.empty()) taking.stop();
    }
    Loading& loading = ready.front();
    // A look() outside a trial may have read the same copy meanwhile; then this one is let go. The
    // callbacks are called in either case, and after a failure too.
    if (!loading.wanted.isRead()) keep(loading.wanted, [&] { return loading.read.get_future().get(); });
    for (auto& done : loading.done) guarded("a loaded picture", done);
    return true;
}
