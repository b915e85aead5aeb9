// Makes one sound of the game from its recipe: synth RECIPE.json INSTRUMENTS.json OUTPUT_FOLDER
//
// A recipe says which instruments play which notes; an instrument is a few voices that sound together. The
// structs below are the whole language: their members are the names that the files use. A sound that would
// click, clip or stand out of its family is refused, so a bad recipe fails the build.
#include <algorithm>
#include <array>
#include <boost/describe.hpp>
#include <boost/json.hpp>
#include <boost/mp11.hpp>
#include <cmath>
#include <fstream>
#include <iostream>
#include <map>
#include <numbers>
#include <optional>
#include <random>
#include <sstream>

namespace {

constexpr double rate = 44100;  // samples a second
constexpr double tau = 2 * std::numbers::pi;
constexpr double peakLimit = 0.89;  // −1 dB below full scale
constexpr double barsInPhrase = 4;  // music is switched on and off by phrases

struct Voice {
    std::string wave = "sine";  // sine, triangle, saw, pluck, noise
    double pitch = 1;           // times the note's frequency: a partial of a struck bar, an octave
    double detune = 0;          // cents
    double level = 0;           // dB
    double pan = 0;             // −1 left to 1 right
    double attack = 0.002;      // seconds
    double decay = 0;           // seconds until it is 60 dB down; 0 holds the level
    double release = 0;         // seconds from the note's end to silence; 0 lets it ring out by its decay
    double fm = 0;              // how far a second sine bends the phase, for bell and tine sounds
    double fmPitch = 1;         // that sine's frequency, times the voice's
    double fmDecay = 0.2;       // seconds until the bending is 60 dB down
    double bend = 0;            // semitones away from the note at its start
    double bendTime = 0.1;      // seconds until the note is reached
    double vibrato = 0;         // cents
    std::string filter;         // low, high, band; empty for none
    double cutoff = 1000;       // Hz
    double cutoffEnd = 0;       // Hz, reached after `sweep`; 0 stays at the cutoff
    double sweep = 0.1;         // seconds
    double resonance = 0.7;
};
BOOST_DESCRIBE_STRUCT(Voice, (),
                      (wave, pitch, detune, level, pan, attack, decay, release, fm, fmPitch, fmDecay, bend,
                       bendTime, vibrato, filter, cutoff, cutoffEnd, sweep, resonance))

using Instruments = std::map<std::string, std::vector<Voice>>;

// Notes are words: "F#5", "D4+A4" together, "." for a rest, "-" to hold on. In music "|" ends a bar, the
// words of a bar share its time, and a number is a tone of the bar's chord, counted upwards from its root (4
// is often the octave).
struct Part {
    std::string play;                // the instrument
    std::vector<std::string> notes;  // lines; music begins again after the last bar
    double at = 0;                   // seconds
    double step = 0.1;               // seconds a word (not in music)
    double level = 0;                // dB
    double pan = 0;
    double octave = 4;          // of the chord's root, for numbers
    double echo = 0;            // seconds between echoes
    std::string phrases = "x";  // music: "x" plays and "-" is silent for four bars each, and so on again
};
BOOST_DESCRIBE_STRUCT(Part, (), (play, notes, at, step, level, pan, octave, echo, phrases))

struct Recipe {
    std::string kind;                 // see `kinds`
    double trim = 0;                  // dB louder or softer than its kind
    std::vector<double> variants{0};  // semitones: the game picks one of these at each play
    double room = 0.12;               // share of reverberation
    double roomTime = 0.5;            // seconds
    Instruments instruments;          // its own, beside the shared ones
    std::vector<Part> parts;
    double tempo = 0;  // music: beats a minute, four to a bar
    double bars = 0;
    double swing = 0;                 // how late the second half of a beat comes, as a share of the beat
    std::vector<std::string> chords;  // as notes: "D | Bm7 | G A"
};
BOOST_DESCRIBE_STRUCT(Recipe, (),
                      (kind, trim, variants, room, roomTime, instruments, parts, tempo, bars, swing, chords))

// Each kind has one loudness (LUFS), so that nothing jumps out: of an effect its loudest 0.2 s, of music the
// whole.
struct Kind {
    double loudness;
    double slowestAttack;  // seconds until a fifth of the peak
};
const std::map<std::string, Kind> kinds = {
    {"click", {-27, 0.005}},  // under a finger
    {"hit", {-34, 0.005}},    // balls, many a second
    {"action", {-19, 0.15}},  // something happened on the board or in the menu
    {"phrase", {-19, 0.03}},  // a few notes at a turning point
    {"music", {-24, 100}},
};

[[noreturn]] void Fail(const std::string& what) { throw std::runtime_error(what); }

// --- Reading ---

void Read(const boost::json::value& from, double& to) { to = from.to_number<double>(); }
void Read(const boost::json::value& from, std::string& to) { to = from.as_string(); }

template <class T>
void Read(const boost::json::value& from, std::vector<T>& to) {
    to.clear();
    if (!from.is_array()) return Read(from, to.emplace_back());
    for (auto& item : from.as_array()) Read(item, to.emplace_back());
}

template <class T>
void Read(const boost::json::value& from, std::map<std::string, T>& to) {
    for (auto& [name, value] : from.as_object()) Read(value, to[name]);
}

template <class T>
requires boost::describe::has_describe_members<T>::value void Read(const boost::json::value& from, T& to) {
    for (auto& [name, value] : from.as_object()) {
        bool known = false;
        boost::mp11::mp_for_each<boost::describe::describe_members<T, boost::describe::mod_public>>(
            [&](auto member) {
                if (name != member.name) return;
                Read(value, to.*member.pointer);
                known = true;
            });
        if (!known) Fail("unknown member \"" + std::string(name) + "\"");
    }
}

template <class T>
T Load(const std::string& path) {
    std::ifstream file(path);
    if (!file) Fail("cannot read " + path);
    std::stringstream text;
    text << file.rdbuf();
    boost::json::parse_options options;
    options.allow_comments = options.allow_trailing_commas = true;
    T loaded;
    Read(boost::json::parse(text.str(), {}, options), loaded);
    return loaded;
}

std::vector<std::string> Split(const std::string& text, char separator) {
    std::vector<std::string> words;
    std::stringstream stream(text);
    for (std::string word; std::getline(stream, word, separator);)
        if (separator != ' ' || !word.empty()) words.push_back(word);
    return words;
}

std::vector<std::string> Bars(const std::vector<std::string>& lines) {
    std::vector<std::string> bars;
    for (auto& line : lines)
        for (auto& bar : Split(line, '|')) bars.push_back(bar);
    return bars;
}

// --- Pitch: numbers of semitones, 69 is the A of 440 Hz ---

double Frequency(double semitone) { return 440 * std::exp2((semitone - 69) / 12); }
double Gain(double dB) { return std::pow(10, dB / 20); }

// Reads "F#" from the start of a word and leaves the rest.
int PitchClass(std::string& word) {
    static const std::map<char, int> classes = {{'C', 0}, {'D', 2}, {'E', 4}, {'F', 5},
                                                {'G', 7}, {'A', 9}, {'B', 11}};
    auto found = classes.find(word.empty() ? ' ' : word[0]);
    if (found == classes.end()) Fail("no note: " + word);
    int pitch = found->second;
    word.erase(0, 1);
    if (word.starts_with('#'))
        ++pitch, word.erase(0, 1);
    else if (word.starts_with('b'))
        --pitch, word.erase(0, 1);
    return pitch;
}

double ChordTone(std::string chord, int number, double octave) {
    static const std::map<std::string, std::vector<int>> tones = {
        {"", {0, 4, 7}},      {"m", {0, 3, 7}},        {"6", {0, 4, 7, 9}},
        {"7", {0, 4, 7, 10}}, {"maj7", {0, 4, 7, 11}}, {"m7", {0, 3, 7, 10}},
        {"sus4", {0, 5, 7}},  {"sus2", {0, 2, 7}},     {"add9", {0, 4, 7, 14}},
    };
    int root = PitchClass(chord);
    auto found = tones.find(chord);
    if (found == tones.end()) Fail("no chord: " + chord);
    int count = int(found->second.size()), index = number - 1;
    return 12 * (octave + 1) + root + found->second[index % count] + 12 * (index / count);
}

double Pitch(std::string word, const std::string& chord, double octave) {
    if (std::isdigit(word[0])) return ChordTone(chord, std::stoi(word), octave);
    int pitch = PitchClass(word);
    return pitch + 12 * (std::stoi(word) + 1);
}

// --- Sound ---

using Channel = std::vector<double>;
using Stereo = std::array<Channel, 2>;

// A state variable filter that stays stable while its cutoff moves (trapezoidal integration).
struct Filter {
    double low = 0, band = 0;

