#pragma once
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

struct z_stream_s;

enum class Compression { Usual = 6, Strongest = 9 };

// Makes a zlib stream out of pieces that come one after the other.
class Deflater {
public:
    explicit Deflater(Compression level = Compression::Usual);
    void Add(std::string_view bytes) { Run(bytes, false); }
    std::string Finish();  // once, after the last piece

private:
    std::unique_ptr<z_stream_s, void (*)(z_stream_s*)> _stream;
    std::string _output;
    void Run(std::string_view bytes, bool isEnd);
};

std::string Deflate(std::string_view bytes, Compression level = Compression::Usual);
// None when it isn't a complete zlib stream, or holds more than so many bytes.
std::optional<std::string> Inflate(std::string_view bytes, size_t largest = SIZE_MAX);
