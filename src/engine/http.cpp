/*
 * Runs HTTP requests through one shared curl multi handle. fetch makes an Exchange, which sets up
 * its own curl handle and joins the list; nothing moves until pollHttp lets curl work. curl then
 * feeds takeHeader and takeBody, which fill the reply, and finish hands that to the caller. curl
 * keeps raw pointers into an Exchange, so it must stay at its address while its handle lives.
 */
#include "engine/http.h"

#include "engine/codec.h"

#include <curl/curl.h>

#include <chrono>

namespace {
struct Exchange {
    Exchange(Owner* owner, HttpRequest request, std::function<void(const HttpReply&)> done);
    ~Exchange();
    bool ended() const { return !appWide && !owner; }

    Weak<Owner> owner;
    // Kept apart from `owner`, which is empty both when none was given and when the owner is gone;
    // only the second ends the exchange.
    const bool appWide;
    const HttpRequest request;
    std::function<void(const HttpReply&)> done;
    HttpReply reply;
    size_t headerBytes = 0;
    bool headersEnded = false;
    // Accept-Encoding goes out as a plain header, so curl leaves the body packed and this unpacks
    // it. Null unless the answer names gzip or deflate.
    std::unique_ptr<codec::Inflater> packed;
    CURL* curl;
    curl_slist* headers = nullptr;
};

struct Exchanges {
    // Each Exchange takes its handle out of the multi handle as it dies, so they must go first.
    ~Exchanges() {
        running.clear();
        curl_multi_cleanup(curl);
    }
    CURLM* curl = curl_multi_init();  // keeps connections for the next requests
    std::vector<std::shared_ptr<Exchange>> running;
    bool moreCame = false;
};
}  // namespace

static Exchanges& exchanges() {
    static Exchanges all;
    return all;
}

static bool sameName(std::string_view a, std::string_view b) {
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
        [](unsigned char p, unsigned char q) { return std::tolower(p) == std::tolower(q); });
}

// Called for each header line; returning less than `count` makes curl fail the transfer. The blank
// line after the headers trims to nothing and sets `headersEnded`, and the status line of a
// following answer sets it back to false.
static size_t takeHeader(char* bytes, size_t, size_t count, void* to) {
    constexpr size_t LIMIT = 256 << 10;
    auto& call = *static_cast<Exchange*>(to);
    if ((call.headerBytes += count) > LIMIT) return 0;

    std::string_view line(bytes, count);
    while (!line.empty() && std::isspace(uint8_t(line.back()))) line.remove_suffix(1);
    call.headersEnded = line.empty();
    if (line.starts_with("HTTP/")) call.packed.reset();  // after a redirect another answer begins
    size_t colon = line.find(':');
    if (colon == line.npos) return count;
    std::string_view name = line.substr(0, colon), value = line.substr(colon + 1);
    while (!value.empty() && std::isspace(uint8_t(value.front()))) value.remove_prefix(1);
    if (sameName(name, "Content-Encoding") && (sameName(value, "gzip") || sameName(value, "deflate")))
        call.packed = std::make_unique<codec::Inflater>(call.request.limit);
    return count;
}

// Returning 0 for a piece that has bytes makes curl give up; finish keeps the error text set here
// instead of curl's own.
static size_t takeBody(char* bytes, size_t, size_t count, void* to) {
    auto& call = *static_cast<Exchange*>(to);
    std::string& body = call.reply.body;
    exchanges().moreCame = true;
    if (call.packed) {
        if (call.packed->add({bytes, count}, body)) return count;
        call.reply.error = "the packed answer is broken or too long";
        return 0;
    }
    if (body.size() + count > call.request.limit) {
        call.reply.error = "the answer is too long";
        return 0;
    }
    body.append(bytes, count);
    return count;
}

