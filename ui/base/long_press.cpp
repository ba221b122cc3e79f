#include "ui/base/long_press.h"

namespace game {

void LongPress::OnPointer(const engine::PointerEvent& event) {
    if (event.step == engine::PointerStep::Press) {
        if (const engine::Callback<void()> then = pressed) then();
        return;
    }
    const bool has_moved = engine::Pointer::HasStrayed(event.pressed_at, event.position);
    if (is_held_ || !held || has_moved || event.held < after) return;
    is_held_ = true;
    if (const engine::Callback<void()> then = held) then();
}

}  // namespace game
