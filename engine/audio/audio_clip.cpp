#include "engine/audio/audio_clip.h"

#include <algorithm>
#include <cstring>
#include <sndfile.h>

#include "engine/core/log.h"

namespace engine {

namespace {

// A quarter of an hour. A small file can claim, and hold, far more than that.
constexpr size_t most_seconds = 900;
constexpr int most_rate = 192000;

// The file as the library wants to read it.
struct Reader {
    ByteView file;
    sf_count_t place = 0;

    static sf_count_t Length(void* self) {
        return static_cast<sf_count_t>(static_cast<Reader*>(self)->file.size());
    }
    static sf_count_t Seek(sf_count_t offset, int whence, void* self) {
        auto& reader = *static_cast<Reader*>(self);
        const sf_count_t base = whence == SEEK_SET ? 0 : whence == SEEK_CUR ? reader.place : Length(self);
        reader.place = std::clamp<sf_count_t>(base + offset, 0, Length(self));
        return reader.place;
    }
    static sf_count_t Read(void* target, sf_count_t count, void* self) {
        auto& reader = *static_cast<Reader*>(self);
        const sf_count_t taken = std::clamp<sf_count_t>(count, 0, Length(self) - reader.place);
        if (taken > 0) std::memcpy(target, reader.file.data() + reader.place, static_cast<size_t>(taken));
        reader.place += taken;
        return taken;
    }
    static sf_count_t Write(const void*, sf_count_t, void*) { return 0; }
    static sf_count_t Tell(void* self) { return static_cast<Reader*>(self)->place; }
};

}  // namespace

std::shared_ptr<const Sound> DecodeSound(ByteView file) {
    Reader reader{file};
    SF_VIRTUAL_IO io{&Reader::Length, &Reader::Seek, &Reader::Read, &Reader::Write, &Reader::Tell};
    SF_INFO info{};
    const std::unique_ptr<SNDFILE, int (*)(SNDFILE*)> sound(sf_open_virtual(&io, SFM_READ, &info, &reader),
                                                            &sf_close);
    if (!sound || info.channels < 1 || info.channels > 2 || info.samplerate < 1 ||
        info.samplerate > most_rate) {
        LogWarning("A sound cannot be read: ", sound ? "unusual format" : sf_strerror(nullptr));
        return nullptr;
    }
    // Where a float exceeds its range it is cut off, not wrapped around.
    sf_command(sound.get(), SFC_SET_CLIPPING, nullptr, SF_TRUE);

    auto decoded = std::make_shared<Sound>(Sound{info.samplerate, info.channels, {}});
    // Piece by piece: the count that the file claims may be wrong.
    std::vector<int16_t> piece(static_cast<size_t>(4096 * info.channels));
    const size_t most_samples = most_seconds * info.samplerate * info.channels;
    while (decoded->samples.size() < most_samples) {
        const sf_count_t frames = sf_readf_short(sound.get(), piece.data(), 4096);
        if (frames <= 0) break;
        decoded->samples.insert(decoded->samples.end(), piece.begin(),
                                piece.begin() + frames * info.channels);
    }
    if (decoded->samples.empty()) {
        LogWarning("A sound cannot be read: it is empty");
        return nullptr;
    }
    return decoded;
}

std::unique_ptr<AudioClip> AudioClip::Silence(double seconds) {
    constexpr int rate = 1000;
    Sound silence{rate, 1, std::vector<int16_t>(static_cast<size_t>(std::max(0.0, seconds) * rate))};
    return std::make_unique<AudioClip>(std::make_shared<const Sound>(std::move(silence)));
}

}  // namespace engine
