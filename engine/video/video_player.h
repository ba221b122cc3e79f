#pragma once

#include <string>

#include "engine/audio/audio_source.h"
#include "engine/core/signal.h"
#include "engine/render/texture.h"
#include "engine/scene/component.h"

namespace engine {

// Shows a film on a texture. There is no decoder yet: preparing or playing one raises `failed` in a later
// frame, upon which screens show their still picture and go on.
class VideoPlayer : public Component {
  public:
    std::string source;  // an address or a URL
    bool play_on_show = false;
    bool looping = false;
    Ref<Texture> target;
    Ref<AudioSource> audio;

    void Prepare();
    void Play() { Prepare(); }
    void Stop();  // nothing is raised any more
    bool IsPlaying() const { return false; }

    Signal<> prepared;
    Signal<> started;
    Signal<> first_frame;
    Signal<> ended;  // at each end of a looping film
    Signal<const std::string&> failed;

    void OnShow() override;

  private:
    void Fail();
};

}  // namespace engine
