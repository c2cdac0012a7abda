// Bytes in other forms. Outside bytes are never trusted: decoders give nothing when they are broken or too much.
#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace codec {
std::string base64(std::string_view bytes);
std::optional<std::string> fromBase64(std::string_view text);  // line breaks and missing "=" are fine

std::string urlEncode(std::string_view text);  // all but letters, digits and "-_.~"
std::string urlDecode(std::string_view text);  // a stray "%" stays

std::string sha256(std::string_view bytes);  // as lowercase hexadecimal digits

std::string deflate(std::string_view bytes, bool asGzip = true);  // else as zlib
// gzip or zlib, told apart by itself
std::optional<std::string> inflate(std::string_view packed, size_t limit);
// The same piece by piece.
class Inflater {
public:
    explicit Inflater(size_t limit);
    ~Inflater();
    bool add(std::string_view packed, std::string& to);  // false when broken or beyond the limit
    bool whole() const;                                  // nothing is missing at the end

private:
    struct Stream;
    std::unique_ptr<Stream> stream;
};
}  // namespace codec

// Big-endian numbers and counted texts, written at the end and read from the front.
class ByteWriter {
public:
    ByteWriter& writeInt(int32_t number);
    ByteWriter& writeStringInt(std::string_view text);  // its length, then the text

    std::string bytes;
};

// Past the end it gives 0 and empty texts, and `broken` is set.
class ByteReader {
public:
    explicit ByteReader(std::string_view bytes) : left(bytes) {}
    int32_t readInt();
    std::string_view readStringInt();
    std::string_view readStringUShort();
    std::string_view readStringAll();

    std::string_view left;
    bool broken = false;

private:
    uint32_t number(size_t width);
    std::string_view take(size_t count);
};
