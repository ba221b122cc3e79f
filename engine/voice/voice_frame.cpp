#include "engine/voice/voice_frame.h"

#include <opus.h>

#include "engine/audio/mixer.h"

namespace engine {

namespace {

constexpr size_t head_bytes = 6;  // the number, how it begins, the level

}  // namespace

Bytes VoiceFrame::Pack() const {
    Bytes bytes;
    bytes.reserve(head_bytes + opus.size());
    for (int shift = 24; shift >= 0; shift -= 8) bytes.push_back(static_cast<uint8_t>(number >> shift));
    bytes.push_back(begins);
    bytes.push_back(level);
    bytes.insert(bytes.end(), opus.begin(), opus.end());
    return bytes;
}

std::optional<VoiceFrame> VoiceFrame::Unpack(ByteView bytes) {
    if (bytes.size() <= head_bytes + silent_bytes || bytes.size() > head_bytes + most_bytes) return {};
    VoiceFrame frame;
    for (size_t i = 0; i < 4; ++i) frame.number = frame.number << 8 | bytes[i];
    frame.begins = bytes[4] == 1;
    frame.level = bytes[5];
    const ByteView coded = bytes.subspan(head_bytes);
    const int length = opus_packet_get_nb_samples(coded.data(), static_cast<int>(coded.size()), Mixer::rate);
    if (bytes[4] > 1 || frame.level > loudest || length != static_cast<int>(samples)) return {};
    frame.opus.assign(coded.begin(), coded.end());
    return frame;
}

}  // namespace engine
