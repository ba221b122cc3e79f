#include "ui/heroes/drawn_hero_card.h"

#include "app/services/sound_play_manager.h"
#include "config/constants/sound_define.h"
#include "engine/animation/tween.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(DrawnHeroCard, back_gob, Hidden(face));

void DrawnHeroCard::SetData(int32_t skin, int place) {
    constexpr float first = 0.35f, pause = 0.15f;  // seconds
    CancelCalls();
    face->ShowSkin(skin);
    face.SetActive(false);
    back_gob.SetActive(true);
    Object().SetLocalScale({1, 1, 1});
    CallLater(first + pause * static_cast<float>(place), Bind<&DrawnHeroCard::Turn>(this));
}

void DrawnHeroCard::Turn() {
    constexpr float half = 0.12f;
    const auto show = [this] {
        back_gob.SetActive(false);
        face.SetActive(true);
        SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_dakaimidian);
    };
    engine::PlayTween(
        engine::InTurn({engine::ScaleTo(Object(), {0, 1, 1}, half)
                            .Ease(engine::easing::InQuad)
                            .WhenDone(Callback<void()>(show)),
                        engine::ScaleTo(Object(), {1, 1, 1}, half).Ease(engine::easing::OutQuad)}));
}

}  // namespace game
