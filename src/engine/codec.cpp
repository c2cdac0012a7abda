/*
 * Turns bytes into text and back, packs and unpacks them, and writes and reads numbers and strings
 * in a binary form. The decoders report bad input by an empty optional, by false or by a mark that
 * stays set, except urlDecode, which passes broken escapes through. Inflater keeps its zlib state
 * between calls so that data can arrive in pieces; inflate runs the same path for data that is
 * there at once.
 */
#include "engine/codec.h"

#include <glib.h>
#include <zlib.h>

static constexpr std::string_view SIGNS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

std::string codec::base64(std::string_view bytes) {
    std::string text;
    text.reserve((bytes.size() + 2) / 3 * 4);
    for (size_t i = 0; i < bytes.size(); i += 3) {
        uint32_t three = 0;
        // Missing bytes count as 0. "M" becomes 4D 00 00 and so "TQAA", whose last two signs are
        // then overwritten to give "TQ==".
        for (size_t k = i; k < i + 3; ++k) three = three << 8 | (k < bytes.size() ? uint8_t(bytes[k]) : 0);
        for (int shift = 18; shift >= 0; shift -= 6) text += SIGNS[three >> shift & 63];
    }
    // Runs twice for one byte over, once for two, and not at all when the length is a multiple of
    // 3.
    for (size_t over = bytes.size() % 3; over && over < 3; ++over) text[text.size() - 3 + over] = '=';
    return text;
}

std::optional<std::string> codec::fromBase64(std::string_view text) {
    std::string bytes;
    bytes.reserve(text.size() / 4 * 3);
    uint32_t held = 0;
    int bits = 0;
    size_t signs = 0;
    bool padding = false;
    for (char c : text) {
        if (c == '\n' || c == '\r') continue;
        if (c == '=') {
            padding = true;
            continue;
        }
        size_t sign = SIGNS.find(c);
        // A sign after "=" is refused, so two encoded texts strung together fail if the first is
        // padded.
        if (sign == SIGNS.npos || padding) return {};
        ++signs;
        held = held << 6 | uint32_t(sign);
        // bits counts what is held and not yet written: two signs make 12, of which 8 leave as a
        // byte and 4 remain. Older bits may run out at the top of held, as they have been written
        // already.
        if ((bits += 6) >= 8) bytes += char(held >> (bits -= 8));
    }
    // A single sign over carries 6 bits, too few for a byte. Two or three are fine even without
    // padding: "TQ" gives "M".
    if (signs % 4 == 1) return {};
    return bytes;
}

std::string codec::urlEncode(std::string_view text) {
    std::string encoded;
    encoded.reserve(text.size() * 2);
    // Works byte by byte, so a letter of several bytes in UTF-8 gets several escapes: "é" becomes
    // %C3%A9. The cast below matters because char can be negative.
    for (char c : text) {
        if (g_ascii_isalnum(c) || c == '-' || c == '_' || c == '.' || c == '~') {
            encoded += c;
        } else {
            constexpr auto DIGITS = "0123456789ABCDEF";
            encoded += {'%', DIGITS[uint8_t(c) >> 4], DIGITS[uint8_t(c) & 15]};
        }
    }
    return encoded;
}

std::string codec::urlDecode(std::string_view text) {
    std::string decoded;
    decoded.reserve(text.size());
    for (size_t i = 0; i < text.size(); ++i) {
        // A percent sign without two hex digits after it stays as it is, so "100%" comes through
        // unchanged.
        if (text[i] == '%' && i + 2 < text.size() && g_ascii_isxdigit(text[i + 1]) && g_ascii_isxdigit(text[i + 2])) {
            decoded += char(g_ascii_xdigit_value(text[i + 1]) << 4 | g_ascii_xdigit_value(text[i + 2]));
            i += 2;
        } else {
            // A plus means a space here. Text from urlEncode still survives, as that writes a plus
            // as %2B and a space as %20.
            decoded += text[i] == '+' ? ' ' : text[i];
        }
    }
    return decoded;
}

std::string codec::sha256(std::string_view bytes) {
    auto* data = reinterpret_cast<const guchar*>(bytes.data());
    // GLib returns lower-case hex digits in memory of its own, which is copied and then freed with
    // g_free.
    char* text = g_compute_checksum_for_data(G_CHECKSUM_SHA256, data, bytes.size());
    std::string digest = text;
    g_free(text);
    return digest;
}

struct codec::Inflater::Stream {
    z_stream zlib{};
    size_t limit = 0;
    bool started = false, ended = false;
};

