#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <utility>

#include "engine/core/signal.h"
#include "engine/scene/component.h"
#include "engine/video/video_player.h"
#include "video/avpk_device_util.h"
#include "video/clip.h"
#include "video/film_picture.h"

namespace game {

// Plays one film again and again, on an object with an Area.
class BackgroundVideoPlayer : public engine::Component, public IAvpkSourceConsumer {
  public:
    // Without a source the film is silent.
    explicit BackgroundVideoPlayer(FilmPicture::Style style = FilmPicture::Style::Landscape,
                                   engine::Ref<engine::AudioSource> audio = {})
        : style_(style), audio_(std::move(audio)) {}
    BackgroundVideoPlayer(const BackgroundVideoPlayer&) = delete;

    std::string VideoPath = "CharacterAnims/background.mp4";
    std::string BasePath;
    bool SuppressAutoPlay = false;  // otherwise that one plays at the start
    // How much sharper its pictures are made: 0 to 2. The driver shows them as they are.
    enum class RCASMode { Lite, FSR1 };
    RCASMode RcasMode = RCASMode::Lite;
    bool EnableRCAS = true;
    float RCASSharpness() const { return sharpness_; }
    void SetRCASSharpness(float sharpness) { sharpness_ = std::clamp(sharpness, 0.0f, 2.0f); }

    void SetCustomSource(std::shared_ptr<IAvpkSource> source) override { custom_source_ = std::move(source); }
    void ClearCustomSource() override { custom_source_ = nullptr; }

    void ChangeVideo(const std::string& newRelativePath);
    void Play(const std::string& relativePath);
    void Stop();
    bool IsPlaying() const { return clip_ != nullptr; }

    engine::Signal<> first_frame;
    engine::Signal<> failed;  // nothing new is seen

    void OnCreate() override;
    void OnStart() override;
    void OnHide() override;

  private:
    void OnFirstFrame();
    void OnFailed(const std::string& problem);

    const FilmPicture::Style style_;
    const engine::Ref<engine::AudioSource> audio_;
    std::shared_ptr<IAvpkSource> custom_source_;
    engine::Ref<FilmPicture> display_;
    engine::Ref<engine::VideoPlayer> player_;
    ClipLoad load_;
    std::shared_ptr<Clip> clip_;
    float sharpness_ = 0.6f;
};

}  // namespace game
