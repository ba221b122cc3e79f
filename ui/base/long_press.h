#pragma once

#include "engine/core/callback.h"
#include "engine/ui/pointer.h"
#include "engine/ui/press_taker.h"
#include "ui/base/add_on.h"

namespace game {

// Tells a press that lasts from a touch, on any button: it explains itself then, and usually isn't clicked.
//
//     LongPress::On(skill_button)->held = Bind<&SkillSlot::Explain>(this);
class LongPress final : public AddOn<LongPress>, public engine::PointerHandler, public engine::PressTaker {
  public:
    static constexpr double seconds = 0.4;
    static constexpr double soon = 0.2;  // where a touch pays or casts

    LongPress() = default;
    LongPress(const LongPress& other) : AddOn(other) {}

    engine::Callback<void()> pressed;  // comes first
    engine::Callback<void()> held;     // for a while; without one it's a touch, however long
    double after = seconds;
    bool clicks_too = false;  // on its release, as any touch

    bool Wants(engine::PointerStep step) const override {
        return step == engine::PointerStep::Press || step == engine::PointerStep::Hold;
    }
    void OnPointer(const engine::PointerEvent& event) override;
    void BeginPress() override { is_held_ = false; }
    bool HasTakenPress() const override { return is_held_ && !clicks_too; }

  private:
    bool is_held_ = false;
};

}  // namespace game
