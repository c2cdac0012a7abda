// The frames of the push channel: big-endian integers and URL-encoded JSON, each led by its length.
#pragma once
#include "engine/value.h"

#include <functional>
#include <string>

constexpr size_t LONGEST_LIST = 2000;  // of records, in what the server says: more would choke the screens

std::string writeFrame(int command, const Value& body);

struct Frame {
    int command = 0;
    int feedback = 0;  // 1000, or the id of the text that says what failed
    Value body;
};

// Frames may come in pieces, or several at once.
class FrameReader {
public:
    // False once the stream makes no sense any more; the connection is of no use then.
    bool read(std::string_view bytes, const std::function<void(const Frame&)>& take);
    void clear() { left.clear(); }

private:
    std::string left;
};