    double Run(double in, const std::string& type, double cutoff, double resonance) {
        double g = std::tan(std::numbers::pi * std::min(cutoff, rate * 0.45) / rate), k = 1 / resonance;
        double high = (in - (g + k) * band - low) / (1 + g * (g + k));
        double newBand = band + g * high, newLow = low + g * newBand;
        band = newBand + g * high;
        low = newLow + g * newBand;
        return type == "low" ? newLow : type == "high" ? high : newBand * k;
    }
};

// A string: a burst of noise that runs round and round and loses its highs on the way.
struct String {
    Channel line;
    size_t at = 0;
    double loss, tuning;
    double last = 0, lastSoft = 0, lastTuned = 0;

    String(double frequency, double decay, std::mt19937& noise) {
        double period = std::max(3.0, rate / frequency - 0.5);  // the averaging below delays by half a sample
        line.resize(size_t(period - 0.3));
        double rest = period - double(line.size());  // an all-pass filter delays by this part of a sample
        tuning = (1 - rest) / (1 + rest);
        loss = Gain(-60 / (frequency * decay));
        std::uniform_real_distribution<double> burst(-1, 1);
        double soft = 0, mean = 0;
        for (double& sample : line)
            mean += sample = soft += 0.35 * (burst(noise) - soft);  // a finger, no pick
        for (double& sample : line) sample -= mean / double(line.size());
    }

