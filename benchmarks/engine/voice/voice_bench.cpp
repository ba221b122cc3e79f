// What friends in a room say: 20 ms of it are cleaned of an echo and coded, a piece for the sound device has
// eight who talk at once, and all of it takes so long from mouth to ear over a network that needs 20 to 70 ms
// and loses some.
#include <array>
#include <chrono>
#include <memory>
#include <string>
#include <vector>

#include "benchmarks/pairs.h"
#include "engine/audio/mixer.h"
#include "tests/engine/voice/simulated_talk.h"

namespace engine {
namespace {

constexpr test::Network network{{.lost = 0.05, .delay = 20, .jitter = 50}};

double SecondsSince(std::chrono::steady_clock::time_point start) {
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

void Said(benchmark::State& state) {
    const std::vector<float> voice = test::MadeUpVoice(20, 5), echo = test::MadeUpVoice(20, 6);
    EchoTap played;
    VoiceMouth mouth(&played);
    size_t at = 0;
    for (auto _ : state) {
        for (int half = 0; half < 2; ++half, at = (at + 480) % voice.size()) {
            std::array<float, 480> piece;
            std::array<float, 960> both_sides;
            for (size_t i = 0; i < piece.size(); ++i) {
                piece[i] = voice[at + i] + 0.3f * echo[at + i];
                both_sides[2 * i] = both_sides[2 * i + 1] = echo[at + i];
            }
            played.Write(both_sides);
            benchmark::DoNotOptimize(mouth.Take(piece, 1));
        }
    }
}

struct Talker {
    explicit Talker(uint32_t seed, const double& now)
        : stream(std::make_shared<VoiceStream>([&now] { return now; })), link(seed, network.faults) {
        std::vector<float> voice = test::MadeUpVoice(20, seed);
        said = test::Say(voice);
    }
    void Talk(double now) {
        const auto time = static_cast<int64_t>(now);
        for (; static_cast<double>(number) * VoiceFrame::milliseconds <= now; ++number) {
            std::optional<VoiceFrame> frame = said[number % said.size()];
            if (!frame) continue;
            frame->number = number;
            link.Send(frame->Pack(), time);
        }
        while (const auto datagram = link.Receive(time)) stream->Take(*VoiceFrame::Unpack(*datagram));
    }

    std::shared_ptr<VoiceStream> stream;
    far_end::LossyLink link;
    test::SaidFrames said;
    uint32_t number = 0;
};

void Heard(benchmark::State& state) {
    double now = 0;
    Mixer mixer;
    std::vector<Talker> talkers;
    for (uint32_t seed = 1; seed <= 8; ++seed) {
        talkers.emplace_back(seed, now);
        mixer.Play(talkers.back().stream, {});
    }
    std::array<float, 1024> piece;
    double longest = 0;
    for (auto _ : state) {
        now += 512 * 1000.0 / Mixer::rate;
        for (Talker& talker : talkers) talker.Talk(now);
        const auto start = std::chrono::steady_clock::now();
        mixer.Mix(piece);
        const double seconds = SecondsSince(start);
        longest = std::max(longest, seconds);
        state.SetIterationTime(seconds);
    }
    state.counters["longest_ms"] = longest * 1000;
}

void Delay(benchmark::State& state) {
    const std::vector<float> voice = test::MadeUpVoice(82, 5);
    std::vector<float> cleaned = voice;
    const test::SaidFrames said = test::Say(cleaned);
    for (auto _ : state) {
        const test::Quality quality = test::Judge(voice, test::Hear(said, network));
        state.SetIterationTime(quality.delay / 1000);
        state.counters["of_95_in_100_ms"] = quality.late;
    }
}

BENCHMARK(Said)->Name("voice_said/ours")->UseRealTime();
BENCHMARK(MayTake<2'000>)->Name("voice_said/peer")->UseManualTime();
BENCHMARK(Heard)->Name("voice_heard/ours")->UseManualTime()->Iterations(2000);
BENCHMARK(MayTake<1'000>)->Name("voice_heard/peer")->UseManualTime();
BENCHMARK(Delay)->Name("voice_delay/ours")->UseManualTime()->Iterations(1)->Repetitions(1);
BENCHMARK(MayTake<150'000>)->Name("voice_delay/peer")->UseManualTime();

}  // namespace
}  // namespace engine
