#include "ui/heroes/skins/hero_video_pop_ui.h"

#include "app/services/sound_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/painted_picture.h"
#include "video/film_picture.h"

namespace game {

FIELDS(PlayHeroVideo, default_obj, video_player, loading_ui);
FIELDS(HeroVideoPopUI, videoItem, play_button, close_button);

void PlayHeroVideo::OnShow() {
    BasicUIScreen::OnShow();
    if (!video_player) return;
    Player().audio = SoundManager::Instance().GetVideoAudioSource();
    const Callback<void()> end = Bind<&PlayHeroVideo::End>(this);
    const Callback<void(const std::string&)> fail([this](const std::string&) { ShowStill(); });
    Player().ended.Add(end);
    Player().failed.Add(fail);
    WhenItEnds([player = engine::Ref<engine::VideoPlayer>(Player()), end, fail] {
        player->ended.Remove(end);
        player->failed.Remove(fail);
    });
}

void PlayHeroVideo::OnHide() {
    BasicUIScreen::OnHide();
    Clear();
}

void PlayHeroVideo::Clear() {
    if (!video_player) return;
    Player().Stop();
    Player().source.clear();
}

void PlayHeroVideo::PlayHeroPreviewVideo(const std::string& hero_preview_video) {
    if (hero_preview_video == "empty") return ShowStill();
    loading_ui.SetActive(true);
    default_obj.SetActive(false);
    video_player.SetActive(true);
    if (video_player) SetUrlVideo(Player(), hero_preview_video, Bind<&PlayHeroVideo::ShowFilm>(this));
}

// Shows the skin's painting until its film is there, or if it has none.
void PlayHeroVideo::SetData(int32_t skin) {
    using engine::PaintedPicture;
    const SkinDataVO* look = HeroConfigManager::Instance().GetSkinData(skin);
    if (default_obj)
        PaintedPicture::On(*default_obj, PaintedPicture::Style::Portrait)
            .SetAddress(engine::Concat("hero/", skin, "/portrait"));
    PlayHeroPreviewVideo(look ? look->hero_preview_video : "empty");
}

void PlayHeroVideo::ShowStill() {
    loading_ui.SetActive(false);
    video_player.SetActive(false);
    default_obj.SetActive(true);
}

// Also called when there is no film after all.
void PlayHeroVideo::ShowFilm() {
    loading_ui.SetActive(false);
    if (!Player().target) return;
    video_player->GetOrAdd<FilmPicture>().SetTexture(Player().target);
    Player().Play();
}

void HeroVideoPopUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(play_button, Bind<&HeroVideoPopUI::PlayVideo>(this));
    Listen(close_button, Bind<&HeroVideoPopUI::Close>(this));
    play_button.SetActive(false);
    if (videoItem) videoItem->ended = Bind<&HeroVideoPopUI::EndWithVideoPlay>(this);
}

void HeroVideoPopUI::Open(int32_t skin_id, int32_t skin_index) {
    Object().SetActive(true);
    current_skin_id = skin_id;
    current_skin_index = skin_index;
    videoItem->SetData(skin_id);
}

void HeroVideoPopUI::PlayVideo() {
    videoItem->Replay();
    play_button.SetActive(false);
}

void HeroVideoPopUI::EndWithVideoPlay() {
    videoItem->Rewind();
    play_button.SetActive(true);
}

}  // namespace game
