#include "ui/heroes/detail/hero_preview_ui.h"

#include "engine/templates/fields.h"
#include "engine/ui/picture.h"
#include "engine/ui/pointer.h"

namespace game {

FIELDS(HeroPreviewUI, preview_parent);

void HeroPreviewUI::OnShow() {
    BasicUIScreen::OnShow();
    if (!preview_parent) return;
    preview_parent->GetOrAdd<Picture>();  // an empty one, as models take no touches
    auto& drag = preview_parent->GetOrAdd<engine::PointerListener>().On(engine::PointerStep::Drag);
    const Callback<void(const engine::PointerEvent&)> turn(
        [this](const engine::PointerEvent& event) { Turn(event.moved.x); });
    drag.Add(turn);
    WhenItEnds([&drag, turn] { drag.Remove(turn); });
}

void HeroPreviewUI::OnHide() {
    BasicUIScreen::OnHide();
    Clear();
}

void HeroPreviewUI::Clear() {
    if (hero_model) hero_model->Destroy();
    hero_model = {};
}

void HeroPreviewUI::Turn(float moved) {
    constexpr float degrees_a_pixel = -0.5F;
    if (!hero_model) return;
    hero_model->SetLocalRotation(engine::Quaternion::AngleAxis(moved * degrees_a_pixel, {0, 1, 0}) *
                                 hero_model->LocalRotation());
}

}  // namespace game
