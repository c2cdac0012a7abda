/*
 * Fetches pictures by URL and keeps each in a file named by the hash of that URL. `remotePicture`
 * shows a stored file at once, or else notes who waits and queues the URL. `fetchNext` starts what
 * the limit allows, `receive` has the reply tamed on another thread, and `end` frees the place,
 * stores the picture and shows it to those who waited.
 */
#include "engine/remote.h"

#include "engine/codec.h"
#include "engine/files.h"
#include "engine/http.h"
#include "engine/timer.h"

#include <deque>
#include <future>

constexpr size_t LARGEST_FILE = 4 << 20, LARGEST_FOLDER = 64 << 20;
constexpr char FOLDER[] = "remote";

namespace {
struct Waiting {
    Weak<Image> image;
    std::function<void(const std::string&)> done;
    std::string (*tame)(const std::string&);
};
}  // namespace

// An entry lasts from the first request until `end`, through the queue, the fetching and the
// taming.
static std::unordered_map<std::string, std::vector<Waiting>> underway;
static std::deque<std::string> queue;
static size_t fetching = 0;
static std::unordered_map<std::string, double> missed;  // when it was asked for in vain

static std::string nameOf(const std::string& url) { return std::string(FOLDER) + "/" + codec::sha256(url); }

static void show(const std::string& url, const Waiting& waiting) {
    // By now the image may be gone or wait for another URL, whose picture this one must not
    // replace.
    if (!waiting.image || waiting.image->awaited() != url) return;
    std::string name = nameOf(url);
    waiting.image->setPicture(name);
    if (waiting.done) waiting.done(name);
}

static void fetchNext();

static void end(const std::string& url, const std::string& picture, std::string_view trouble) {
    // The entry must exist, so `end` may run only once for each fetch. It is taken out whole
    // before any callback runs, as one may ask for the same URL again.
    auto all = std::move(underway.extract(url).mapped());
    --fetching;
    fetchNext();
    if (picture.empty()) {
        missed[url] = runTime();
        return log("No picture from {}: {}", url.substr(0, url.find('?')), trouble);  // what follows may be a secret
    }
    if (!files::write(nameOf(url), picture)) return;
    files::trim(FOLDER, LARGEST_FOLDER);
    forgetPicture(nameOf(url));
    for (auto& each : all) guarded("a remote picture", [&] { show(url, each); });
}

// No frame waits for what a stranger has sent.
static void receive(const std::string& url, const HttpReply& reply) {
    if (reply.status != 200) return end(url, {}, reply.status ? std::to_string(reply.status) : reply.error);
    // The future is held by the frame callback, because one from std::async waits in its
    // destructor: dropped here, it would block until the taming is done.
    auto tamed = std::make_shared<std::future<std::string>>(
        std::async(std::launch::async, underway[url].front().tame, reply.body));
    auto clock = std::make_shared<Timer>();
    *clock = eachFrame(nullptr, [=](double) {
        // Asks without waiting, so an unfinished picture costs a frame nothing.
        if (tamed->wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
        clock->stop();
        end(url, tamed->get(), "it is none");
    });
}

static void fetchNext() {
    constexpr size_t AT_ONCE = 4;
    while (fetching < AT_ONCE && !queue.empty()) {
        std::string url = std::move(queue.front());
        queue.pop_front();
        ++fetching;
        fetch(nullptr, {.url = url, .limit = LARGEST_FILE}, [url](const HttpReply& reply) { receive(url, reply); });
    }
}

void remotePicture(const std::string& url, Image& image, std::function<void(const std::string&)> done,
    std::string (*tame)(const std::string&)) {
    // Has to come before `show`, which compares the awaited URL with this one.
    image.await(url);
    Waiting waiting{image, std::move(done), tame};
    if (!files::find(nameOf(url)).empty()) return show(url, waiting);
    constexpr double PAUSE = 60;  // lists show it again and again
    // Missed at 100, it isn't fetched again before 160; until then `done` isn't called either.
    if (auto last = missed.find(url); last != missed.end() && runTime() - last->second < PAUSE) return;
    auto& all = underway[url];
    all.push_back(std::move(waiting));
    // Later ones only join the list: the first has already queued the URL.
    if (all.size() > 1) return;
    queue.push_back(url);
    fetchNext();
}

void forgetRemotePicture(const std::string& url) {
    files::remove(nameOf(url));
    // Also ends the pause after a miss, so the next request can fetch at once.
    missed.erase(url);
}
