#pragma once

#include <string>

#include "ui/base/basic_ui_screen.h"

namespace game {

class BackgroundVideoPlayer;

// The film behind the start screen, if the server names one. A still picture is shown until it begins.
class LogoVideo : public BasicUIScreen {
  public:
    static constexpr std::string_view DEFAULT_VIDEO_URL = "denglu_sanzhounian.avpk";

    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;

    // Shows the film that is stored on the device.
    void LoadLogo();
    // Shows a film that has just been downloaded.
    void UpdateLogo();
    void SetLogoImage(const std::string& url);
    void PlayLogoPreviewVideo(const std::string& url);

    Widget<SceneObject> film_gob;
    Widget<Picture> image;

  private:
    void HideImage() { image.SetActive(false); }

    engine::Ref<BackgroundVideoPlayer> bgVideoPlayer_;
};

// Plays a film that came with the client or was downloaded. The screen stays empty until the first picture.
class PlayLogoVideo : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;

    void PlayLogoPreviewVideo();

    Widget<SceneObject> image;

  private:
    void ShowImage();

    engine::Ref<BackgroundVideoPlayer> bgVideoPlayer_;
};

}  // namespace game
