#include "ui/base/loading_animation_state.h"

#include "engine/animation/tween.h"
#include "engine/ui/area.h"

namespace game {

using engine::Area;

void LoadingAnimationState::Play() {
    constexpr float seconds = 0.15f;
    Object().SetActive(true);
    Area& cover = *Area::Of(Object());
    cover.SetOpacity(1);
    engine::PlayTween(engine::ChangeTo<&Area::Opacity, &Area::SetOpacity>(cover, 0.0f, seconds).WhenDone([] {
        EVENT_DEFINE::HOME_CHANGE_ANIMATION.Raise();
    }));
}

}  // namespace game
