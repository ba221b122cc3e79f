#include "engine/audio/audio_source.h"

#include <algorithm>
#include <atomic>
#include <cmath>
#include <utility>

#include "engine/scene/runtime.h"

namespace engine {

namespace {

std::atomic<int> visible_listeners = 0;

double Now() {
    return Runtime::Current().Clock().real_total;
}

}  // namespace

AudioSource::AudioSource(const AudioSource& other)
    : Component(other), clip_(other.clip_), settings_(other.settings_), muted_(other.muted_) {}

void AudioSource::SetClip(const Ref<AudioClip>& clip) {
    if (clip_ == clip) return;
    Stop();
    clip_ = clip;
}

VoiceSettings AudioSource::Heard() const {
    VoiceSettings heard = settings_;
    if (muted_) heard.volume = 0;
    return heard;
}

void AudioSource::Update() {
    if (playing_) Mixer::Shared().Change(voice_, Heard());
}

void AudioSource::SetVolume(float volume) {
    settings_.volume = std::clamp(volume, 0.0f, 1.0f);
    Update();
}

void AudioSource::SetMuted(bool muted) {
    muted_ = muted;
    Update();
}

void AudioSource::SetLooping(bool loop) {
    if (settings_.loop == loop) return;
    settings_.loop = loop;
    // One that has been looping plays its present round to the end.
    const double length = clip_ ? clip_->Length() : 0;
    if (playing_ && length > 0) {
        end_ = start_ + std::max(1.0, std::ceil((Now() - start_) / length)) * length;
    }
    Update();
}

void AudioSource::SetPriority(int priority) {
    settings_.priority = priority;
    Update();
}

void AudioSource::Play(double delay_seconds) {
    Stop();
    if (!clip_ || !Visible()) return;
    playing_ = true;
    start_ = Now() + std::max(0.0, delay_seconds);
    end_ = start_ + clip_->Length();
    voice_ = Mixer::Shared().Play(clip_->Samples(), Heard(), delay_seconds);
}

void AudioSource::Stop() {
    if (std::exchange(playing_, false)) Mixer::Shared().Stop(voice_);
}

bool AudioSource::IsPlaying() const {
    return playing_ && (settings_.loop || Now() < end_ - 1e-6);
}

void AudioSource::OnHide() {
    Stop();
    Component::OnHide();
}

bool AudioListener::Exists() {
    return visible_listeners > 0;
}

void AudioListener::OnShow() {
    Component::OnShow();
    ++visible_listeners;
}

void AudioListener::OnHide() {
    --visible_listeners;
    Component::OnHide();
}

}  // namespace engine
