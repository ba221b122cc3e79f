#include "engine/audio/wav_file.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <vector>

#include "engine/audio/mixer.h"

namespace engine {

namespace {

constexpr uint32_t frame_bytes = 4;

}  // namespace

std::string WavHead(int rate, int channels, uint32_t bytes) {
    constexpr uint32_t head_bytes = 44, sample_bytes = 2;
    constexpr uint32_t rest = 16;  // of the description, in bytes
    const uint32_t frame = static_cast<uint32_t>(channels) * sample_bytes;
    std::string head;
    const auto add = [&](uint32_t number, int size) {
        for (int i = 0; i < size; ++i) head.push_back(static_cast<char>(number >> 8 * i));
    };
    head += "RIFF";
    add(head_bytes - 8 + bytes, 4);
    head += "WAVEfmt ";
    add(rest, 4);
    add(1, 2);  // numbers as they are
    add(static_cast<uint32_t>(channels), 2);
    add(static_cast<uint32_t>(rate), 4);
    add(static_cast<uint32_t>(rate) * frame, 4);
    add(frame, 2);
    add(8 * sample_bytes, 2);
    head += "data";
    add(bytes, 4);
    return head;
}

WavFile::WavFile(const std::string& path) : file_(path, std::ios::binary) {
    WriteHead();
}

WavFile::~WavFile() {
    WriteHead();
}

void WavFile::Write(std::span<const float> both_sides) {
    constexpr uint32_t moment = Mixer::rate / 4 * frame_bytes;
    // After six hours its numbers are too small for more.
    if (size_ > std::numeric_limits<uint32_t>::max() - moment) return;
    std::vector<char> bytes;
    bytes.reserve(both_sides.size() * 2);
    for (const float sample : both_sides) {
        const auto value = static_cast<int>(std::lround(std::clamp(sample, -1.0f, 1.0f) * 32767));
        bytes.push_back(static_cast<char>(value));
        bytes.push_back(static_cast<char>(value >> 8));
    }
    file_.write(bytes.data(), static_cast<std::streamsize>(bytes.size()));
    size_ += static_cast<uint32_t>(bytes.size());
    if (size_ - known_ >= moment) WriteHead();
}

void WavFile::WriteHead() {
    // What it tells of is there before it.
    file_.flush();
    file_.seekp(0);
    file_ << WavHead(Mixer::rate, 2, size_);
    file_.seekp(0, std::ios::end);
    file_.flush();
    known_ = size_;
}

}  // namespace engine
