#pragma once
#include <fstream>
#include <string>

// A sound of the content folder, as tools/synth writes it: 16 bits, one or two channels.
class WaveFile {
public:
    explicit WaveFile(const std::string& path);  // throws when it is anything else

    float Length() const { return float(_frames) / float(_rate); }  // seconds
    bool IsAtEnd() const { return _next == _frames; }
    void Seek(double seconds);
    void ReadInto(unsigned buffer, double seconds);  // of the device; no further than the end

private:
    std::ifstream _file;
    int _channels, _rate;
    long _frames, _next = 0;
};
