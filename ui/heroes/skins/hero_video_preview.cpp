#include "ui/heroes/skins/hero_video_preview.h"

#include "engine/animation/tween.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/painted_picture.h"

namespace game {

FIELDS(HeroVideoPreview, characterAnim);

void HeroVideoPreview::SetData(int32_t skin_id, const Callback<void()>& on_complete) {
    constexpr float entrance = 0.6f;  // seconds
    Object().SetActive(true);
    CancelCalls();
    CallLater(entrance, on_complete);
    if (!characterAnim) return;
    engine::PaintedPicture::On(*characterAnim, engine::PaintedPicture::Style::Portrait)
        .SetAddress(engine::Concat("hero/", skin_id, "/portrait"));
    auto& place = characterAnim->GetOrAdd<engine::Area>();
    place.SetOpacity(0);
    engine::PlayTween(engine::FadeTo(place, 1, entrance));
}

}  // namespace game
