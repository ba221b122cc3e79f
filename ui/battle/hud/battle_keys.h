#pragma once

#include "app/handlers/listener.h"
#include "engine/render/input.h"
#include "engine/scene/component.h"

namespace game {

// What a player with a keyboard does without the pointer, on the object of a BattleHud: Escape closes the
// panel that he has opened last, or opens the settings, which lead out of the battle; Space draws cards, and
// a digit buys the card at its place. A key only does what a touch could do just then.
class BattleKeys final : public engine::Component, Listener {
  public:
    void OnCreate() override;

  private:
    void Take(const engine::KeyPress& press);
};

}  // namespace game
