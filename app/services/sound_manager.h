#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "base/singleton_component.h"
#include "config/records/resources.h"
#include "engine/assets/asset_load.h"
#include "engine/audio/audio_source.h"
#include "engine/core/callback.h"

namespace game {

// Plays the sounds of the sound table. Each belongs to a channel, which has room for so many at a time: what
// finds none is not heard. Main thread only.
class SoundManager : public tolvi::SingletonComponent<SoundManager> {
  public:
    static constexpr int32_t music_channel = 0;  // the sound of videos, too
    static constexpr int32_t scene_channel = 1;  // of battles, and of places
    static constexpr int32_t voice_channel = 2;
    static constexpr int32_t function_channel = 3;  // the interface
    static constexpr std::array<int32_t, 4> effect_channels = {1, 2, 3, 4};

    // The action runs so many ms before the sound ends, unless it is stopped before.
    void PlaySound(int32_t index, float delay_seconds = 0, engine::Callback<void()> action = {},
                   int32_t lead_ms = 0);
    void StopChannel(int32_t channel_id);
    void StopAllChannel();

    // Also of what plays already. Unknown channels are silent and muted.
    bool IsMute(int32_t channel_id) const { return !Has(channel_id) || channels_[channel_id].is_mute; }
    float GetVolume(int32_t channel_id) const { return Has(channel_id) ? channels_[channel_id].volume : 0; }
    void SetMute(int32_t channel_id, bool is_mute);
    void SetVolume(int32_t channel_id, float volume);

    // For a video player.
    engine::AudioSource& GetVideoAudioSource() { return *video_audio_source_; }

    // Loads sounds that must not come late, in place of those before.
    void SoundCache(const std::vector<int32_t>& cache_ids);
    void ClearAllCache();

    void OnCreate() override;
    void OnStep() override;

  private:
    struct Playing {
        double end = 0;  // by the clock's real time
        float volume = 1;
        engine::Ref<engine::AudioSource> source;
        engine::Callback<void()> action;
    };
    struct Channel {
        float volume = 1;
        bool is_mute = false;
        std::vector<engine::Ref<engine::AudioSource>> idle;
        std::vector<Playing> playing;  // in the order in which they began
        int32_t stops = 0;             // what was asked for before the last one is not heard any more
    };

    static constexpr size_t channel_count = 5;
    static bool Has(int32_t channel_id) { return channel_id >= 0 && channel_id < int32_t{channel_count}; }

    void MakeSources();
    void Begin(const SoundVO& sound, const engine::Ref<engine::AudioClip>& clip, float delay_seconds,
               engine::Callback<void()> action, int32_t lead_ms);
    void ApplySettings(const Channel& channel) const;
    void EndFinished(Channel& channel);

    std::array<Channel, channel_count> channels_;
    bool has_sources_ = false;
    engine::Ref<engine::AudioSource> video_audio_source_;
    std::vector<std::shared_ptr<engine::AssetLoad>> cache_;
    int32_t cached_first_ = -1;
};

}  // namespace game
