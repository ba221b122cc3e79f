#pragma once

#include <array>
#include <string>

#include "engine/ui/area.h"
#include "engine/ui/control.h"
#include "engine/ui/widget.h"

namespace game {

// Two buttons beside each other: what one most wants now is gold and large. Each stays on its side.
class ButtonPair {
  public:
    ButtonPair() = default;
    // The buttons as they stand in the layout, the large one first.
    ButtonPair(const engine::Widget<engine::Button>& first, const engine::Widget<engine::Button>& second);

    void PutFirst(const engine::Widget<engine::Button>& wanted);
    // Makes `wanted` the large button, and gives it this icon; the other one has none.
    void PutFirst(const engine::Widget<engine::Button>& wanted, const std::string& icon);

  private:
    std::array<engine::Widget<engine::Button>, 2> buttons_;
    std::array<engine::AreaLayout, 2> places_;
};

}  // namespace game
