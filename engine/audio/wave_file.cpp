/*
 * Checks the header once, when the file is opened, and from then on counts in frames, one sample
 * for each channel. ReadInto copies the next stretch into an OpenAL buffer and moves on behind it.
 */
#include "engine/audio/wave_file.h"
#include <AL/al.h>
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <filesystem>
#include <stdexcept>
#include <string_view>
#include <vector>

namespace {
struct Header {
    char riff[4];
    uint32_t size;
    char kind[8];
    uint32_t formatSize;
    uint16_t encoding, channels;
    uint32_t rate, bytesPerSecond;
    uint16_t bytesPerFrame, bits;
    char data[4];
    uint32_t bytes;
};
// The header is read straight into the struct, so padding would shift its fields.
static_assert(sizeof(Header) == 44);
}  // namespace

WaveFile::WaveFile(const std::string& path) : _file(path, std::ios::binary) {
    Header header{};
    _file.read(reinterpret_cast<char*>(&header), sizeof header);
    // Once 44 bytes have been read, the file can't be smaller than that, so the subtraction
    // doesn't wrap.
    if (!_file || std::string_view(header.kind, 8) != "WAVEfmt " ||
        std::string_view(header.data, 4) != "data" ||
        header.bytes > std::filesystem::file_size(path) - sizeof header)
        throw std::runtime_error("it is no whole, plain wave file");
    _channels = header.channels;
    _rate = int(header.rate);
    if (header.bits != 16 || _channels < 1 || _channels > 2 || _rate <= 0 || header.bytes < 4)
        throw std::runtime_error("it has not 16 bits and one or two channels");
    // 176400 bytes in two channels make 44100 frames.
    _frames = header.bytes / (2 * _channels);
}

void WaveFile::Seek(double seconds) { _next = std::clamp(std::lround(seconds * _rate), 0L, _frames); }

void WaveFile::ReadInto(unsigned buffer, double seconds) {
    // Rounded up: a quarter of a second at 22050 frames a second is 5513.
    const long count = std::min(long(std::ceil(seconds * _rate)), _frames - _next), frameSize = 2 * _channels;
    std::vector<char> samples(size_t(count * frameSize));
    _file.seekg(long(sizeof(Header)) + _next * frameSize).read(samples.data(), count * frameSize);
    _next += count;
    alBufferData(buffer, _channels == 1 ? AL_FORMAT_MONO16 : AL_FORMAT_STEREO16, samples.data(),
                 ALsizei(samples.size()), _rate);
}
