/*
 * Packs commands into frames that begin with their length, and cuts the received stream back into
 * frames. FrameReader::read() gathers bytes in left, hands on each whole frame and keeps an
 * unfinished tail for the next call.
 */
#include "link/frames.h"

#include "engine/codec.h"
#include "engine/log.h"

std::string writeFrame(int command, const Value& body) {
    ByteWriter rest, frame;
    rest.writeInt(command).writeStringInt(codec::urlEncode(body.json()));
    frame.writeStringInt(rest.bytes);
    return frame.bytes;
}

bool FrameReader::read(std::string_view bytes, const std::function<void(const Frame&)>& take) {
    constexpr int32_t LARGEST = 16 << 20;
    left += bytes;
    size_t at = 0;
    while (left.size() - at > 4) {
        ByteReader reader(std::string_view(left).substr(at));
        int32_t length = reader.readInt();
        // Command, feedback and the length of the text take 4 bytes each, so 12 is the least.
        // After a wrong length no later frame can be found, hence false.
        if (length < 12 || length > LARGEST) {
            log("A push frame says it is {} bytes long", length);
            return false;
        }
        if (reader.left.size() < size_t(length)) break;
        reader.left = reader.left.substr(0, size_t(length));
        at += 4 + size_t(length);

        Frame frame;
        frame.command = reader.readInt();
        frame.feedback = reader.readInt();
        std::string text = codec::urlDecode(reader.readStringInt());
        frame.body = text.empty() ? Value::map({}) : Value::parse(text, LONGEST_LIST);
        if (reader.broken || !frame.body) log("The push frame {} can't be read ({} bytes)", frame.command, length);
        else guarded("a push frame", [&] { take(frame); });  // else it would come again with the next one
    }
    left.erase(0, at);
    return true;
}