    double Next() {
        double out = line[at], soft = loss * 0.5 * (out + last);
        lastTuned = tuning * (soft - lastTuned) + lastSoft;
        lastSoft = soft;
        last = out;
        line[at] = lastTuned;
        at = (at + 1) % line.size();
        return out * 2;
    }
};

struct Note {
    double start, length;  // seconds
    double pitch;          // semitone
    double level;          // dB
    double pan;
};

// The bare sound of a voice, before its filter and its envelope.
struct Oscillator {
    const Voice& voice;
    double frequency;
    std::mt19937& noise;
    std::optional<String> string;
    double phase = 0, fmPhase = 0;

    Oscillator(const Voice& voice, double frequency, std::mt19937& noise)
        : voice(voice), frequency(frequency), noise(noise) {
        if (voice.wave == "pluck") string.emplace(frequency, voice.decay, noise);
    }

    double Next(double time) {
        if (string) return string->Next();
        if (voice.wave == "noise") return std::uniform_real_distribution<double>(-1, 1)(noise);

        constexpr double vibratoSpeed = 5.2;  // a second; it sets in within the first third of one
        double away = std::max(0.0, 1 - time / voice.bendTime);
        double wobble = std::sin(tau * vibratoSpeed * time) * std::min(1.0, time * 3);
        double semitones = voice.bend * away * away + voice.vibrato / 100 * wobble;
        double step = frequency * std::exp2(semitones / 12) / rate;
        phase += step;
        phase -= std::floor(phase);
        if (voice.wave == "triangle") return 1 - 4 * std::abs(phase - 0.5);
        if (voice.wave == "saw") return 2 * phase - 1 - Corner(step);
        if (voice.wave != "sine") Fail("no wave: " + voice.wave);
        fmPhase += step * voice.fmPitch;
        return std::sin(tau * phase + voice.fm * Gain(-60 * time / voice.fmDecay) * std::sin(tau * fmPhase));
    }

