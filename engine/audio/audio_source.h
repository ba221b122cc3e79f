#pragma once

#include <cstdint>

#include "engine/audio/audio_clip.h"
#include "engine/audio/mixer.h"
#include "engine/scene/component.h"

namespace engine {

// Plays one clip at a time; an object can have several. It keeps time by the frames, not by the device: a
// clip lasts as long on a machine without sound. What plays is silent once the source is hidden.
class AudioSource : public Component {
  public:
    AudioSource() = default;
    // A copy has the same settings, and is silent.
    AudioSource(const AudioSource& other);

    const Ref<AudioClip>& Clip() const { return clip_; }
    // Stops what plays when it is another one.
    void SetClip(const Ref<AudioClip>& clip);

    float Volume() const { return settings_.volume; }
    void SetVolume(float volume);  // 0 to 1
    bool Muted() const { return muted_; }
    void SetMuted(bool muted);  // time goes on
    bool Looping() const { return settings_.loop; }
    void SetLooping(bool loop);
    int Priority() const { return settings_.priority; }
    void SetPriority(int priority);  // 0 matters most

    // From the start of the clip, in real time. Without a clip, or while hidden, nothing happens.
    void Play(double delay_seconds = 0);
    void Stop();
    // From the call of Play on, until the clip has ended.
    bool IsPlaying() const;

    void OnHide() override;

  private:
    VoiceSettings Heard() const;
    void Update();

    Ref<AudioClip> clip_;
    VoiceSettings settings_;
    bool muted_ = false;
    int64_t voice_ = 0;
    bool playing_ = false;
    double start_ = 0;  // by the clock's real time
    double end_ = 0;    // the same, unless it loops
};

// The ear. One is enough for everything; while none is visible the device stays silent.
class AudioListener : public Component {
  public:
    static bool Exists();  // from any thread

    void OnShow() override;
    void OnHide() override;
};

}  // namespace engine
