#include "ui/base/main_tip_ui.h"

#include <algorithm>
#include <iterator>

#include "app/services/sound_play_manager.h"
#include "app/text/text_of.h"
#include "engine/animation/tween.h"
#include "engine/templates/backdrop.h"

namespace game {

FIELDS(MainTipUI, general_tip);

namespace {

constexpr std::string_view warnings[] = {
    "SYSTEM_TIPS_13", "WARNING_01",     "GVE_WARNING_04", "GVE_WARNING_05", "GVE_WARNING_06",
    "GVE_WARNING_07", "GVE_WARNING_08", "GVE_WARNING_09", "GVE_WARNING_10", "GVE_WARNING_11",
    "GVE_WARNING_13", "GVE_WARNING_14", "GVE_WARNING_15", "GVE_WARNING_16", "GVE_WARNING_17",
    "GVE_WARNING_18", "GVE_WARNING_19", "GVE_WARNING_20", "GVE_WARNING_21", "GVE_WARNING_22",
    "GVE_WARNING_25", "GVE_WARNING_26", "GVE_WARNING_27", "GVE_WARNING_28", "JSKP_NO_GOLD",
};

void PlayErrorSound(const std::string& text) {
    const bool is_warning = std::any_of(std::begin(warnings), std::end(warnings),
                                        [&](std::string_view key) { return text == TextOf(key); });
    if (is_warning) SoundPlayManager::Instance().PlayFunctionSound(341);
}

// Makes the label as wide as the text, as far as the screen has room for it.
void ShowText(SceneObject& label, const std::string& value) {
    constexpr float sides = 64;
    constexpr float widest = 1000;
    // The label may lie over what the player presses next.
    if (auto* back = label.Get<engine::Graphic>()) back->SetBlocksTouches(false);
    auto* text = label.GetBelow<Text>(true);
    if (!text) return;
    text->SetValue(value);
    engine::Area& area = *engine::Area::Of(label);
    area.SetSize({std::min(text->PreferredWidth() + sides, widest), area.Size().y});
}

}  // namespace

void MainTipUI::OnShow() {
    BasicUIScreen::OnShow();
    Object().GetOrAdd<engine::StaysInFront>();
}

void MainTipUI::OnHide() {
    BasicUIScreen::OnHide();
    engine::StopTween(rising_);
}

void MainTipUI::ShowTipLabel(const std::string& value, float show_time) {
    if (!general_tip) return;
    // The tip before stays where it is until its time is over, and lets this one pass.
    engine::StopTween(rising_);
    if (latest_) engine::Area::Of(*latest_)->SetOpacity(0.4f);
    SceneObject& label = TakeLabel();
    latest_ = label;
    ShowText(label, value);
    CallLater(show_time, [this, gone = engine::Ref<SceneObject>(label)] {
        if (!gone) return;
        gone->SetActive(false);
        idle_.push_back(gone);
    });
    label.SetLocalPosition({0, 80, 0});
    engine::Tween rise = engine::MoveTo(label, {0, 200, 0}, show_time * 0.99f);
    rising_ = engine::PlayTween(rise.Ease(engine::easing::InOutQuad));
    PlayErrorSound(value);
}

SceneObject& MainTipUI::TakeLabel() {
    if (idle_.empty()) return general_tip.Copy();
    SceneObject& label = *idle_.back();
    engine::Area::Of(label)->SetOpacity(1);
    idle_.pop_back();
    label.MoveToFront();
    label.SetActive(true);
    return label;
}

}  // namespace game
