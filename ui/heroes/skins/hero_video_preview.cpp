#include "ui/heroes/skins/hero_video_preview.h"

#include <utility>

#include "engine/animation/tween.h"
#include "engine/templates/fields.h"
#include "engine/ui/area.h"
#include "ui/heroes/hero_figure.h"

namespace game {

FIELDS(HeroVideoPreview, characterAnim);

void HeroVideoPreview::SetData(int32_t skin_id, const Callback<void()>& on_complete) {
    constexpr float entrance = 0.6f;  // seconds, of one who doesn't move
    Object().SetActive(true);
    CancelCalls();
    on_complete_ = on_complete;
    if (!characterAnim) return Complete();
    HeroFigure& hero = HeroFigure::On(*characterAnim);
    hero.Enter(skin_id);
    auto& place = characterAnim->GetOrAdd<engine::Area>();
    place.SetOpacity(1);
    if (hero.Moves()) return;
    CallLater(entrance, Bind<&HeroVideoPreview::Complete>(this));
    place.SetOpacity(0);
    engine::PlayTween(engine::FadeTo(place, 1, entrance));
}

void HeroVideoPreview::OnStep() {
    if (!on_complete_ || IsCallPending(Bind<&HeroVideoPreview::Complete>(this))) return;
    if (HeroFigure::On(*characterAnim).IsIdle()) Complete();
}

void HeroVideoPreview::Complete() {
    if (const auto then = std::exchange(on_complete_, {})) then();
}

}  // namespace game
