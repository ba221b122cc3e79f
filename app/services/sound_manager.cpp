#include "app/services/sound_manager.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "app/assets/addressables_asset_utils.h"
#include "config/managers/lobby/resource_config_managers.h"
#include "engine/assets/assets.h"
#include "engine/audio/audio_clip.h"
#include "engine/scene/runtime.h"

namespace game {

using engine::AudioClip;
using engine::AudioSource;

namespace {

constexpr double never = std::numeric_limits<double>::infinity();

double Now() {
    return engine::Runtime::Current().Clock().real_total;
}

}  // namespace

void SoundManager::OnCreate() {
    SingletonComponent::OnCreate();
    if (!engine::AudioListener::Exists()) Object().Add<engine::AudioListener>();
    video_audio_source_ = Object().Add<AudioSource>();
}

void SoundManager::MakeSources() {
    has_sources_ = true;
    for (size_t id = 0; id < channel_count; ++id) {
        const auto* setting = SoundConfigManager::Instance().GetChannelSetting(static_cast<int32_t>(id));
        for (int32_t i = 0; setting && i < setting->count; ++i) {
            channels_[id].idle.push_back(Object().Add<AudioSource>());
        }
    }
}

void SoundManager::PlaySound(int32_t index, float delay_seconds, engine::Callback<void()> action,
                             int32_t lead_ms) {
    if (!SoundConfigManager::Instance().IsInitialized()) return;
    if (!has_sources_) MakeSources();
    const SoundVO* sound = SoundConfigManager::Instance().GetSoundVO(index);
    if (!sound || !Has(sound->channel)) return;
    // A source is taken once the clip is there, so that one that never comes blocks none.
    AddressablesAssetUtils::LoadResource<AudioClip>(
        sound->sound_name, [=, self = engine::Ref(this),
                            stops = channels_[sound->channel].stops](const engine::Ref<AudioClip>& clip) {
            if (!self || self->channels_[sound->channel].stops != stops) return;
            self->Begin(*sound, clip, delay_seconds, action, lead_ms);
        });
}

void SoundManager::Begin(const SoundVO& sound, const engine::Ref<AudioClip>& clip, float delay_seconds,
                         engine::Callback<void()> action, int32_t lead_ms) {
    Channel& channel = channels_[sound.channel];
    if (channel.idle.empty()) return;
    Playing playing{.end = Now() + delay_seconds + clip->Length(),
                    .volume = sound.volume,
                    .source = channel.idle.back(),
                    .action = std::move(action)};
    channel.idle.pop_back();
    if (playing.action) playing.end -= lead_ms / 1000.0;

    AudioSource& source = *playing.source;
    source.SetClip(clip);
    source.SetPriority(sound.priority);
    source.SetLooping(sound.loop != 0);
    channel.playing.push_back(std::move(playing));
    ApplySettings(channel);
    source.Play(delay_seconds);
}

void SoundManager::StopChannel(int32_t channel_id) {
    if (!Has(channel_id)) return;
    Channel& channel = channels_[channel_id];
    ++channel.stops;
    for (const Playing& playing : std::exchange(channel.playing, {})) {
        playing.source->Stop();
        channel.idle.push_back(playing.source);
    }
}

void SoundManager::StopAllChannel() {
    for (size_t id = 0; id < channel_count; ++id) StopChannel(static_cast<int32_t>(id));
}

void SoundManager::SetMute(int32_t channel_id, bool is_mute) {
    if (!Has(channel_id)) return;
    channels_[channel_id].is_mute = is_mute;
    ApplySettings(channels_[channel_id]);
}

void SoundManager::SetVolume(int32_t channel_id, float volume) {
    if (!Has(channel_id)) return;
    channels_[channel_id].volume = volume;
    ApplySettings(channels_[channel_id]);
}

void SoundManager::ApplySettings(const Channel& channel) const {
    for (const Playing& playing : channel.playing) {
        playing.source->SetVolume(playing.volume * channel.volume);
        playing.source->SetMuted(channel.is_mute);
    }
    if (&channel != &channels_[music_channel]) return;
    video_audio_source_->SetVolume(channel.volume);
    video_audio_source_->SetMuted(channel.is_mute);
}

void SoundManager::OnStep() {
    for (Channel& channel : channels_) EndFinished(channel);
}

// What runs here may play and stop sounds, so look anew each time.
void SoundManager::EndFinished(Channel& channel) {
    while (!channel.playing.empty()) {
        // Of those that end together the latest comes first.
        const auto last = std::min_element(channel.playing.rbegin(), channel.playing.rend(),
                                           [](const Playing& a, const Playing& b) { return a.end < b.end; });
        if (last->end > Now()) return;
        const engine::Callback<void()> action = std::exchange(last->action, {});
        if (last->source->Looping()) {
            last->end = never;
        } else {
            // To be taken last: after an early action the end is still to be heard.
            channel.idle.insert(channel.idle.begin(), last->source);
            channel.playing.erase(std::next(last).base());
        }
        if (action) action();
    }
}

void SoundManager::SoundCache(const std::vector<int32_t>& cache_ids) {
    if (cache_ids.empty() || cache_ids[0] == cached_first_) return;
    ClearAllCache();
    cached_first_ = cache_ids[0];
    for (const int32_t index : cache_ids) {
        if (const SoundVO* sound = SoundConfigManager::Instance().GetSoundVO(index)) {
            cache_.push_back(engine::Assets::Current().Load<AudioClip>(sound->sound_name));
        }
    }
}

void SoundManager::ClearAllCache() {
    for (const auto& load : std::exchange(cache_, {})) load->Release();
    cached_first_ = -1;
}

}  // namespace game
