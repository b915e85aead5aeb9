/*
 * Packs and unpacks whole strings in memory with zlib; input that can't be unpacked gives an empty
 * optional instead of an exception.
 */
#include "engine/codec/zlib.h"
#include <zlib.h>
#include <new>

std::string Deflate(std::string_view bytes) {
    // The upper limit for any input of this size; compress then puts the true length in its place.
    uLongf length = compressBound(bytes.size());
    std::string stream(length, 0);
    auto* from = reinterpret_cast<const Bytef*>(bytes.data());
    if (compress(reinterpret_cast<Bytef*>(stream.data()), &length, from, bytes.size()) != Z_OK)
        throw std::bad_alloc();  // the only way to fail
    stream.resize(length);
    return stream;
}

std::optional<std::string> Inflate(std::string_view bytes) {
    z_stream stream{};
    if (inflateInit(&stream) != Z_OK) throw std::bad_alloc();
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = uInt(bytes.size());

    std::string content;
    Bytef buffer[16384];
    int result = Z_OK;
    while (result == Z_OK) {
        stream.next_out = buffer;
        stream.avail_out = sizeof buffer;
        result = inflate(&stream, Z_NO_FLUSH);  // no progress is an error too, so a cut stream ends the loop
        // The last round counts too: 40000 bytes come as 16384, 16384 and 7232.
        content.append(reinterpret_cast<char*>(buffer), sizeof buffer - stream.avail_out);
    }
    inflateEnd(&stream);
    if (result != Z_STREAM_END) return {};
    return content;
}
