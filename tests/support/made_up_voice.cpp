#include "tests/support/made_up_voice.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <random>

namespace test {

namespace {

double Alike(std::span<const float> one, std::span<const float> other) {
    double both = 0, ones = 1e-9, others = 1e-9;
    for (size_t i = 0; i < one.size(); ++i) {
        both += double{one[i]} * other[i];
        ones += double{one[i]} * one[i];
        others += double{other[i]} * other[i];
    }
    return both / std::sqrt(ones * others);
}

}  // namespace

std::vector<float> MadeUpVoice(double seconds, uint32_t seed) {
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

double Energy(std::span<const float> samples) {
    double sum = 0;
    for (const float sample : samples) sum += double{sample} * sample;
    return samples.empty() ? 0 : sum / static_cast<double>(samples.size());
}

Likeness FindVoice(std::span<const float> piece, std::span<const float> heard) {
    // Most of a voice is below 4 kHz, where it's soon found: there it's looked for first.
    constexpr size_t coarse = 6;
    const auto coarsen = [](std::span<const float> samples) {
        std::vector<float> means;
        for (; samples.size() >= coarse; samples = samples.subspan(coarse)) {
            float sum = 0;
            for (const float sample : samples.first(coarse)) sum += sample;
            means.push_back(sum / coarse);
        }
        return means;
    };
    const auto look = [](std::span<const float> for_what, std::span<const float> where) {
        Likeness best;
        for (size_t at = 0; at + for_what.size() <= where.size(); ++at) {
            const double alike = Alike(for_what, where.subspan(at, for_what.size()));
            if (alike > best.alike) best = {at, alike};
        }
        return best;
    };
    const size_t near = look(coarsen(piece), coarsen(heard)).at * coarse;
    const size_t from = near - std::min(near, coarse);
    const size_t room = std::min(heard.size() - from, piece.size() + 2 * coarse);
    Likeness found = look(piece, heard.subspan(from, room));
    found.at += from;
    return found;
}

}  // namespace test
