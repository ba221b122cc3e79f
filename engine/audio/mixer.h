#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <mutex>
#include <span>
#include <utility>
#include <vector>

#include "engine/audio/audio_clip.h"
#include "engine/audio/echo_tap.h"
#include "engine/audio/sound_stream.h"

namespace engine {

// How a voice sounds. It can change while it plays.
struct VoiceSettings {
    float volume = 1;
    bool loop = false;
    int priority = 128;  // 0 matters most

    bool operator==(const VoiceSettings&) const = default;
};

// Adds up all that sounds. The main thread says what is to be heard and never waits for the mixing: its
// orders lie in a list that the sound thread takes as a whole.
class Mixer {
  public:
    static constexpr int rate = 48000;
    // More than these nobody can tell apart: the less important ones go on unheard.
    static constexpr size_t most_heard = 32;

    // The process's own, which the sound device plays.
    static Mixer& Shared();

    // ---- any thread
    // Answers a number for the others. Numbers of what has ended are harmless.
    int64_t Play(std::shared_ptr<const Sound> sound, const VoiceSettings& settings, double delay_seconds = 0);
    // This one has no end: it plays until it's stopped.
    int64_t Play(std::shared_ptr<SoundStream> stream, const VoiceSettings& settings);
    void Change(int64_t voice, const VoiceSettings& settings);
    void Stop(int64_t voice);

    // ---- one thread: whoever plays it
    // Fills the buffer with the next frames, left and right side by side, -1 to 1. Where all that sounds
    // would be louder, it gets softer as a whole for a moment: waves that are cut crackle.
    void Mix(std::span<float> frames);

    // What has been mixed.
    EchoTap& Played() { return played_; }

  private:
    struct Voice {
        std::shared_ptr<const Sound> sound;
        VoiceSettings settings;
        double delay = 0;         // frames of the mix
        double position = 0;      // frames of the sound
        float heard = 0;          // the volume of the last frame, so that changes do not click
        bool is_stopped = false;  // it fades away
        std::shared_ptr<SoundStream> stream = nullptr;  // in place of the sound

        void Approach(float volume);  // a frame nearer to it
    };
    struct Order {
        enum class Kind { Play, Change, Stop };
        Kind kind;
        int64_t number;
        Voice voice;
    };

    int64_t Begin(Voice voice);
    void TakeOrders();
    // False when it has ended.
    static bool AddVoice(Voice& voice, float volume, std::span<float> frames);
    void AddStream(Voice& voice, float volume, std::span<float> frames);
    void KeepInRange(std::span<float> frames);

    std::mutex mutex_;  // held only to add an order, or to take them all
    std::vector<Order> orders_;
    int64_t last_number_ = 0;

    std::map<int64_t, Voice> voices_;
    // These are kept so that nobody has to look for memory while the device waits.
    std::vector<Order> taken_;
    std::vector<std::pair<int, int64_t>> by_priority_;  // the numbers of the voices
    std::vector<float> gains_;                          // of the frames that are being mixed
    std::vector<float> said_;                           // by a stream
    float gain_ = 1;                                    // of the last frame
    EchoTap played_;
};

}  // namespace engine
