#include <chrono>
#include <cmath>
#include <fstream>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <iterator>
#include <numbers>
#include <semaphore>
#include <sndfile.h>
#include <thread>

#include "engine/audio/audio_source.h"
#include "engine/audio/live_microphone.h"
#include "engine/audio/microphone.h"
#include "engine/audio/mixer.h"
#include "engine/audio/sound_device.h"
#include "engine/audio/speakers.h"
#include "engine/core/log.h"
#include "engine/scene/runtime.h"
#include "tests/support/temporary_folder.h"

namespace engine {
namespace {

std::shared_ptr<const Sound> Constant(float value, double seconds, int rate = Mixer::rate) {
    const auto frames = static_cast<size_t>(seconds * rate);
    return std::make_shared<Sound>(
        Sound{rate, 1, std::vector<int16_t>(frames, static_cast<int16_t>(value * 32768))});
}

// The left side of the next frames.
std::vector<float> Mix(Mixer& mixer, double seconds) {
    std::vector<float> left;
    while (left.size() < static_cast<size_t>(seconds * Mixer::rate)) {
        std::array<float, 480> both;  // 5 ms
        mixer.Mix(both);
        for (size_t i = 0; i < both.size(); i += 2) left.push_back(both[i]);
    }
    return left;
}

double SecondsHeard(const std::vector<float>& samples) {
    return static_cast<double>(
               std::count_if(samples.begin(), samples.end(), [](float sample) { return sample != 0; })) /
           Mixer::rate;
}

TEST(Mixer, PlaysEachVoiceForItsTimeAtItsVolume) {
    Mixer mixer;
    mixer.Play(Constant(0.5f, 0.1), {.volume = 0.5f});
    mixer.Play(Constant(0.25f, 0.2, 22050), {}, 0.1);
    const std::vector<float> samples = Mix(mixer, 0.5);
    EXPECT_NEAR(samples[100], 0.25f, 1e-3);
    EXPECT_NEAR(samples[Mixer::rate / 10 + 100], 0.25f, 1e-3);
    EXPECT_NEAR(SecondsHeard(samples), 0.3, 1e-3) << "another rate lasts as long";

    const int64_t looping = mixer.Play(Constant(0.5f, 0.01), {.loop = true});
    EXPECT_NEAR(SecondsHeard(Mix(mixer, 0.5)), 0.5, 1e-3);
    mixer.Change(looping, {.volume = 0, .loop = true});
    EXPECT_LT(SecondsHeard(Mix(mixer, 0.5)), 0.01);
    mixer.Stop(looping);
    mixer.Stop(looping);
    EXPECT_EQ(SecondsHeard(Mix(mixer, 0.1)), 0);
}

TEST(Mixer, DoesNotCrackWhenItStops) {
    Mixer mixer;
    const int64_t voice = mixer.Play(Constant(0.5f, 1), {});
    float last = Mix(mixer, 0.1).back();
    mixer.Stop(voice);
    const std::vector<float> samples = Mix(mixer, 0.1);
    for (const float sample : samples) EXPECT_NEAR(std::exchange(last, sample), sample, 0.01f);
    EXPECT_LT(SecondsHeard(samples), 0.01);
}

TEST(Mixer, LeavesOutWhatMattersLeastAndNeverExceedsItsRange) {
    Mixer mixer;
    mixer.Play(Constant(0.5f, 1), {.priority = 200});
    for (size_t i = 0; i < Mixer::most_heard; ++i) mixer.Play(Constant(0.01f, 0.5), {.priority = 10});
    const std::vector<float> samples = Mix(mixer, 1);
    EXPECT_NEAR(samples[Mixer::rate / 4], 0.32f, 0.01f);
    EXPECT_NEAR(samples[Mixer::rate * 3 / 4], 0.5f, 0.01f);
    for (int i = 0; i < 5; ++i) mixer.Play(Constant(0.9f, 1), {});
    for (const float sample : Mix(mixer, 0.1)) ASSERT_LE(sample, 1.0f);
}

TEST(Mixer, GetsSofterInsteadOfCuttingWaves) {
    auto tone = std::make_shared<Sound>(Sound{Mixer::rate, 1, {}});
    for (int i = 0; i < Mixer::rate; ++i)
        tone->samples.push_back(static_cast<int16_t>(30000 * std::sin(i * 2 * std::numbers::pi / 160)));
    Mixer one, two;
    one.Play(tone, {});
    for (int i = 0; i < 2; ++i) two.Play(tone, {});
    const std::vector<float> single = Mix(one, 0.5), both = Mix(two, 0.5);
    const float softer = *std::max_element(both.begin(), both.end()) / 0.9155f;
    for (size_t i = Mixer::rate / 100; i < both.size(); ++i)
        ASSERT_NEAR(both[i], single[i] * softer, 0.02f) << "the wave has another shape at " << i;
}

// Says the same number on and on.
struct ConstantStream : SoundStream {
    explicit ConstantStream(float value) : value(value) {}
    void Read(std::span<float> samples) override {
        std::ranges::fill(samples, value);
        read += samples.size();
    }
    float value;
    size_t read = 0;
};

TEST(Mixer, PlaysAStreamUntilItIsStopped) {
    Mixer mixer;
    const auto stream = std::make_shared<ConstantStream>(0.5f);
    const int64_t voice = mixer.Play(stream, {.volume = 0.5f});
    EXPECT_NEAR(Mix(mixer, 1).back(), 0.25f, 1e-3);
    mixer.Change(voice, {.volume = 0});
    EXPECT_EQ(Mix(mixer, 1).back(), 0);
    EXPECT_EQ(stream->read, size_t{2} * Mixer::rate) << "it goes on unheard";
    mixer.Change(voice, {.volume = 1});
    EXPECT_NEAR(Mix(mixer, 1).back(), 0.5f, 1e-3);
    mixer.Stop(voice);
    EXPECT_LT(SecondsHeard(Mix(mixer, 1)), 0.01);
    EXPECT_EQ(stream.use_count(), 1);
}

TEST(EchoTap, HasTheLatestSecondOfTheMix) {
    Mixer mixer;
    std::array<float, 480> piece;
    EXPECT_FALSE(mixer.Played().Read(piece));
    mixer.Play(Constant(0.5f, 1), {});
    Mix(mixer, 0.015);
    EXPECT_TRUE(mixer.Played().Read(piece));
    EXPECT_NEAR(piece[300], 0.5f, 1e-3);
    EXPECT_FALSE(mixer.Played().Read(piece)) << "only half of it is there";

    Mix(mixer, 5);
    int pieces = 0;
    while (mixer.Played().Read(piece)) {
        ++pieces;
        EXPECT_EQ(piece[0], 0) << "what is older is gone";
    }
    EXPECT_EQ(pieces, 100);
}

TEST(EchoTapThreads, IsReadWhileItIsWritten) {
    Mixer mixer;
    mixer.Play(Constant(0.5f, 1), {.loop = true});
    Mix(mixer, 0.1);
    std::thread device([&] { Mix(mixer, 5); });
    std::array<float, 480> piece;
    for (int read = 0; read < 100;) read += mixer.Played().Read(piece);
    device.join();
    EXPECT_NEAR(piece[0], 0.5f, 1e-3);
}

TEST(MixerThreads, TakeOrdersWhileTheyMix) {
    Mixer mixer;
    std::atomic<bool> done = false;
    std::thread device([&] {
        while (!done) Mix(mixer, 0.005);
    });
    for (int i = 0; i < 2000; ++i) {
        const int64_t voice = mixer.Play(Constant(0.1f, 0.01), {.loop = true});
        mixer.Change(voice, {.volume = 0.5f});
        if (i % 2) mixer.Stop(voice);
    }
    done = true;
    device.join();
    Mix(mixer, 1);
    EXPECT_EQ(SecondsHeard(Mix(mixer, 0.1)), 0);
}

// A tone of a second in a file of this kind.
Bytes ToneFile(const test::TemporaryFolder& folder, int format) {
    SF_INFO info{};
    info.samplerate = 22050;
    info.channels = 2;
    info.format = format;
    const std::string path = folder / "tone";
    SNDFILE* file = sf_open(path.c_str(), SFM_WRITE, &info);
    std::vector<float> tone;
    for (int i = 0; i < info.samplerate; ++i) {
        const float value =
            0.5f * std::sin(static_cast<float>(i) * 440 * 2 * std::numbers::pi_v<float> / 22050);
        tone.insert(tone.end(), {value, -value});
    }
    sf_writef_float(file, tone.data(), info.samplerate);
    sf_close(file);
    std::ifstream stream(path, std::ios::binary);
    return Bytes(std::istreambuf_iterator<char>(stream), {});
}

TEST(AudioUntrusted, DecodesWavAndOggAndRefusesWhatIsBroken) {
    const test::TemporaryFolder folder;
    for (const int format : {SF_FORMAT_WAV | SF_FORMAT_PCM_16, SF_FORMAT_OGG | SF_FORMAT_VORBIS}) {
        const Bytes file = ToneFile(folder, format);
        const auto sound = DecodeSound(file);
        ASSERT_TRUE(sound);
        EXPECT_EQ(sound->channels, 2);
        EXPECT_NEAR(sound->Seconds(), 1, 1e-3);
        EXPECT_NEAR(*std::max_element(sound->samples.begin(), sound->samples.end()), 16384, 800);

        const LogCapture log;
        EXPECT_EQ(DecodeSound(ByteView(file).first(20)), nullptr);
        EXPECT_EQ(log.Count(LogLevel::Warning), 1);
        // Damage anywhere gives some sound or none.
        for (size_t i = 0; i < file.size(); i += 1 + file.size() / 200) {
            Bytes damaged = file;
            damaged[i] ^= 0xFF;
            DecodeSound(damaged);
            DecodeSound(ByteView(file).first(i));
        }
    }
}

TEST(AudioUntrusted, AHighRateTakesNoMoreMemory) {
    const Sound silence = {192000, 1, std::vector<int16_t>(192000)};
    const auto heard = DecodeSound(EncodeVoice(silence), 1);
    ASSERT_TRUE(heard);
    EXPECT_LT(heard->samples.size(), 60'000u);
}

TEST(Microphone, WritesDownWhatItHears) {
    Runtime runtime;
    Microphone microphone(Constant(0.5f, 0.25, 16000));
    EXPECT_EQ(microphone.Level(), 0);
    runtime.Frame(1.5);
    EXPECT_NEAR(microphone.Level(), 0.5f, 1e-3);
    const Sound said = microphone.Stop();
    EXPECT_NEAR(said.Seconds(), 1.5, 1e-3) << "it begins again";

    const Bytes file = EncodeVoice(said);
    EXPECT_LT(file.size(), 20'000u);
    const auto heard = DecodeSound(file);
    ASSERT_TRUE(heard);
    EXPECT_NEAR(heard->Seconds(), 1.5, 1e-3);
    EXPECT_NEAR(DecodeSound(file, 1)->Seconds(), 1, 0.3) << "no more than that";
}

// Pieces that a live microphone hands on, until there are so many.
struct Ear {
    LiveMicrophone::Hear Hear() {
        return [this](std::span<float> piece) {
            if (heard.size() >= wanted) return;
            heard.insert(heard.end(), piece.begin(), piece.end());
            if (heard.size() >= wanted) is_done.release();
        };
    }
    bool Await() { return is_done.try_acquire_for(std::chrono::minutes(1)); }

    size_t wanted = Mixer::rate / 4;
    std::vector<float> heard;
    std::binary_semaphore is_done{0};
};

TEST(LiveMicrophoneThreads, HearsItsStandInAgainAndAgain) {
    // A saw: where it falls it begins again.
    auto saw = std::make_shared<Sound>(Sound{16000, 2, {}});
    for (int16_t i = 0; i < 1600; ++i)
        saw->samples.insert(saw->samples.end(), 2, static_cast<int16_t>(i * 10));
    Ear ear;
    const LiveMicrophone microphone(saw, ear.Hear());
    EXPECT_TRUE(microphone.Works());
    ASSERT_TRUE(ear.Await());
    for (const size_t at : {1000u, 2400u, 4000u, 7200u, 11000u})
        EXPECT_NEAR(ear.heard[at], static_cast<float>(at % 4800) / 3 * 10 / 32768, 1e-3) << at;
}

TEST(LiveMicrophoneThreads, HearsTheDeviceOfAProgramThatUsesIt) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    Ear ear;
    EXPECT_FALSE(LiveMicrophone(nullptr, ear.Hear()).Works());
    EXPECT_TRUE(ear.heard.empty());
    UseSoundDevices(true);
    {
        const LiveMicrophone microphone(nullptr, ear.Hear());
        EXPECT_TRUE(microphone.Works());
        EXPECT_TRUE(ear.Await());
        UseSoundDevices(false);
        EXPECT_FALSE(microphone.Works()) << "there is none any more";
    }
}

TEST(AudioSource, KeepsTimeByTheFrames) {
    Runtime runtime;
    AudioClip clip(Constant(0.5f, 1));
    SceneObject& object = SceneObject::Make("speaker");
    auto& source = object.Add<AudioSource>();
    auto& other = object.Add<AudioSource>();
    source.Play();
    EXPECT_FALSE(source.IsPlaying()) << "without a clip";
    source.SetClip(&clip);
    other.SetClip(&clip);
    source.Play();
    other.Play(0.5);
    runtime.SetTimeScale(0);
    runtime.Frame(0.9);
    EXPECT_TRUE(source.IsPlaying());
    runtime.Frame(0.1);
    EXPECT_FALSE(source.IsPlaying());
    EXPECT_TRUE(other.IsPlaying());

    source.SetLooping(true);
    source.Play();
    runtime.Frame(2.5);
    EXPECT_TRUE(source.IsPlaying());
    EXPECT_FALSE(other.IsPlaying());
    source.SetLooping(false);
    runtime.Frame(0.4);
    EXPECT_TRUE(source.IsPlaying()) << "to the end of the round";
    runtime.Frame(0.1);
    EXPECT_FALSE(source.IsPlaying());

    source.Play();
    object.SetActive(false);
    EXPECT_FALSE(source.IsPlaying());
}

TEST(Speakers, PlayTheSharedMixerOrAreSilent) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    EXPECT_FALSE(Speakers().Works()) << "nobody has said that this program uses any";
    EXPECT_FALSE(HasMicrophone());
    UseSoundDevices(true);
    {
        const Speakers speakers;
        EXPECT_TRUE(speakers.Works());
        EXPECT_TRUE(HasMicrophone());
        Mixer::Shared().Play(Constant(0.5f, 0.01), {});
    }
    setenv("SDL_AUDIODRIVER", "no such driver", 1);
    const LogCapture log;
    EXPECT_FALSE(Speakers().Works());
    EXPECT_FALSE(HasMicrophone());
    EXPECT_EQ(log.Count(LogLevel::Warning, "no sound"), 1);
    UseSoundDevices(false);
}

TEST(SpeakersThreads, WriteAFileThatCanBeReadMeanwhile) {
    const test::TemporaryFolder folder;
    const std::string path = folder / "heard.wav";
    Runtime runtime;
    SceneObject::Make("ear").Add<AudioListener>();
    const auto read = [&] {
        std::ifstream file(path, std::ios::binary);
        const LogCapture log;  // at first it's empty
        return DecodeSound(Bytes(std::istreambuf_iterator<char>(file), {}));
    };
    const int64_t voice = Mixer::Shared().Play(Constant(0.5f, 0.1), {.loop = true});
    double seconds_before = 0;
    {
        const Speakers speakers(path);
        EXPECT_TRUE(speakers.Works());
        std::shared_ptr<const Sound> sound;
        const auto patience = std::chrono::steady_clock::now() + std::chrono::minutes(1);
        while (!sound && std::chrono::steady_clock::now() < patience) sound = read();
        ASSERT_TRUE(sound);
        seconds_before = sound->Seconds();
        EXPECT_GT(seconds_before, 0.1);
        EXPECT_EQ(sound->rate, Mixer::rate);
        EXPECT_EQ(sound->channels, 2);
        EXPECT_NEAR(sound->samples.back(), 16384, 100);
    }
    Mixer::Shared().Stop(voice);
    EXPECT_GE(read()->Seconds(), seconds_before);
    EXPECT_FALSE(Speakers(folder / "none/heard.wav").Works());
}

}  // namespace
}  // namespace engine
