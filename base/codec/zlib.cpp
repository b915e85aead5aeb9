/*
 * Compresses and expands zlib streams by way of a fixed buffer on the stack. A Deflater gathers
 * the output of its pieces in one string until Finish closes the stream and hands the string over;
 * Deflate does this for a single piece. Inflate expands a whole stream and gives up once the
 * content outgrows the caller's limit.
 */
#include "base/codec/zlib.h"
#include <zlib.h>
#include <new>

Deflater::Deflater(Compression level)
    : _stream(new z_stream{}, [](z_stream* stream) {
          // zlib's state points back at its z_stream, so the stream stays at one heap address even
          // when the Deflater is moved.
          deflateEnd(stream);
          delete stream;
      }) {
    if (deflateInit(_stream.get(), int(level)) != Z_OK) throw std::bad_alloc();
}

void Deflater::Run(std::string_view bytes, bool isEnd) {
    _stream->next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    _stream->avail_in = uInt(bytes.size());
    Bytef buffer[16384];
    // A full buffer may mean that more output waits, so the loop ends with the first one that has
    // room left.
    do {
        _stream->next_out = buffer;
        _stream->avail_out = sizeof buffer;
        deflate(_stream.get(), isEnd ? Z_FINISH : Z_NO_FLUSH);
        _output.append(reinterpret_cast<char*>(buffer), sizeof buffer - _stream->avail_out);
    } while (_stream->avail_out == 0);
}

std::string Deflater::Finish() {
    Run({}, true);
    return std::move(_output);
}

std::string Deflate(std::string_view bytes, Compression level) {
    Deflater deflater(level);
    deflater.Add(bytes);
    return deflater.Finish();
}

std::optional<std::string> Inflate(std::string_view bytes, size_t largest) {
    z_stream stream{};
    if (inflateInit(&stream) != Z_OK) throw std::bad_alloc();
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = uInt(bytes.size());

    std::string content;
    Bytef buffer[16384];
    int result = Z_OK;
    // The limit is tested between rounds, so the content can pass it by at most one buffer, 16384
    // bytes.
    while (result == Z_OK && content.size() <= largest) {
        stream.next_out = buffer;
        stream.avail_out = sizeof buffer;
        result = inflate(&stream, Z_NO_FLUSH);  // no progress is an error too, so a cut stream ends the loop
        content.append(reinterpret_cast<char*>(buffer), sizeof buffer - stream.avail_out);
    }
    inflateEnd(&stream);
    if (result != Z_STREAM_END || content.size() > largest) return {};
    return content;
}
