#include "ui/start/logo_video.h"

#include "app/films/avpk_sources.h"
#include "app/services/sound_manager.h"
#include "app/startup/startup_events.h"
#include "base/storage/file_system.h"
#include "config/constants/define.h"
#include "engine/templates/fields.h"
#include "engine/ui/area.h"
#include "video/background_video_player.h"

namespace game {

FIELDS(LogoVideo, film_gob, Hidden(image));
FIELDS(PlayLogoVideo, image);

using tolvi::FileSystem;

void LogoVideo::OnCreate() {
    BasicUIScreen::OnCreate();
    bgVideoPlayer_ = film_gob->Add<BackgroundVideoPlayer>(
        FilmPicture::Style::Landscape,
        engine::Ref<engine::AudioSource>(SoundManager::Instance().GetVideoAudioSource()));
    bgVideoPlayer_->SuppressAutoPlay = true;
    bgVideoPlayer_->SetCustomSource(LogoVideoAvpkSource::Instance());
    bgVideoPlayer_->first_frame.Add(Bind<&LogoVideo::HideImage>(this));
}

void LogoVideo::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::LOAD_LOGO_VIDEO, Bind<&LogoVideo::LoadLogo>(this));
    Listen(EVENT_DEFINE::UPDATE_LOGO_VIDEO, Bind<&LogoVideo::UpdateLogo>(this));
    if (!DEFINE::LOGO_VIDEO.Get().empty()) LoadLogo();
}

void LogoVideo::OnHide() {
    if (bgVideoPlayer_) bgVideoPlayer_->Stop();
    BasicUIScreen::OnHide();
}

void LogoVideo::LoadLogo() {
    const auto picture = FileSystem::ReadEncryptionDB(std::string(DEFINE::LOGO_IMAGE_KEY));
    const auto film = FileSystem::ReadEncryptionDB(std::string(DEFINE::LOGO_VIDEO_KEY));
    if (picture && film) SetLogoImage(*picture);
    PlayLogoPreviewVideo(picture && film ? *film : std::string(DEFAULT_VIDEO_URL));
}

void LogoVideo::UpdateLogo() {
    const std::string picture = DEFINE::ContentUrl(DEFINE::LOGO_IMAGE.Get());
    SetLogoImage(picture);
    PlayLogoPreviewVideo(DEFINE::ContentUrl(DEFINE::LOGO_VIDEO.Get()));
    FileSystem::SaveEncryptionDB(std::string(DEFINE::LOGO_IMAGE_KEY), picture);
}

void LogoVideo::SetLogoImage(const std::string& url) {
    image.SetActive(true);
    SetUrlRawImage(image, url);
}

void LogoVideo::PlayLogoPreviewVideo(const std::string& url) {
    bgVideoPlayer_->ChangeVideo(url.substr(url.rfind('/') + 1));
}

void PlayLogoVideo::OnCreate() {
    BasicUIScreen::OnCreate();
    bgVideoPlayer_ = image->Add<BackgroundVideoPlayer>();
    bgVideoPlayer_->SuppressAutoPlay = true;
    SetupVideoSource(*bgVideoPlayer_);
    for (auto* const signal : {&bgVideoPlayer_->first_frame, &bgVideoPlayer_->failed})
        signal->Add(Bind<&PlayLogoVideo::ShowImage>(this));
}

void PlayLogoVideo::PlayLogoPreviewVideo() {
    image->GetOrAdd<engine::Area>().SetOpacity(0);
    bgVideoPlayer_->ChangeVideo("logo_preview/logo_preview.avpk");
}

void PlayLogoVideo::ShowImage() {
    image->GetOrAdd<engine::Area>().SetOpacity(1);
}

}  // namespace game
