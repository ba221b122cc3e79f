#include "engine/video/video_player.h"

#include <utility>

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/video/film_decoder.h"

namespace engine {

namespace {

constexpr double ticks_a_second = 1e7;

double Now() {
    return Runtime::Current().Clock().real_total;
}

}  // namespace

VideoPlayer::VideoPlayer() = default;
VideoPlayer::VideoPlayer(const VideoPlayer& other)
    : Component(other),
      source(other.source),
      play_on_show(other.play_on_show),
      looping(other.looping),
      finish(other.finish) {}
VideoPlayer::~VideoPlayer() = default;

void VideoPlayer::OnShow() {
    Component::OnShow();
    if (play_on_show && !source.empty()) Play();
}

void VideoPlayer::OnHide() {
    Stop();
    Component::OnHide();
}

void VideoPlayer::Prepare() {
    Stop();
    Open();
}

void VideoPlayer::Open() {
    opened_ = source;
    film_ = std::make_shared<FilmDecoder>(
        FilmDecoder::Film{.source = source, .with_sound = audio != nullptr, .finish = finish});
    film_->SetLooping(looping);
}

void VideoPlayer::Play() {
    if (!film_ || opened_ != source) {
        Prepare();
    } else if (has_begun_) {
        film_->Rewind();
    }
    is_wanted_ = true;
    if (is_prepared_) Begin();
}

void VideoPlayer::Rewind() {
    if (film_) film_->Rewind();
}

void VideoPlayer::Stop() {
    film_ = nullptr;
    if (audio && sound_) audio->Stop();
    is_wanted_ = is_prepared_ = has_begun_ = playing_ = false;
}

double VideoPlayer::Time() const {
    return playing_ ? Now() - start_ : 0;
}

void VideoPlayer::Begin() {
    has_begun_ = playing_ = true;
    start_ = Now();
    rounds_ = 0;
    PlaySound();
    started.Raise();
}

void VideoPlayer::PlaySound() {
    if (!audio || !sound_) return;
    audio->SetClip(*sound_);
    audio->Play();
}

void VideoPlayer::Show(std::shared_ptr<const FilmFrame> frame) {
    if (!target) {
        texture_ = std::make_unique<Texture>(Image());
        target = *texture_;
    }
    ShowFrame(*target, std::move(frame));
}

// A handler may stop the film or begin another one.
void VideoPlayer::OnStep() {
    const std::shared_ptr<FilmDecoder> film = film_;
    if (!film) return;
    film->SetLooping(looping);
    if (game_waits) film->AwaitOpening();
    const FilmDecoder::State state = film->Status();
    if (state == FilmDecoder::State::Failed) {
        const std::string problem = Concat("the film ", opened_, ": ", film->Problem());
        Stop();
        LogWarning(problem);
        failed.Raise(problem);
        return;
    }
    if (state == FilmDecoder::State::Opening) return;
    if (is_prepared_) {
        if (playing_) {
            GoOn(static_cast<int64_t>(Time() * ticks_a_second));
        } else if (std::shared_ptr<const FilmFrame> first = film->Take(0)) {
            Show(std::move(first));
        }
        return;
    }
    is_prepared_ = true;
    const std::shared_ptr<const Sound> heard = film->HeardSound();
    sound_ = heard ? std::make_unique<AudioClip>(heard) : nullptr;  // that of the last film has ended
    Show(film->Take(0));
    prepared.Raise();
    if (film_ != film) return;
    first_frame.Raise();
    if (film_ == film && is_wanted_ && !playing_) Begin();
}

void VideoPlayer::GoOn(int64_t now) {
    const std::shared_ptr<FilmDecoder> film = film_;
    if (std::shared_ptr<const FilmFrame> frame = film->Take(now, game_waits)) Show(std::move(frame));
    const int64_t length = film->Length();
    if (length == 0 || now < (rounds_ + 1) * length) return;
    rounds_ = now / length;
    if (looping) {
        PlaySound();
    } else {
        playing_ = false;
    }
    ended.Raise();
}

}  // namespace engine
