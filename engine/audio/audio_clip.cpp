#include "engine/audio/audio_clip.h"

#define OV_EXCLUDE_STATIC_CALLBACKS
#include <SDL.h>
#include <algorithm>
#include <array>
#include <bit>
#include <cstdio>
#include <cstring>
#include <vorbis/vorbisfile.h>

#include "engine/core/log.h"

namespace engine {

namespace {

constexpr int most_rate = 192000;
constexpr int usual_rate = 48000;

bool IsUsual(int rate, int channels) {
    return rate > 0 && rate <= most_rate && channels >= 1 && channels <= 2;
}

// ---- OGG

struct Reader {
    ByteView file;
    size_t place = 0;

    static size_t Read(void* target, size_t size, size_t count, void* self) {
        auto& reader = *static_cast<Reader*>(self);
        const size_t taken = std::min(size * count, reader.file.size() - reader.place);
        if (taken > 0) std::memcpy(target, reader.file.data() + reader.place, taken);
        reader.place += taken;
        return size ? taken / size : 0;
    }
    static int Seek(void* self, ogg_int64_t offset, int whence) {
        auto& reader = *static_cast<Reader*>(self);
        const auto size = static_cast<ogg_int64_t>(reader.file.size());
        const auto here = static_cast<ogg_int64_t>(reader.place);
        const ogg_int64_t place = offset + (whence == SEEK_SET ? 0 : whence == SEEK_CUR ? here : size);
        if (place < 0 || place > size) return -1;
        reader.place = static_cast<size_t>(place);
        return 0;
    }
    static long Tell(void* self) { return static_cast<long>(static_cast<Reader*>(self)->place); }
};

// A small file can hold hours. Of a higher rate than usual it gives less, but takes no more memory.
Sound DecodeOgg(ByteView bytes, size_t most_seconds) {
    Reader reader{bytes};
    OggVorbis_File opened;
    if (ov_open_callbacks(&reader, &opened, nullptr, 0,
                          {&Reader::Read, &Reader::Seek, nullptr, &Reader::Tell})) {
        return {};
    }
    const std::unique_ptr<OggVorbis_File, int (*)(OggVorbis_File*)> file(&opened, &ov_clear);
    const vorbis_info* info = ov_info(file.get(), -1);
    Sound sound{static_cast<int>(info->rate), info->channels, {}};
    if (!IsUsual(sound.rate, sound.channels)) return {};

    std::array<int16_t, 4096> piece;
    const size_t most_samples = most_seconds * std::min(sound.rate, usual_rate) * sound.channels;
    while (sound.samples.size() < most_samples) {
        int section = 0;
        const long count = ov_read(file.get(), reinterpret_cast<char*>(piece.data()), sizeof(piece),
                                   std::endian::native == std::endian::big, 2, 1, &section);
        if (count == OV_HOLE) continue;  // some of it is missing: on with the rest
        if (count <= 0) break;
        // A file may go on in another format, which would need a sound of its own.
        info = ov_info(file.get(), -1);
        if (info->rate != sound.rate || info->channels != sound.channels) break;
        sound.samples.insert(sound.samples.end(), piece.begin(), piece.begin() + count / 2);
    }
    return sound;
}

// ---- WAV

// SDL makes room for all that a chunk claims to hold, so none may claim more than there is.
Bytes WithTrueLengths(ByteView bytes) {
    Bytes file(bytes.begin(), bytes.end());
    for (size_t at = 12; at + 8 <= file.size();) {
        uint8_t* const place = &file[at + 4];
        Uint32 length = 0;
        std::memcpy(&length, place, sizeof length);
        const size_t held = std::min<size_t>(SDL_SwapLE32(length), file.size() - at - 8);
        length = SDL_SwapLE32(static_cast<Uint32>(held));
        std::memcpy(place, &length, sizeof length);
        at += 8 + held + held % 2;
    }
    return file;
}

Sound DecodeWav(ByteView bytes, size_t most_seconds) {
    const Bytes whole = WithTrueLengths(bytes);
    SDL_AudioSpec spec;
    Uint8* data = nullptr;
    Uint32 size = 0;
    SDL_RWops* file = SDL_RWFromConstMem(whole.data(), static_cast<int>(whole.size()));
    if (!file || !SDL_LoadWAV_RW(file, 1, &spec, &data, &size)) return {};
    const std::unique_ptr<Uint8, void (*)(Uint8*)> owner(data, &SDL_FreeWAV);

    SDL_AudioCVT change;
    if (!IsUsual(spec.freq, spec.channels) ||
        SDL_BuildAudioCVT(&change, spec.format, spec.channels, spec.freq, AUDIO_S16SYS, spec.channels,
                          spec.freq) < 0) {
        return {};
    }
    std::vector<Uint8> buffer(static_cast<size_t>(size) * std::max(1, change.len_mult));
    std::copy_n(data, size, buffer.begin());
    change.buf = buffer.data();
    change.len = change.len_cvt = static_cast<int>(size);
    if (change.needed && SDL_ConvertAudio(&change) < 0) return {};

    Sound sound{spec.freq, spec.channels, {}};
    const size_t frame = sizeof(int16_t) * spec.channels;
    const size_t frames = std::min(static_cast<size_t>(change.len_cvt) / frame, most_seconds * spec.freq);
    sound.samples.resize(frames * spec.channels);
    if (frames > 0) std::memcpy(sound.samples.data(), buffer.data(), frames * frame);
    return sound;
}

}  // namespace

std::shared_ptr<const Sound> DecodeSound(ByteView file, int most_seconds) {
    constexpr size_t largest_file = 256 << 20;
    const auto most = static_cast<size_t>(most_seconds);
    Sound sound;
    if (file.size() <= largest_file)
        sound = AsText(file).starts_with("OggS") ? DecodeOgg(file, most) : DecodeWav(file, most);
    if (sound.samples.empty()) {
        LogWarning("A sound cannot be read: neither OGG nor WAV, broken or empty");
        return nullptr;
    }
    return std::make_shared<const Sound>(std::move(sound));
}

std::unique_ptr<AudioClip> AudioClip::Silence(double seconds) {
    constexpr int rate = 1000;
    Sound silence{rate, 1, std::vector<int16_t>(static_cast<size_t>(std::max(0.0, seconds) * rate))};
    return std::make_unique<AudioClip>(std::make_shared<const Sound>(std::move(silence)));
}

}  // namespace engine
