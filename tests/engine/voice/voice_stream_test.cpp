#include <algorithm>
#include <atomic>
#include <cmath>
#include <gtest/gtest.h>
#include <random>
#include <thread>
#include <vector>

#include "engine/audio/mixer.h"
#include "tests/engine/voice/simulated_talk.h"
#include "tests/support/allocations.h"

namespace engine {
namespace {

using far_end::LossyLink;

struct NetworkCase {
    const char* name;
    test::Network network;
    double most_delay;  // ms
    int most_holes;     // of 10 ms, in 40 s
};

struct VoiceStreamOver : testing::TestWithParam<NetworkCase> {};

TEST_P(VoiceStreamOver, IsHeardSoonAndWhole) {
    std::vector<float> voice = test::MadeUpVoice(42, 5);
    const test::SaidFrames said = test::Say(voice);
    const test::Quality quality = test::Judge(voice, test::Hear(said, GetParam().network));
    EXPECT_LT(quality.delay, GetParam().most_delay);
    EXPECT_LT(quality.late, GetParam().most_delay + 30 + GetParam().network.standstill);
    EXPECT_LE(quality.holes, GetParam().most_holes);
    EXPECT_GT(quality.alike, 0.9);
}

INSTANTIATE_TEST_SUITE_P(
    AllNetworks, VoiceStreamOver,
    testing::Values(NetworkCase{"ThisMachine", {{.jitter = 1}}, 70, 2},
                    NetworkCase{"SomeAreLost", {{.lost = 0.05, .delay = 20, .jitter = 1}}, 105, 5},
                    NetworkCase{"Jitter", {{.delay = 20, .jitter = 30}}, 115, 5},
                    NetworkCase{"JitterAndSomeAreLost", {{.lost = 0.05, .delay = 20, .jitter = 50}}, 140, 5},
                    NetworkCase{"JitterAndManyAreLost", {{.lost = 0.15, .delay = 20, .jitter = 50}}, 145, 10},
                    NetworkCase{"SlowClock", {{.delay = 20, .jitter = 5}, 2e-4}, 105, 5},
                    NetworkCase{"FastClock", {{.delay = 20, .jitter = 5}, -2e-4}, 105, 5},
                    NetworkCase{"Standstills", {{.delay = 20, .jitter = 5}, 0, 150}, 115, 40}),
    [](const auto& info) { return std::string(info.param.name); });

// A stream whose time a test makes.
struct VoiceStreamTest : testing::Test {
    // 10 ms of it.
    void Listen() {
        now += 10;
        std::array<float, 480> samples;
        stream.Read(samples);
        for (const float sample : samples) ASSERT_LE(std::abs(sample), 1) << "or it isn't a number";
        heard.insert(heard.end(), samples.begin(), samples.end());
    }
    // As if they came over this machine.
    void Hear(const test::SaidFrames& frames, uint32_t first_number) {
        for (std::optional<VoiceFrame> frame : frames) {
            if (frame) {
                frame->number = first_number;
                stream.Take(*frame);
            }
            ++first_number;
            Listen();
            Listen();
        }
    }

