/*
 * Keeps a channel's queue filled from a wave file. Start empties the queue and opens the file at
 * the wanted second; Feed then collects the pieces that were played, refills them and queues them
 * again, so it must come often enough that the 1.25 seconds in five pieces don't run out.
 */
#include "engine/audio/audio_stream.h"
#include <AL/al.h>
#include <array>
#include <map>
#include <optional>
#include <vector>
#include "engine/audio/audio_clip.h"
#include "engine/audio/wave_file.h"
#include "engine/scenes/resources.h"

namespace {
constexpr double pieceLength = 0.25;  // seconds
constexpr int pieces = 5;

struct Stream {
    std::array<ALuint, pieces> buffers{};
    std::vector<ALuint> spare;  // not in the channel's queue
    std::optional<WaveFile> file;
};
std::map<unsigned, Stream> streams;  // by channel

int Ask(unsigned channel, ALenum what) {
    ALint value = 0;
    alGetSourcei(channel, what, &value);
    return value;
}
}  // namespace

void AudioStream::Start(unsigned channel, const AudioClip& clip, double seconds) {
    alSourceStop(channel);
    alSourcei(channel, AL_BUFFER, 0);
    alSourceRewind(channel);
    Stream& stream = streams[channel];
    // OpenAL never gives out 0 as a buffer's name, so 0 means that this channel has none yet.
    if (!stream.buffers[0]) alGenBuffers(pieces, stream.buffers.data());
    stream.spare.assign(stream.buffers.begin(), stream.buffers.end());
    stream.file.emplace(Resources::PathOf("sounds", clip.name, ".wav")).Seek(seconds);
}

void AudioStream::Feed(unsigned channel, bool loops) {
    Stream& stream = streams[channel];
    // Asked first: a channel that runs dry after this would otherwise play its old pieces again.
    const bool isPlaying = Ask(channel, AL_SOURCE_STATE) == AL_PLAYING;
    for (int played = Ask(channel, AL_BUFFERS_PROCESSED); played > 0; --played)
        alSourceUnqueueBuffers(channel, 1, &stream.spare.emplace_back());
    for (; stream.file && !stream.spare.empty(); stream.spare.pop_back()) {
        // Without looping the spare pieces stay unused, and the channel stops once its queue is
        // played.
        if (stream.file->IsAtEnd() && !loops) break;
        if (stream.file->IsAtEnd()) stream.file->Seek(0);
        stream.file->ReadInto(stream.spare.back(), pieceLength);
        alSourceQueueBuffers(channel, 1, &stream.spare.back());
    }
    // Starts a fresh channel, and one that ran dry, once something is queued.
    if (!isPlaying && Ask(channel, AL_BUFFERS_QUEUED) > 0) alSourcePlay(channel);
}

void AudioStream::Forget() {
    for (auto& [channel, stream] : streams) alDeleteBuffers(pieces, stream.buffers.data());
    streams.clear();
}
