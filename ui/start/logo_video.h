#pragma once

#include <string>

#include "ui/base/basic_ui_screen.h"

namespace game {

class BackgroundVideoPlayer;

// The film behind the start screen, if the server names one, and a still until it begins.
class LogoVideo : public BasicUIScreen {
  public:
    static constexpr std::string_view DEFAULT_VIDEO_URL = "denglu_sanzhounian.avpk";

    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;

    // The one that the device has.
    void LoadLogo();
    // Another one has been downloaded.
    void UpdateLogo();
    void SetLogoImage(const std::string& url);
    void PlayLogoPreviewVideo(const std::string& url);

    Widget<SceneObject> film_gob;
    Widget<Picture> image;

  private:
    void HideImage() { image.SetActive(false); }

    engine::Ref<BackgroundVideoPlayer> bgVideoPlayer_;
};

// A film that has come with the client, or been downloaded: seen as soon as it begins.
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