    double now = 0;
    VoiceStream stream{[this] { return now; }};
    std::vector<float> heard;
};

struct VoiceStreamUntrusted : VoiceStreamTest {};

TEST_F(VoiceStreamTest, KnowsWhoComesAgain) {
    std::vector<float> voice = test::MadeUpVoice(6, 5);
    const test::SaidFrames frames = test::Say(voice);
    for (const uint32_t number : {4'000'000'000u, 0u, 7u, 0xFFFFFFF0u}) {
        Hear(frames, number);
        const test::Quality quality = test::Judge(voice, std::span(heard).last(voice.size()));
        EXPECT_GT(quality.alike, 0.9) << number;
        EXPECT_LT(quality.delay, 70) << number;
        EXPECT_EQ(quality.holes, 0) << number;
    }
}

// A microphone that has missed a moment counts on as if there had been none, so all it hears seems late.
TEST_F(VoiceStreamTest, IsNoLaterForWhatAMicrophoneHasMissed) {
    std::vector<float> voice = test::MadeUpVoice(6, 5);
    const test::SaidFrames frames = test::Say(voice);
    constexpr uint32_t missed = 10;
    uint32_t number = 0;
    Hear(frames, number);
    number -= missed;
    for (int round = 0; round < 2; ++round) Hear(frames, number += static_cast<uint32_t>(frames.size()));
    const test::Quality quality = test::Judge(voice, std::span(heard).last(voice.size()));
    EXPECT_GT(quality.alike, 0.9);
    EXPECT_LT(quality.late, 80);
    EXPECT_EQ(quality.holes, 0);
}

TEST_F(VoiceStreamTest, SaysNothingOldToWhoListensAgain) {
    std::vector<float> voice = test::MadeUpVoice(6, 5);
    const test::SaidFrames frames = test::Say(voice);
    for (size_t i = 0; i < frames.size(); ++i) {
        now += VoiceFrame::milliseconds;
        if (frames[i]) stream.Take(*frames[i]);
    }
    now += 1000;
    for (int i = 0; i < 100; ++i) Listen();
    EXPECT_EQ(test::Energy(heard), 0);
}

TEST_F(VoiceStreamUntrusted, OutlivesAbsurdFrames) {
    std::vector<float> voice = test::MadeUpVoice(6, 5);
    const test::SaidFrames frames = test::Say(voice);
    std::mt19937 random(1);
    const auto absurd_frame = [&] {
        Bytes bytes = frames[random() % frames.size()].value_or(VoiceFrame{.opus = Bytes(40)}).Pack();
        const size_t from =
            random() % 3 == 0 ? 7 : bytes.size();  // the length of the wave stays in the first
        for (size_t i = from; i < bytes.size(); ++i) bytes[i] = static_cast<uint8_t>(random());
        std::optional<VoiceFrame> frame = VoiceFrame::Unpack(bytes);
        if (frame && random() % 2) frame->number = static_cast<uint32_t>(random());
        return frame;
    };
    for (int round = 0; round < 200; ++round) {
        const int count = random() % 10 == 0 ? 1000 : 3;
        for (int i = 0; i < count; ++i)
            if (const auto frame = absurd_frame()) stream.Take(*frame);
        const int steps = static_cast<int>(random() % 10);
        for (int i = 0; i < steps; ++i) Listen();
    }
    Hear(frames, 5);
    EXPECT_GT(test::Judge(voice, std::span(heard).last(voice.size())).alike, 0.9)
        << "what is sound again is heard again";
}

TEST(VoiceFrameUntrusted, RefusesWhatCannotBeOne) {
    std::vector<float> voice = test::MadeUpVoice(1, 5);
    const test::SaidFrames frames = test::Say(voice);
    const VoiceFrame frame = **std::ranges::find_if(frames, [](const auto& one) { return one.has_value(); });
    const Bytes bytes = frame.Pack();
    const auto back = VoiceFrame::Unpack(bytes);
    ASSERT_TRUE(back);
    EXPECT_EQ(back->number, frame.number);
    EXPECT_EQ(back->begins, frame.begins);
    EXPECT_EQ(back->level, frame.level);
    EXPECT_EQ(back->opus, frame.opus);

    const auto changed = [&](size_t at, uint8_t value) {
        Bytes other = bytes;
        other[at] = value;
        return other;
    };
    Bytes longer = bytes;
    longer.resize(1000);
    for (const Bytes& broken : {Bytes(), Bytes(bytes.begin(), bytes.begin() + 8), longer, changed(4, 2),
                                changed(5, 201), changed(6, 0x18) /* 60 ms */, changed(6, 0x80) /* 2.5 ms */})
        EXPECT_FALSE(VoiceFrame::Unpack(broken)) << broken.size();
}

// The sound device waits for them.
TEST(VoiceStream, AsksForNoMemoryWhileItIsHeard) {
    std::vector<float> voice = test::MadeUpVoice(2, 5);
    double now = 0;
    Mixer mixer;
    std::array<std::shared_ptr<VoiceStream>, 3> friends;
    for (auto& one : friends) mixer.Play(one = std::make_shared<VoiceStream>([&] { return now; }), {});
    std::array<float, 2 * VoiceFrame::samples> both_sides;
    mixer.Mix(both_sides);
    for (const auto& frame : test::Say(voice)) {
        now += VoiceFrame::milliseconds;
        for (const auto& one : friends)
            if (frame && frame->number % 9 != 0) one->Take(*frame);  // the others are lost
        const int before = test::Allocations();
        mixer.Mix(both_sides);
        ASSERT_EQ(test::Allocations(), before);
    }
}

TEST(VoiceStreamThreads, TakesFramesWhileItIsHeard) {
    std::vector<float> voice = test::MadeUpVoice(2, 5);
    const test::SaidFrames frames = test::Say(voice);
    std::atomic<int> now = 0;
    VoiceStream stream([&] { return now.load(); });
    std::atomic<bool> is_over = false;
    std::thread device([&] {
        std::array<float, 512> samples;
        while (!is_over) stream.Read(samples);
    });
    for (const auto& frame : frames) {
        now += 20;
        if (frame) stream.Take(*frame);
    }
    is_over = true;
    device.join();
}

}  // namespace
}  // namespace engine
