// Brings the resources up to date: what the package server's manifest has anew goes into the writable folder, which is
// searched first. Data files only, each checked against its digest. They are collected aside and take the old ones'
// place together, so that no half of an update is ever played with.
//
// project.manifest is {"version", "packageUrl", "remoteVersionUrl", "remoteManifestUrl",
//                      "assets": {"config/tempWish.tsv": {"sha256": "…"}, …}}; the version file is the same without
//                      assets.
#pragma once
#include "engine/owner.h"
#include "engine/value.h"

#include <functional>
#include <string>

class ResourceUpdate : public Owner {
public:
    struct Events {
        std::function<void(const std::string& asset, int percent)> progress;
        std::function<void()> done;  // all is up to date now
        std::function<void(const std::string& why)> failed;
    };
    explicit ResourceUpdate(Events events) : events(std::move(events)) {}

    bool start();  // false: there is no manifest to compare with, so nothing happens

private:
    void compare(const Value& remote);
    void fetchNext();
    void finish();

    Events events;
    Value local, remote;
    std::vector<std::string> missing;
    size_t asked = 0, kept = 0;
    bool ended = false;  // one file has failed
};
