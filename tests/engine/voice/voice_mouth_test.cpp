#include "engine/voice/voice_mouth.h"

#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <vector>

#include "engine/audio/echo_tap.h"
#include "tests/support/made_up_voice.h"

namespace engine {
namespace {

constexpr size_t piece = 480, second = test::voice_rate;

TEST(VoiceMouth, SendsNothingWhileNobodySpeaks) {
    std::vector<float> voice(3 * second);
    const std::vector<float> said = test::MadeUpVoice(1, 5);
    std::ranges::copy(said, voice.begin() + second);
    VoiceMouth mouth(nullptr);
    std::vector<VoiceFrame> frames;
    for (size_t at = 0; at < voice.size(); at += piece) {
        const std::span<float> next = std::span(voice).subspan(at, piece);
        if (const auto frame = mouth.Take(next, 1)) frames.push_back(*frame);
    }
    ASSERT_GT(frames.size(), 40u);
    EXPECT_LT(frames.size(), 100u) << "of 150";
    EXPECT_LT(frames.back().number, frames.front().number + 120) << "no noise in between, either";
    EXPECT_GT(std::ranges::max(frames, {}, &VoiceFrame::level).level, 50);
    for (size_t i = 1; i < frames.size(); ++i)
        EXPECT_EQ(frames[i].begins, frames[i].number != frames[i - 1].number + 1)
            << "numbers go on meanwhile";
}

TEST(VoiceMouth, MakesAVoiceAsLoudAsItIsWanted) {
    const std::vector<float> voice = test::MadeUpVoice(2, 5);
    const auto energy_at = [&](float volume) {
        std::vector<float> said = voice;
        VoiceMouth mouth(nullptr);
        for (size_t at = 0; at < said.size(); at += piece)
            mouth.Take(std::span(said).subspan(at, piece), volume);
        return test::Energy(said);
    };
    const double usual = energy_at(1);
    EXPECT_NEAR(energy_at(0.5f) / usual, 0.25, 0.01);
    EXPECT_EQ(energy_at(0), 0);
}

// What comes out of the speakers gets back into the microphone.
TEST(VoiceMouth, HearsTheVoiceAndNotItsEcho) {
    constexpr size_t seconds = 16, speaks_from = 9 * second;
    constexpr size_t device = 512, on_its_way = second / 25;
    constexpr float echo = 0.3f;
    const std::vector<float> own = test::MadeUpVoice(seconds, 5), friends = test::MadeUpVoice(seconds, 6);
    EchoTap played;
    VoiceMouth mouth(&played);
    std::vector<float> heard(own.size());
    for (size_t i = 0; i < heard.size(); ++i) {
        if (i >= speaks_from) heard[i] = own[i];
        if (i >= on_its_way) heard[i] += echo * friends[i - on_its_way];
    }
    std::vector<float> cleaned = heard;
    for (size_t at = 0, mixed = 0; at < heard.size(); at += piece) {
        for (; mixed <= at && mixed + device <= friends.size(); mixed += device) {
            std::vector<float> both_sides;
            for (size_t i = 0; i < device; ++i) both_sides.insert(both_sides.end(), 2, friends[mixed + i]);
            played.Write(both_sides);
        }
        mouth.Take(std::span(cleaned).subspan(at, piece), 1);
    }
    const auto energy = [&](const std::vector<float>& samples) {
        return test::Energy(std::span(samples).subspan(3 * second, speaks_from - 3 * second));
    };
    EXPECT_LT(10 * std::log10(energy(cleaned) / energy(heard)), -25) << "dB";

    double alike = 0;
    int pieces = 0;
    for (size_t at = speaks_from + second; at + second / 2 < own.size(); at += second / 5) {
        const std::span<const float> said = std::span(own).subspan(at, second / 10);
        if (test::Energy(said) < 1e-3) continue;
        alike += test::FindVoice(said, std::span(cleaned).subspan(at, second / 5)).alike;
        ++pieces;
    }
    EXPECT_GT(alike / pieces, 0.95) << "a stronger canceller takes more of him along";
}

}  // namespace
}  // namespace engine
