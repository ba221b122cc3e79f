/*
 * Plays a film in a loop and shows it in a widget of its own. OnCreate builds the picture and the
 * player; Play starts a load, whose callback puts the clip on the player and starts it. The
 * picture gets its texture with the first frame, and Stop ends the load, the playing and the hold
 * on the clip.
 */
#include "video/background_video_player.h"

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/ui/widget.h"

namespace game {

void BackgroundVideoPlayer::OnCreate() {
    Component::OnCreate();
    display_ = engine::AddWidget<FilmPicture>(Object(), "film", engine::AreaLayout::Fill(), style_);
    engine::SceneObject& films = engine::SceneObject::Make("player", Object());
    player_ = films.Add<engine::VideoPlayer>();
    player_->looping = true;
    player_->audio = audio_;
    player_->first_frame.Add(engine::Bind<&BackgroundVideoPlayer::OnFirstFrame>(this));
    player_->failed.Add(engine::Bind<&BackgroundVideoPlayer::OnFailed>(this));
}

void BackgroundVideoPlayer::OnStart() {
    Component::OnStart();
    if (!SuppressAutoPlay && !VideoPath.empty()) Play(VideoPath);
}

void BackgroundVideoPlayer::OnHide() {
    Stop();
    Component::OnHide();
}

void BackgroundVideoPlayer::ChangeVideo(const std::string& newRelativePath) {
    // An empty path still stops the present film, as Play then returns at once.
    Stop();
    Play(newRelativePath);
}

void BackgroundVideoPlayer::Play(const std::string& relativePath) {
    if (relativePath.empty()) return;
    VideoPath = relativePath;
    SuppressAutoPlay = true;  // the start may still be to come
    load_.Begin({.path = relativePath, .custom_source = custom_source_, .base_path = BasePath},
                [this](std::shared_ptr<Clip> clip) {
                    if (!clip) return OnFailed(engine::Concat("there is no such film: ", VideoPath));
                    // Without a folder rfind gives npos, and adding 1 makes it 0, so the whole
                    // name is taken. "films/a.mp4" gives "bg_a".
                    clip->PutOn(
                        *player_,
                        engine::Concat("bg_", WithEnding(VideoPath.substr(VideoPath.rfind('/') + 1), "")));
                    clip_ = std::move(clip);  // the one before isn't served any more
                    player_->Play();
                });
}

void BackgroundVideoPlayer::Stop() {
    load_.Cancel();
    // The player stops before the clip it plays is let go.
    if (player_) player_->Stop();
    clip_ = nullptr;
}

void BackgroundVideoPlayer::OnFirstFrame() {
    display_->SetTexture(player_->target);
    // Raised after the texture is set, so that listeners find the picture in place.
    first_frame.Raise();
}

// Reached from the player's own event and from a load that brings no clip.
void BackgroundVideoPlayer::OnFailed(const std::string& problem) {
    engine::LogError("[BackgroundVideo] ", problem);
    failed.Raise();
}

}  // namespace game
