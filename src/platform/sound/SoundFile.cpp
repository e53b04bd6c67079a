/*
 * Decodes sound files held in memory with libsndfile and gives 16-bit stereo. The library reaches
 * the bytes through the callbacks of MemoryFile, which share the position kept in the SoundReader.
 * A reader that can't use its file has a null m_handle; seek() and read() pass the handle on
 * unchecked, so they need one that opened. readSoundFile opens a reader just to test the bytes and
 * learn their length, and keeps them encoded.
 */
#include "platform/sound/SoundFile.h"

#include "platform/sound/Sound.h"

#include <sndfile.h>

namespace {

constexpr int kMostChannels = 8;

}

// The library's view of the bytes.
struct MemoryFile {
    static SoundReader& reader(void* user) { return *static_cast<SoundReader*>(user); }

    static sf_count_t length(void* user) { return static_cast<sf_count_t>(reader(user).m_file->size()); }

    static sf_count_t seek(sf_count_t offset, int whence, void* user)
    {
        SoundReader& file = reader(user);
        const sf_count_t base = whence == SEEK_SET ? 0
            : whence == SEEK_CUR                   ? static_cast<sf_count_t>(file.m_position)
                                                   : length(user);
        // Held within the file, as read() subtracts the position from the size without a sign.
        file.m_position = static_cast<size_t>(std::clamp<sf_count_t>(base + offset, 0, length(user)));
        return tell(user);
    }

    static sf_count_t read(void* target, sf_count_t count, void* user)
    {
        SoundReader& file = reader(user);
        // At the end of the bytes this is 0, which tells the library that the file is over.
        const size_t part = std::min(static_cast<size_t>(count), file.m_file->size() - file.m_position);
        std::copy_n(file.m_file->data() + file.m_position, part, static_cast<uint8_t*>(target));
        file.m_position += part;
        return static_cast<sf_count_t>(part);
    }

    static sf_count_t write(const void*, sf_count_t, void*) { return 0; }
    static sf_count_t tell(void* user) { return static_cast<sf_count_t>(reader(user).m_position); }
};

SoundReader::SoundReader(std::shared_ptr<const Bytes> file)
    : m_file(std::move(file))
{
    SF_VIRTUAL_IO access { &MemoryFile::length, &MemoryFile::seek, &MemoryFile::read, &MemoryFile::write,
        &MemoryFile::tell };
    SF_INFO info {};
    // The library hands `this` back to each callback, so the reader must stay at its address while
    // the handle is open.
    m_handle = sf_open_virtual(&access, SFM_READ, &info, this);
    if (!m_handle)
        return;
    m_rate = info.samplerate;
    m_channels = info.channels;
    m_frames = info.frames;
    // readSoundFile divides by the rate, and read() needs at least one channel. Clearing the
    // handle marks the reader as not open and keeps the destructor from closing it twice.
    if (m_rate <= 0 || m_frames <= 0 || m_channels < 1 || m_channels > kMostChannels) {
        sf_close(static_cast<SNDFILE*>(m_handle));
        m_handle = nullptr;
    }
}

SoundReader::~SoundReader()
{
    if (m_handle)
        sf_close(static_cast<SNDFILE*>(m_handle));
}

void SoundReader::seek(int64_t frame) { sf_seek(static_cast<SNDFILE*>(m_handle), frame, SEEK_SET); }

// Returns frames, not samples: room for 2048 samples takes up to 1024 frames. Where the file gives
// fewer, the rest of `samples` is left as it was.
size_t SoundReader::read(std::span<int16_t> samples)
{
    const size_t wanted = samples.size() / 2;
    m_decoded.resize(wanted * static_cast<size_t>(m_channels));
    const sf_count_t got
        = sf_readf_float(static_cast<SNDFILE*>(m_handle), m_decoded.data(), static_cast<sf_count_t>(wanted));
    const size_t frames = got > 0 ? static_cast<size_t>(got) : 0;
    // Mono goes to both sides, as a mono source plays softer than a stereo one. Of more channels the first
    // two count.
    const size_t right = m_channels > 1 ? 1 : 0;
    for (size_t frame = 0; frame < frames; ++frame) {
        const float* const decoded = m_decoded.data() + frame * static_cast<size_t>(m_channels);
        // For mono `right` is 0, so both sides read channel 0; otherwise they read 0 and 1. Values
        // are clamped before scaling, so 1.2 becomes 32767 instead of overflowing.
        for (size_t side = 0; side < 2; ++side)
            samples[frame * 2 + side]
                = static_cast<int16_t>(std::lrint(std::clamp(decoded[side * right], -1.f, 1.f) * 32767));
    }
    return frames;
}

std::shared_ptr<const SoundFile> readSoundFile(Bytes file)
{
    auto content = std::make_shared<const Bytes>(std::move(file));
    const SoundReader reader(content);
    if (!reader.isOpen())
        return {};
    // The reader has its own share of the bytes, so `content` can be moved away while the reader
    // is still asked. 132300 frames at 44100 a second make 3000 ms.
    return std::make_shared<const SoundFile>(
        SoundFile { std::move(content), static_cast<double>(reader.frames()) * 1000 / reader.rate() });
}
