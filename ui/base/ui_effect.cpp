#include "ui/base/ui_effect.h"

#include "app/services/sound_play_manager.h"
#include "engine/render/display.h"
#include "engine/scene/runtime.h"
#include "engine/ui/pointer.h"

namespace game {

using engine::Bind;

namespace {

// Places in the sound table.
constexpr int32_t button_sound = 273;
constexpr int32_t other_sound = 293;
constexpr int32_t slider_sound = 355;

engine::Control* ControlAt(engine::Vec2 place) {
    const std::vector<engine::SceneObject*> hits = engine::Pointer::HitsAt(place);
    auto* control = hits.empty() ? nullptr : hits.front()->GetAbove<engine::Control>();
    return control && control->Interactable() ? control : nullptr;
}

}  // namespace

void UIEffect::OnStep() {
    if (!engine::Display::Exists()) return;
    const engine::Input& input = engine::Display::Current().CurrentInput();
    if (input.pressed) {
        Release();
        engine::Control* control = ControlAt(input.pointer);
        const bool is_button = dynamic_cast<engine::Button*>(control) != nullptr;
        SoundPlayManager::Instance().PlaySound(is_button ? button_sound : other_sound);
        if (auto* slider = dynamic_cast<engine::Slider*>(control)) {
            slider_ = *slider;
            slider->changed.Add(Bind<&UIEffect::SilderChange>(this));
        }
    }
    if (input.released) Release();
}

void UIEffect::Release() {
    if (slider_) slider_->changed.Remove(Bind<&UIEffect::SilderChange>(this));
    slider_ = nullptr;
}

void UIEffect::SilderChange(float) {
    constexpr double pause = 0.3;  // seconds
    const double now = engine::Runtime::Current().Clock().real_total;
    if (now < next_tick_) return;
    next_tick_ = now + pause;
    SoundPlayManager::Instance().PlayFunctionSound(slider_sound);
}

}  // namespace game
