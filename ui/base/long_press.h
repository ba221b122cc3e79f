#pragma once

#include <utility>

#include "engine/core/callback.h"
#include "engine/ui/pointer.h"
#include "ui/base/add_on.h"

namespace game {

// Tells a press that lasts from a touch, on any button: it explains itself then, and isn't clicked.
//
//     LongPress::On(skill_button)->held = Bind<&SkillSlot::Explain>(this);
//
//     void SkillSlot::Click() {
//         if (!LongPress::On(skill_button)->TakesClick()) Use();
//     }
class LongPress final : public AddOn<LongPress>, public engine::PointerHandler {
  public:
    LongPress() = default;
    LongPress(const LongPress& other) : AddOn(other) {}

    engine::Callback<void()> pressed;  // comes first
    engine::Callback<void()> held;     // for a while

    // Whether the click that is told now ends a long press.
    bool TakesClick() { return std::exchange(is_held_, false); }

    bool Wants(engine::PointerStep step) const override {
        return step == engine::PointerStep::Press || step == engine::PointerStep::Hold;
    }
    void OnPointer(const engine::PointerEvent& event) override;

  private:
    bool is_held_ = false;
};

}  // namespace game
