/*
 * Turns lines of text into sound. Each line with words in it is parsed and checked, and its
 * samples are appended to one buffer, so the tones follow each other without a gap. ToWav puts the
 * header in front at the end, since it holds the size. A wrong line is reported with its number
 * and skipped, and the rest still gives a WAV file.
 */
#include "tools/pack_content/tones.h"

#include <cmath>
#include <numbers>
#include <sstream>
#include <string>

namespace game {

namespace {

constexpr int rate = 22050;  // samples a second

struct Tone {
    double from = 0, to = 0;  // Hz
    double seconds = 0;
    double loudness = 0;

    // Half the rate, 11025 Hz, is the highest pitch that the samples can carry: one above it would
    // be heard as a lower one.
    bool MakesSense() const {
        const auto heard = [](double pitch) { return pitch >= 20 && pitch <= rate / 2.0; };
        return heard(from) && heard(to) && seconds > 0 && seconds <= 10 && loudness >= 0 && loudness <= 1;
    }
};

// Lowest byte first, as WAV wants it. Negative samples work too: -2 comes as 0xFFFFFFFE, whose two
// low bytes are FE FF.
void Append(engine::Bytes& file, uint32_t number, int size) {
    for (int byte = 0; byte < size; ++byte) file.push_back(static_cast<uint8_t>(number >> (8 * byte)));
}
void Append(engine::Bytes& file, std::string_view text) {
    file.insert(file.end(), text.begin(), text.end());
}

void AppendTone(engine::Bytes& samples, const Tone& tone) {
    constexpr double rise = 0.002;  // seconds, without which it cracks
    const int count = static_cast<int>(tone.seconds * rate);
    // Summed up from sample to sample, so that the wave has no jump while its pitch glides.
    double turns = 0;
    for (int i = 0; i < count; ++i) {
        const double done = static_cast<double>(i) / count;
        const double left = 1 - done;
        // Full strength is allowed after about 44 samples. The square makes it fade: halfway a
        // quarter is left.
        const double strength = std::min(1.0, i / (rise * rate)) * left * left * tone.loudness;
        const double wave = std::sin(turns * 2 * std::numbers::pi);
        Append(samples, static_cast<uint32_t>(std::lround(wave * strength * 32'000)), 2);
        turns += std::lerp(tone.from, tone.to, done) / rate;
    }
}

engine::Bytes ToWav(const engine::Bytes& samples) {
    const auto size = static_cast<uint32_t>(samples.size());
    engine::Bytes file;
    Append(file, "RIFF");
    // The 36 bytes after this number: 4 of WAVE, 24 of the format, 8 before the samples.
    Append(file, size + 36, 4);
    Append(file, "WAVEfmt ");
    Append(file, 16, 4);
    Append(file, 1, 2);  // plain samples
    Append(file, 1, 2);  // of one channel
    Append(file, rate, 4);
    Append(file, rate * 2, 4);
    Append(file, 2, 2);
    Append(file, 16, 2);
    Append(file, "data");
    Append(file, size, 4);
    file.insert(file.end(), samples.begin(), samples.end());
    return file;
}

}  // namespace

engine::Bytes MakeSound(std::string_view tones, std::string_view file, Problems& problems) {
    engine::Bytes samples;
    std::istringstream lines{std::string(tones)};
    std::string line;
    for (int number = 1; std::getline(lines, line); ++number) {
        line.resize(std::min(line.find('#'), line.size()));
        std::istringstream words(line);
        if ((words >> std::ws).eof()) continue;
        Tone tone;
        words >> tone.from >> tone.to >> tone.seconds >> tone.loudness;
        // A fifth word makes a line wrong, too.
        const bool is_read = !words.fail() && (words >> std::ws).eof();
        if (is_read && tone.MakesSense()) {
            AppendTone(samples, tone);
        } else {
            problems.Add({file, number}, "", "must be two pitches in Hz, seconds and a loudness up to 1");
        }
    }
    return ToWav(samples);
}

}  // namespace game