Exchange::Exchange(Owner* owner, HttpRequest given, std::function<void(const HttpReply&)> done)
    : owner(owner), appWide(!owner), request(std::move(given)), done(std::move(done)), curl(curl_easy_init()) {
    // The values pass through variadic arguments, so their types must be exactly what curl
    // expects, as in 1L. The timeout is at least 1 ms because curl takes 0 as no limit: 0.0004
    // seconds would otherwise become 0.
    auto set = [this](CURLoption option, auto value) { curl_easy_setopt(curl, option, value); };
    set(CURLOPT_URL, request.url.c_str());
    if (request.url.starts_with("http://127.0.0.1")) set(CURLOPT_PROXY, "");  // no proxy knows what this machine serves
    set(CURLOPT_PROTOCOLS_STR, "http,https");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 5L);
    set(CURLOPT_TIMEOUT_MS, std::max(1L, long(request.seconds * 1000)));
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_QUICK_EXIT, 1L);  // giving up never waits for a name server
    // curl doesn't copy the body but reads it out of `request`; the size is given so that a zero
    // byte doesn't cut it short.
    if (request.body) {
        set(CURLOPT_POSTFIELDSIZE_LARGE, curl_off_t(request.body->size()));
        set(CURLOPT_POSTFIELDS, request.body->data());
    }
    // No made-up type, and no waiting for leave to send the body; a later line with a value still counts.
    for (const char* line : {"Accept-Encoding: gzip,deflate", "Content-Type:", "Expect:"})
        headers = curl_slist_append(headers, line);
    for (auto& line : request.headers) headers = curl_slist_append(headers, line.c_str());
    set(CURLOPT_HTTPHEADER, headers);
    set(CURLOPT_HEADERFUNCTION, takeHeader);
    set(CURLOPT_HEADERDATA, this);
    set(CURLOPT_WRITEFUNCTION, takeBody);
    set(CURLOPT_WRITEDATA, this);
    curl_multi_add_handle(exchanges().curl, curl);
}

Exchange::~Exchange() {
    curl_multi_remove_handle(exchanges().curl, curl);
    curl_easy_cleanup(curl);
    curl_slist_free_all(headers);
}

void fetch(Owner* owner, HttpRequest request, std::function<void(const HttpReply&)> done) {
    exchanges().running.push_back(std::make_shared<Exchange>(owner, std::move(request), std::move(done)));
}

static void finish(CURL* curl, CURLcode result) {
    auto& running = exchanges().running;
    auto call = std::find_if(running.begin(), running.end(), [&](auto& each) { return each->curl == curl; });
    HttpReply reply = std::move((*call)->reply);
    auto done = std::move((*call)->done);
    // A connection closed early can pass for success, as with half a gzip stream of unstated
    // length; here it becomes a failure.
    if (!(*call)->headersEnded || ((*call)->packed && !(*call)->packed->whole()))
        if (result == CURLE_OK) result = CURLE_PARTIAL_FILE;
    if (result == CURLE_OK) {
        long status = 0;
        curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
        reply.status = int(status);
    } else {
        reply.body.clear();
        if (reply.error.empty()) reply.error = curl_easy_strerror(result);
    }
    // Removed before the callback, as `done` may call fetch, which can move the list's storage and
    // leave `call` dangling.
    running.erase(call);
    guarded("an HTTP reply", [&] { done(reply); });
}

bool isFetching() { return !exchanges().running.empty(); }

void pollHttp() {
    using Clock = std::chrono::steady_clock;
    auto& [curl, running, moreCame] = exchanges();
    if (running.empty()) return;
    int count = 0;
    // curl takes one piece at a time: a large answer needs many a frame, but not the whole frame.
    auto end = Clock::now() + std::chrono::milliseconds(4);
    do {
        moreCame = false;
        curl_multi_perform(curl, &count);
    } while (moreCame && Clock::now() < end);
    // Destroying ended exchanges also drops their messages from curl's queue, so finish finds the
    // handle it is given.
    while (true) {
        // Each callback may end other owners.
        std::erase_if(running, [](auto& call) { return call->ended(); });
        CURLMsg* message = curl_multi_info_read(curl, &count);
        if (!message) break;
        finish(message->easy_handle, message->data.result);
    }
}