    // Rounds the saw's fall off over two samples, against aliasing.
    double Corner(double step) const {
        if (phase < step) return 2 * phase / step - phase * phase / step / step - 1;
        return phase > 1 - step ? std::pow((phase - 1) / step + 1, 2) : 0;
    }
};

// A half cosine between 0 and 1, so that nothing clicks.
double Ramp(double share) { return std::pow(std::sin(tau / 4 * std::clamp(share, 0.0, 1.0)), 2); }

void Play(const Voice& voice, const Note& note, std::mt19937& noise, Stereo& out) {
    if (voice.decay <= 0 && voice.release <= 0) Fail("a voice needs a decay or a release");
    double frequency = Frequency(note.pitch + voice.detune / 100) * voice.pitch;
    if (frequency > rate * 0.45 && voice.wave != "noise") return;  // a partial that nobody would hear
    double end = voice.attack + voice.decay * 1.1, release = end * 0.1;
    if (voice.release > 0) {
        release = voice.release;
        end = std::max(note.length, voice.attack) + release;
    }
    size_t first = size_t(note.start * rate), count = size_t(end * rate);
    if (first + count > out[0].size()) Fail("a note ends after the sound");
    double toRight = (std::clamp(note.pan + voice.pan, -1.0, 1.0) + 1) / 2 * tau / 4;
    double gain = Gain(note.level + voice.level);
    double left = gain * std::cos(toRight), right = gain * std::sin(toRight);

    Oscillator oscillator(voice, frequency, noise);
    Filter filters[2];  // one alone leaves much hiss
    for (size_t i = 0; i < count; ++i) {
        double time = double(i) / rate;
        double wave = oscillator.Next(time);
        if (!voice.filter.empty()) {
            double cutoff = voice.cutoff;
            if (voice.cutoffEnd > 0)
                cutoff *= std::pow(voice.cutoffEnd / voice.cutoff, std::min(1.0, time / voice.sweep));
            for (auto& filter : filters) wave = filter.Run(wave, voice.filter, cutoff, voice.resonance);
        }
        double level = Ramp(time / voice.attack) * Ramp((end - time) / release);
        if (voice.decay > 0 && voice.wave != "pluck")  // a string decays by itself
            level *= Gain(-60 * std::max(0.0, time - voice.attack) / voice.decay);
        out[0][first + i] += left * level * wave;
        out[1][first + i] += right * level * wave;
    }
}

void Echo(Stereo& sound, double delay) {
    constexpr double feedback = 0.33;
    size_t steps = size_t(delay * rate);
    Stereo wet = sound;  // each echo changes sides
    for (size_t i = steps; i < sound[0].size(); ++i)
        for (int side : {0, 1}) wet[side][i] += feedback * wet[1 - side][i - steps];
    sound = wet;
}

// A room: eight delay lines that feed each other (a Householder matrix keeps the energy) through soft walls.
void Reverberate(Stereo& sound, double share, double time) {
    constexpr std::array<size_t, 8> lengths = {1031, 1327, 1523, 1777, 2053, 2311, 2539, 2801};
    std::array<Channel, 8> lines;
    std::array<double, 8> soft{}, out{};
    for (int l = 0; l < 8; ++l) lines[l].resize(lengths[l]);
    for (size_t i = 0; i < sound[0].size(); ++i) {
        double sum = 0;
        for (int l = 0; l < 8; ++l) {
            soft[l] += 0.45 * (lines[l][i % lengths[l]] - soft[l]);
            out[l] = soft[l] * Gain(-60 * double(lengths[l]) / rate / time);
            sum += out[l];
        }
        double wet[2] = {0, 0};
        for (int l = 0; l < 8; ++l) {
            lines[l][i % lengths[l]] = sound[l % 2][i] + out[l] - sum / 4;
            wet[l % 2] += l / 2 % 2 ? -out[l] : out[l];
        }
        for (int side : {0, 1}) sound[side][i] += share * wet[side];
    }
}

// --- Music and effects ---

struct Sound {
    Stereo samples;
    bool music;
};

std::vector<Note> ReadNotes(const Recipe& recipe, const Part& part, double transpose, std::mt19937& feel) {
    std::vector<Note> notes;
    std::uniform_real_distribution<double> touch(-1, 1);  // nobody plays every note alike
    bool music = recipe.tempo > 0;
    double bar = music ? 240 / recipe.tempo : 0;
    auto lines = Bars(part.notes), chords = Bars(recipe.chords);
    size_t sounding = 0;  // how many of the last notes "-" makes longer
    for (int b = 0; b < (music ? recipe.bars : 1); ++b) {
        if (part.phrases[size_t(b / barsInPhrase) % part.phrases.size()] == '-') continue;
        auto words = Split(lines[b % lines.size()], ' ');
        auto barChords =
            chords.empty() ? std::vector<std::string>{""} : Split(chords[b % chords.size()], ' ');
        double step = music ? bar / double(words.size()) : part.step;
        for (size_t w = 0; w < words.size(); ++w) {
            if (words[w] == "-")
                for (size_t n = notes.size() - sounding; n < notes.size(); ++n) notes[n].length += step;
            if (words[w] == "." || words[w] == "-") {
                if (words[w] == ".") sounding = 0;
                continue;
            }
            double start = part.at + b * bar + double(w) * step, level = part.level;
            if (music) {
                double beat = double(w) * step / bar * 4, inBeat = beat - std::floor(beat + 1e-6);
                if (std::abs(inBeat - 0.5) < 1e-6) start += recipe.swing * bar / 4;
                if (inBeat > 1e-6) level -= 2;
                level += touch(feel);
                start += 0.004 * (1 + touch(feel));
            }
            auto chord = barChords[w * barChords.size() / words.size()];
            auto together = Split(words[w], '+');
            for (auto& word : together)
                notes.push_back({start, step, Pitch(word, chord, part.octave) + transpose, level, part.pan});
            sounding = together.size();
        }
    }
    return notes;
}

Sound Render(const Recipe& recipe, const Instruments& shared, double transpose) {
    constexpr double longestTail = 8;  // seconds: the longest note, its echoes and the room
    std::mt19937 random(1);
    bool music = recipe.tempo > 0;
    double length = music ? recipe.bars * 240 / recipe.tempo : 4;
    Sound sound{{}, music};
    for (auto& side : sound.samples) side.resize(size_t((length + longestTail) * rate));
    for (auto& part : recipe.parts) {
        auto& instruments = recipe.instruments.contains(part.play) ? recipe.instruments : shared;
        auto found = instruments.find(part.play);
        if (found == instruments.end()) Fail("no instrument: " + part.play);
        Stereo own;
        for (auto& side : own) side.resize(sound.samples[0].size());
        for (auto& note : ReadNotes(recipe, part, transpose, random))
            for (auto& voice : found->second) Play(voice, note, random, own);
        if (part.echo > 0) Echo(own, part.echo);
        for (int side : {0, 1})
            for (size_t i = 0; i < own[side].size(); ++i) sound.samples[side][i] += own[side][i];
    }
    Reverberate(sound.samples, recipe.room, recipe.roomTime);
    for (auto& side : sound.samples) {  // nothing that only moves the speaker
        Filter filter;
        for (double& sample : side) sample = filter.Run(sample, "high", 35, 0.7);
    }
    if (music) {
        // What rings on after the last bar sounds in the first one, as if it had always been playing.
        size_t loop = size_t(std::lround(length * rate));
        for (auto& side : sound.samples) {
            for (size_t i = loop; i < side.size(); ++i) side[i % loop] += side[i];
            side.resize(loop);
        }
    } else {  // one channel, cut where it can no longer be heard
        auto& [left, right] = sound.samples;
        double peak = 0;
        for (size_t i = 0; i < left.size(); ++i) peak = std::max(peak, std::abs(left[i] += right[i]));
        size_t end = left.size();
        while (end > 0 && std::abs(left[end - 1]) < peak * Gain(-48)) --end;
        size_t fade = std::min(end, size_t(0.02 * rate) + end / 10);
        for (size_t i = 0; i < fade; ++i) left[end - 1 - i] *= Ramp(double(i) / double(fade));
        left.resize(end);
        right.clear();
    }
    return sound;
}

// How loud people find it: energy after the two filters of ITU-R BS.1770, which stand for head and ear.
double Loudness(const Sound& sound) {
    struct Biquad {
        double b0, b1, b2, a1, a2, x1 = 0, x2 = 0, y1 = 0, y2 = 0;
        double Run(double x) {
            double y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
            x2 = x1, x1 = x, y2 = y1, y1 = y;
            return y;
        }
    };
    size_t count = sound.samples[0].size(), window = sound.music ? count : size_t(0.2 * rate);
    std::vector<double> energy(count + 1);
    for (auto& side : sound.samples) {
        if (side.empty()) continue;
        double k = std::tan(std::numbers::pi * 1681.97 / rate), q = 0.70718, high = Gain(3.99984),
               band = std::pow(high, 0.49967);
        double a0 = 1 + k / q + k * k;
        Biquad head{(high + band * k / q + k * k) / a0, 2 * (k * k - high) / a0,
                    (high - band * k / q + k * k) / a0, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
        k = std::tan(std::numbers::pi * 38.1355 / rate), q = 0.50033, a0 = 1 + k / q + k * k;
        Biquad ear{1, -2, 1, 2 * (k * k - 1) / a0, (1 - k / q + k * k) / a0};
        for (size_t i = 0; i < count; ++i) energy[i + 1] += std::pow(ear.Run(head.Run(side[i])), 2);
    }
    double sum = 0, loudest = 0;
    for (size_t i = 1; i <= count; ++i) {
        sum += energy[i] - (i > window ? energy[i - window] : 0);
        loudest = std::max(loudest, sum);
    }
    return -0.691 + 10 * std::log10(loudest / double(window));
}

double Peak(const Channel& samples) {
    double peak = 0;
    for (double sample : samples) peak = std::max(peak, std::abs(sample));
    return peak;
}

void Level(Sound& sound, const Recipe& recipe) {
    auto kind = kinds.find(recipe.kind);
    if (kind == kinds.end()) Fail("no kind: " + recipe.kind);
    double loudness = Loudness(sound);
    if (!std::isfinite(loudness)) Fail("silence");
    double gain = Gain(kind->second.loudness + recipe.trim - loudness);
    for (auto& side : sound.samples) {
        for (double& sample : side) sample *= gain;
        if (double peak = Peak(side); peak > peakLimit)
            Fail("would clip by " + std::to_string(20 * std::log10(peak / peakLimit)) +
                 " dB: too short a peak for its loudness");
    }
    auto& samples = sound.samples[0];
    double heard = Peak(samples) / 5;
    auto risen =
        std::find_if(samples.begin(), samples.end(), [&](double s) { return std::abs(s) >= heard; }) -
        samples.begin();
    if (double(risen) / rate > kind->second.slowestAttack)
        Fail("begins too slowly: " + std::to_string(double(risen) / rate) + " s");
    if (sound.music) {  // The step over the seam must be one that the music makes elsewhere too.
        double largest = 0;
        for (size_t i = 1; i < 4410; ++i) largest = std::max(largest, std::abs(samples[i] - samples[i - 1]));
        if (std::abs(samples.front() - samples.back()) > largest * 1.5) Fail("clicks where the loop closes");
    }
}

void Write(const Sound& sound, const std::string& path) {
    uint16_t channels = sound.music ? 2 : 1;
    uint32_t frames = uint32_t(sound.samples[0].size()), bytes = frames * channels * 2;
    std::string file;
    auto put = [&](auto... values) {
        (file.append(reinterpret_cast<const char*>(&values), sizeof values), ...);
    };
    file += "RIFF", put(36 + bytes), file += "WAVEfmt ";
    put(uint32_t(16), uint16_t(1), channels, uint32_t(rate), uint32_t(rate) * channels * 2,
        uint16_t(channels * 2), uint16_t(16));
    file += "data", put(bytes);
    for (uint32_t i = 0; i < frames; ++i)
        for (int side = 0; side < channels; ++side) put(int16_t(std::lround(sound.samples[side][i] * 32767)));
    std::ofstream out(path, std::ios::binary);
    if (!out.write(file.data(), std::streamsize(file.size())).flush()) Fail("cannot write " + path);
}

}  // namespace

int main(int count, char** arguments) {
    if (count != 4) return std::cerr << "synth RECIPE.json INSTRUMENTS.json OUTPUT_FOLDER\n", 2;
    std::string recipePath = arguments[1], folder = arguments[3];
    try {
        auto recipe = Load<Recipe>(recipePath);
        auto shared = Load<Instruments>(arguments[2]);
        std::string name = recipePath.substr(recipePath.rfind('/') + 1);
        name.resize(name.rfind('.'));
        for (size_t v = 0; v < recipe.variants.size(); ++v) {
            Sound sound = Render(recipe, shared, recipe.variants[v]);
            Level(sound, recipe);
            Write(sound, folder + "/" + name + (v == 0 ? "" : "_" + std::to_string(v + 1)) + ".wav");
        }
    } catch (const std::exception& error) {
        std::cerr << recipePath << ": " << error.what() << "\n";
        return 1;
    }
}
