#include "engine/voice/voice_piece.h"

#include <cmath>

#include "engine/audio/mixer.h"

namespace engine {

size_t VoicePiece::Read(std::span<float> samples) {
    const size_t count = std::min(samples.size(), size_ - read_);
    std::copy_n(samples_.begin() + read_, count, samples.begin());
    read_ += count;
    return count;
}

std::span<float, VoiceFrame::samples> VoicePiece::Renew() {
    read_ = 0;
    size_ = VoiceFrame::samples;
    return std::span(samples_).first<VoiceFrame::samples>();
}

size_t VoicePiece::FindPeriod(bool in_haste) const {
    constexpr size_t step = 3;         // enough for what tells periods apart
    constexpr float silence = 0.003f;  // -50 dB: nobody hears what happens to it
    const float alike_enough = in_haste ? 0.3f : 0.75f;
    float best = 0, loudest = 0;
    size_t period = most_period;
    for (size_t length = least_period; length <= most_period; length += 2) {
        float both = 0, ones = 1e-9f, others = 1e-9f;
        for (size_t i = 0; i < most_period; i += step) {
            const float one = samples_[i], other = samples_[i + length];
            both += one * other;
            ones += one * one;
            others += other * other;
        }
        loudest = std::max({loudest, ones, others});
        if (const float alike = both / std::sqrt(ones * others); alike > best) {
            best = alike;
            period = length;
        }
    }
    const bool is_silent = loudest < silence * silence * most_period / step;
    return is_silent || best >= alike_enough ? period : 0;
}

double VoicePiece::Stretch(bool shorter, bool in_haste) {
    const size_t period = FindPeriod(in_haste);
    if (period == 0) return 0;
    // From one period into the other, so that no edge is heard.
    std::array<float, most_period> between;
    for (size_t i = 0; i < period; ++i) {
        const float part = static_cast<float>(i) / static_cast<float>(period);
        const float one = samples_[i], other = samples_[i + period];
        between[i] = shorter ? one + (other - one) * part : other + (one - other) * part;
    }
    if (shorter) {
        std::copy_n(between.begin(), period, samples_.begin() + period);
        read_ = period;
    } else {
        std::copy_backward(samples_.begin() + period, samples_.begin() + size_,
                           samples_.begin() + size_ + period);
        std::copy_n(between.begin(), period, samples_.begin() + period);
        size_ += period;
    }
    return (shorter ? -1000.0 : 1000.0) * static_cast<double>(period) / Mixer::rate;
}

}  // namespace engine