codec::Inflater::Inflater(size_t limit) : stream(std::make_unique<Stream>()) {
    stream->limit = limit;
    inflateInit2(&stream->zlib, 15 + 32);  // 32: gzip or zlib by the first bytes
}

std::string codec::deflate(std::string_view bytes, bool asGzip) {
    z_stream zlib{};
    deflateInit2(&zlib, Z_BEST_SPEED, Z_DEFLATED, asGzip ? 15 + 16 : 15, 8, Z_DEFAULT_STRATEGY);
    // deflateBound gives the largest size the result can have, so a single call with Z_FINISH is
    // enough. The string is cut to the true length afterwards.
    std::string packed(deflateBound(&zlib, bytes.size()), '\0');
    zlib.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    zlib.avail_in = uInt(bytes.size());
    zlib.next_out = reinterpret_cast<Bytef*>(packed.data());
    zlib.avail_out = uInt(packed.size());
    ::deflate(&zlib, Z_FINISH);
    packed.resize(zlib.total_out);
    deflateEnd(&zlib);
    return packed;
}

codec::Inflater::~Inflater() { inflateEnd(&stream->zlib); }

// Appends to what is already in the string, and the limit applies to that whole length. After
// false, the pieces unpacked before the failure remain in it.
bool codec::Inflater::add(std::string_view packed, std::string& to) {
    z_stream& zlib = stream->zlib;
    stream->started |= !packed.empty();
    zlib.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(packed.data()));
    zlib.avail_in = uInt(packed.size());
    char piece[32 << 10];
    // A full piece can mean that zlib holds more output, so the loop goes on even when the input
    // is used up. 40000 bytes take two rounds: 32768 and 7232.
    do {
        // The end may also have been reached in an earlier call; the reset leaves the input where
        // it is and starts on the next part.
        if (stream->ended && zlib.avail_in) inflateReset(&zlib);  // packed in several parts
        zlib.next_out = reinterpret_cast<Bytef*>(piece);
        zlib.avail_out = sizeof(piece);
        int result = ::inflate(&zlib, Z_NO_FLUSH);
        // Z_BUF_ERROR only says that no progress was possible, for instance without input, and
        // more can follow.
        if (result != Z_OK && result != Z_STREAM_END && result != Z_BUF_ERROR) return false;
        stream->ended = result == Z_STREAM_END;
        size_t count = sizeof(piece) - zlib.avail_out;
        if (to.size() + count > stream->limit) return false;
        to.append(piece, count);
    } while (zlib.avail_in || !zlib.avail_out);
    return true;
}

// Input that never began counts as whole, which is why inflate has to refuse an empty one itself.
bool codec::Inflater::whole() const { return stream->ended || !stream->started; }

std::optional<std::string> codec::inflate(std::string_view packed, size_t limit) {
    Inflater inflater(limit);
    std::string bytes;
    if (packed.empty() || !inflater.add(packed, bytes) || !inflater.whole()) return {};
    return bytes;
}

ByteWriter& ByteWriter::writeInt(int32_t number) {
    // The highest byte goes first: 258 is written as 00 00 01 02. The cast makes the shift work on
    // plain bits for negative numbers too.
    for (int shift = 24; shift >= 0; shift -= 8) bytes += char(uint32_t(number) >> shift);
    return *this;
}

ByteWriter& ByteWriter::writeStringInt(std::string_view text) {
    writeInt(int32_t(text.size()));
    bytes += text;
    return *this;
}

// The result is a view into the input and lives no longer than that. Asking for too much drops the
// rest, so later reads of any length fail too and one look at broken at the end is enough.
std::string_view ByteReader::take(size_t count) {
    if (count > left.size()) {
        broken = true;
        left = {};
        return {};
    }
    std::string_view taken = left.substr(0, count);
    left.remove_prefix(count);
    return taken;
}

uint32_t ByteReader::number(size_t width) {
    uint32_t number = 0;
    // A read that fails yields no bytes and so the number 0. The cast keeps bytes from 80 up from
    // spreading their sign over the rest.
    for (char byte : take(width)) number = number << 8 | uint8_t(byte);
    return number;
}

int32_t ByteReader::readInt() { return int32_t(number(4)); }
// The length is taken as unsigned, so FF FF FF FF is over four billion and not -1, and take
// refuses it unless that much is there.
std::string_view ByteReader::readStringInt() { return take(number(4)); }
std::string_view ByteReader::readStringUShort() { return take(number(2)); }
std::string_view ByteReader::readStringAll() { return take(left.size()); }
