#pragma once

#include "platform/value/Value.h"

// Reads 16-bit stereo samples out of an encoded sound. Belongs to one thread at a time.
class SoundReader {
public:
    explicit SoundReader(std::shared_ptr<const Bytes> file);
    ~SoundReader();
    SoundReader(const SoundReader&) = delete;
    SoundReader& operator=(const SoundReader&) = delete;

    bool isOpen() const { return m_handle != nullptr; }
    int rate() const { return m_rate; } // Frames a second; a frame is a left and a right sample.
    int64_t frames() const { return m_frames; }

    void seek(int64_t frame);
    size_t read(std::span<int16_t> samples); // Frames read; fewer than asked for only at the end.

private:
    friend struct MemoryFile;

    std::shared_ptr<const Bytes> m_file;
    size_t m_position = 0;
    void* m_handle = nullptr;
    int m_rate = 0;
    int m_channels = 0;
    int64_t m_frames = 0;
    std::vector<float> m_decoded;
};

struct SoundFile {
    std::shared_ptr<const Bytes> content;
    double lengthMs = 0;
};
