#include "engine/remote.h"

#include "engine/codec.h"
#include "engine/files.h"
#include "engine/http.h"
#include "engine/pixels.h"

#include <deque>

constexpr size_t LARGEST_FILE = 4 << 20;

namespace {
struct Waiting {
    Weak<Image> image;
    std::function<void(const std::string&)> done;
};
}  // namespace

static std::unordered_map<std::string, std::vector<Waiting>> underway;
static std::deque<std::string> queue;
static size_t fetching = 0;

static std::string nameOf(const std::string& url) { return "remote/" + codec::sha256(url); }

static void show(const std::string& url, const Waiting& waiting) {
    if (!waiting.image || waiting.image->awaited() != url) return;
    std::string name = nameOf(url);
    waiting.image->setPicture(name);
    if (waiting.done) waiting.done(name);
}

static void receive(const std::string& url, const HttpReply& reply) {
    auto all = std::move(underway.extract(url).mapped());
    // Without what follows "?": that may be a secret.
    auto fail = [&](std::string_view why) { log("No picture from {}: {}", url.substr(0, url.find('?')), why); };
    if (reply.status != 200) return fail(reply.status ? std::to_string(reply.status) : reply.error);
    if (!isPicture(reply.body)) return fail("it is none");
    if (!files::write(nameOf(url), reply.body)) return;
    forgetPicture(nameOf(url));
    for (auto& each : all) guarded("a remote picture", [&] { show(url, each); });
}

static void fetchNext() {
    constexpr size_t AT_ONCE = 4;
    while (fetching < AT_ONCE && !queue.empty()) {
        std::string url = std::move(queue.front());
        queue.pop_front();
        ++fetching;
        fetch(nullptr, {.url = url, .limit = LARGEST_FILE}, [url](const HttpReply& reply) {
            --fetching;
            receive(url, reply);
            fetchNext();
        });
    }
}

void remotePicture(const std::string& url, Image& image, std::function<void(const std::string&)> done) {
    image.await(url);
    Waiting waiting{image, std::move(done)};
    if (!files::find(nameOf(url)).empty()) return show(url, waiting);
    auto& all = underway[url];
    all.push_back(std::move(waiting));
    if (all.size() > 1) return;
    queue.push_back(url);
    fetchNext();
}

void forgetRemotePicture(const std::string& url) { files::remove(nameOf(url)); }
