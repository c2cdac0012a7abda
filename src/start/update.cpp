/*
 * Compares the local manifest with the server's, fetches the files that differ and puts them in
 * place. start() asks for the version, compare() lists what is missing, and fetchNext() runs in a
 * few parallel chains until the last file is kept and finish() is called. The new files wait under
 * ASIDE until the manifest joins them there, which marks the set as whole for takeOver().
 */
#include "start/update.h"

#include "engine/codec.h"
#include "engine/files.h"
#include "engine/http.h"
#include "engine/layout.h"
#include "engine/picture.h"
#include "tables/table.h"
#include "tables/text.h"

#include <array>

static constexpr std::string_view MANIFEST = "project.manifest", ASIDE = "update/";
static constexpr size_t AT_ONCE = 4;

// Paths and contents come from outside; what the client would run is no resource.
static bool mayBeUpdated(const std::string& path) {
    static constexpr std::array kinds{".tsv", ".xml", ".json", ".svg", ".png", ".jpg", ".ogg", ".mp3", ".txt", ".map"};
    return files::isSafeName(path) &&
           std::any_of(kinds.begin(), kinds.end(), [&](const char* kind) { return path.ends_with(kind); });
}

static std::string aside(std::string_view name) { return std::string(ASIDE).append(name); }

// The manifest stands aside only when all that it names does, and goes last: an end in between is made up for.
static void takeOver() {
    auto manifest = files::read(aside(MANIFEST));
    if (!manifest) return;
    for (auto [path, asset] : Value::parse(*manifest)["assets"].members())
        if (mayBeUpdated(std::string(path))) files::move(aside(path), path);
    files::move(aside(MANIFEST), MANIFEST);
    // Tables, layouts and pictures read before the move may still hold the old contents, so they
    // are loaded anew or forgotten.
    for (auto* table : TableFile::all()) table->reload();
    Layout::forgetFiles();
    forgetPictures();
}

bool ResourceUpdate::start() {
    // Goes first, so that an update which was collected but not put in place counts as local in
    // the comparison below.
    takeOver();
    auto file = files::read(MANIFEST);
    local = file ? Value::parse(*file) : Value();
    if (!local["remoteVersionUrl"]) return false;
    fetch(this, {.url = local["remoteVersionUrl"].text()}, [this](const HttpReply& reply) {
        Value version = Value::parse(reply.body)["version"];
        if (reply.status != 200 || !version) return events.failed(text(101204));
        // The version file is asked for first; the manifest with all its assets is fetched only if
        // the two versions differ.
        if (version.text() == local["version"].text()) return events.done();
        fetch(this, {.url = local["remoteManifestUrl"].text()}, [this](const HttpReply& reply) {
            Value manifest = reply.status == 200 ? Value::parse(reply.body) : Value();
            if (!manifest["assets"].isMap()) return events.failed(text(101204));
            compare(manifest);
        });
    });
    return true;
}

void ResourceUpdate::compare(const Value& manifest) {
    remote = manifest;
    files::remove(ASIDE);  // of an update that was cut off
    std::unordered_map<std::string_view, std::string> held;
    Value old = local["assets"];
    for (auto [path, asset] : old.members()) held[path] = asset["sha256"].text();
    for (auto [path, asset] : remote["assets"].members()) {
        // Only a path held with the same digest is passed over; a new path and a changed digest
        // both make it missing.
        if (auto same = held.find(path); same != held.end() && same->second == asset["sha256"].view()) continue;
        if (!mayBeUpdated(std::string(path))) {
            log("\"{}\" of the update is no resource", path);
            // One such path fails the whole update, before any file has been fetched.
            return events.failed(text(101229));
        }
        missing.emplace_back(path);
    }
    if (missing.empty()) return finish();
    // Starts up to four chains, each going on by itself after a file. With two files missing, the
    // third and fourth calls find nothing left and return.
    for (size_t i = 0; i < AT_ONCE; ++i) fetchNext();
}

void ResourceUpdate::fetchNext() {
    if (asked == missing.size()) return;
    std::string path = missing[asked++];
    fetch(this, {.url = remote["packageUrl"].text() + path, .seconds = 60}, [this, path](const HttpReply& reply) {
        // Other chains may still be underway when one fails; their replies are dropped, so the
        // failure is told once.
        if (ended) return;
        bool whole = reply.status == 200 && codec::sha256(reply.body) == remote["assets"][path]["sha256"].view();
        if (whole && files::write(aside(path), reply.body)) {
            // Rounded down: 3 of 8 files gives 37.
            events.progress(path, int(++kept * 100 / missing.size()));
            // The end is told by files kept, not by files asked for, as the last ones asked for
            // may still be on their way.
            return kept == missing.size() ? finish() : fetchNext();
        }
        log("{} can't be updated: {}", path, reply.status == 200 ? "not what the manifest says" : reply.error);
        ended = true;
        events.failed(text(101229));
    });
}

void ResourceUpdate::finish() {
    if (!files::write(aside(MANIFEST), remote.json())) return events.failed(text(101229));
    takeOver();
    events.done();
}
