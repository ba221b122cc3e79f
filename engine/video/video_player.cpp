#include "engine/video/video_player.h"

#include "engine/core/text.h"

namespace engine {

void VideoPlayer::OnShow() {
    Component::OnShow();
    if (play_on_show) Play();
}

void VideoPlayer::Prepare() {
    Stop();
    CallLater(0, Bind<&VideoPlayer::Fail>(this));
}

void VideoPlayer::Stop() {
    CancelCall(Bind<&VideoPlayer::Fail>(this));
}

void VideoPlayer::Fail() {
    failed.Raise(Concat("no decoder for ", source));
}

}  // namespace engine
