#include "ui/base/ui_effect.h"

#include <cmath>
#include <limits>

#include "app/services/sound_play_manager.h"
#include "config/constants/sound_define.h"
#include "engine/animation/easing.h"
#include "engine/render/display.h"
#include "engine/scene/runtime.h"
#include "engine/ui/canvas.h"
#include "engine/ui/look.h"
#include "engine/ui/pointer.h"
#include "ui/base/ui_utils.h"

namespace game {

using engine::Bind;

namespace {

// Rows of the sound table.
constexpr int32_t button_sound = SOUND_DEFINE::function_dianjianniu;
constexpr int32_t other_sound = SOUND_DEFINE::function_dianjikongbai;
constexpr int32_t slider_sound = SOUND_DEFINE::function_huatiaodonghua;

constexpr double effect_time = 0.35;  // seconds

double Now() {
    return engine::Runtime::Current().Clock().real_total;
}

engine::Control* ControlAt(engine::Vec2 place) {
    const std::vector<engine::SceneObject*> hits = engine::Pointer::HitsAt(place);
    auto* control = hits.empty() ? nullptr : hits.front()->GetAbove<engine::Control>();
    return control && control->Interactable() ? control : nullptr;
}

}  // namespace

void UIEffect::OnCreate() {
    if (!engine::Display::Exists()) return;
    constexpr int above_all_screens = std::numeric_limits<int>::max();
    engine::Display::Current().AddOverlay(above_all_screens, Bind<&UIEffect::Draw>(this));
}

void UIEffect::OnStep() {
    if (!engine::Display::Exists()) return;
    const engine::Input& input = engine::Display::Current().CurrentInput();
    if (input.pressed) {
        Release();
        engine::Control* control = ControlAt(input.pointer);
        const bool is_button = dynamic_cast<engine::Button*>(control) != nullptr;
        SoundPlayManager::Instance().PlaySound(is_button ? button_sound : other_sound);
        if (UIUtils::GetCurrentCanvas()) {
            touched_ = input.pointer;
            shown_until_ = Now() + effect_time;
        }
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

// Draws the mark of a touch, which spreads and fades.
void UIEffect::Draw(engine::Painter& painter) {
    const double left = (shown_until_ - Now()) / effect_time;
    if (left <= 0 || engine::Canvas::All().empty()) return;
    const float scale = engine::Canvas::All().back()->Scale();
    const float radius = std::round(26 * scale);
    if (click_effect_.Bounds().width != 2 * radius) {
        click_effect_.Clear();
        const engine::Color glow = engine::look::gold.WithAlpha(0.15f);
        click_effect_.Box({-radius, -radius, 2 * radius, 2 * radius},
                          {glow, glow, radius, engine::look::gold, 3 * scale});
    }
    const float spread = engine::easing::OutCubic(1 - static_cast<float>(left));
    painter.Draw(click_effect_,
                 {.offset = touched_, .scale = 0.3f + 0.7f * spread, .opacity = static_cast<float>(left)});
}

void UIEffect::SilderChange(float) {
    constexpr double pause = 0.3;  // seconds
    const double now = Now();
    if (now < next_tick_) return;
    next_tick_ = now + pause;
    SoundPlayManager::Instance().PlayFunctionSound(slider_sound);
}

}  // namespace game
