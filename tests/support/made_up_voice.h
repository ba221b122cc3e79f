#pragma once

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <cstdint>
#include <numbers>
#include <random>
#include <span>
#include <vector>

namespace test {

constexpr int voice_rate = 48000;

// Something like speech: syllables of gliding harmonics between pauses, and some hiss. The same for the same
// seed, and unlike that of any other.
inline std::vector<float> MadeUpVoice(double seconds, uint32_t seed) {
    std::mt19937 random(seed);
    const auto some = [&](double from, double to) { return from + (to - from) * (random() / 4294967296.0); };
    // How much of a tone comes through, when the mouth lets this one through best.
    const auto formant = [](double tone, double best, double width) {
        return std::exp(-std::pow((tone - best) / width, 2));
    };
    std::vector<float> voice(static_cast<size_t>(seconds * voice_rate));
    double phase = 0, pitch = some(110, 220);
    for (size_t at = 0; at < voice.size();) {
        const auto length = static_cast<size_t>(some(0.12, 0.3) * voice_rate);
        const double next_pitch = std::clamp(pitch * some(0.8, 1.25), 100.0, 260.0);
        const double low = some(300, 900), high = some(1000, 2600);
        const bool hisses = random() % 4 == 0;
        for (size_t i = 0; i < length && at < voice.size(); ++i, ++at) {
            const double part = static_cast<double>(i) / static_cast<double>(length);
            const double tone = pitch + (next_pitch - pitch) * part;
            phase += 2 * std::numbers::pi * tone / voice_rate;
            double sample = hisses ? some(-0.25, 0.25) : 0;
            for (int k = 1; !hisses && k * tone < 5000; ++k)
                sample += std::sin(k * phase) *
                          (formant(k * tone, low, 250) + 0.5 * formant(k * tone, high, 350) + 0.03);
            voice[at] = static_cast<float>(0.15 * std::sqrt(std::sin(std::numbers::pi * part)) * sample);
        }
        pitch = next_pitch;
        at += static_cast<size_t>((random() % 6 == 0 ? some(0.5, 1.2) : some(0, 0.06)) * voice_rate);
    }
    return voice;
}

inline double Energy(std::span<const float> samples) {
    double sum = 0;
    for (const float sample : samples) sum += double{sample} * sample;
    return samples.empty() ? 0 : sum / static_cast<double>(samples.size());
}

// Where a piece is heard again, and how alike it is there: 1 for the same wave, however loud; 0 for another.
struct Likeness {
    size_t at = 0;
    double alike = 0;
};

inline double Alike(std::span<const float> one, std::span<const float> other, size_t step = 1) {
    double both = 0, ones = 1e-9, others = 1e-9;
    for (size_t i = 0; i < one.size(); i += step) {
        both += double{one[i]} * other[i];
        ones += double{one[i]} * one[i];
        others += double{other[i]} * other[i];
    }
    return both / std::sqrt(ones * others);
}

// A tenth of a second is enough for a piece, if it isn't silent.
inline Likeness FindVoice(std::span<const float> piece, std::span<const float> heard) {
    constexpr size_t step = 4;  // at first; hardly any of a voice is above 5 kHz
    Likeness best;
    const auto look = [&](size_t from, size_t to, size_t by) {
        for (size_t at = from; at < to && at + piece.size() <= heard.size(); at += by) {
            const double alike = Alike(piece, heard.subspan(at, piece.size()), by);
            if (alike > best.alike) best = {at, alike};
        }
    };
    look(0, heard.size(), step);
    const size_t near = best.at;
    best.alike = 0;
    look(near - std::min(near, step), near + step + 1, 1);
    return best;
}

}  // namespace test
