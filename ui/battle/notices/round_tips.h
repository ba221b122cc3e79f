#pragma once

#include <cstdint>
#include <string_view>

#include "app/handlers/listener.h"
#include "engine/scene/component.h"

namespace game {

// Tells how a round of angels and demons goes: that the players prepare, that it begins soon, and whose
// crystal is struck. While they fight nobody buys heroes, so the shop closes. A part of the hud of that mode.
class RoundTips final : public engine::Component, private Listener {
  public:
    void OnShow() override;
    void OnHide() override;
    void OnStep() override;

  private:
    void BeginReady();
    void BeginBattle();
    void TellWhoStrikes(bool is_own_side);
    static void ShowShop(bool is_shown);

    bool is_announced_ = false;        // the round that comes
    bool is_fight_announced_ = false;  // just before it begins
    bool has_looked_ = false;          // at the crystal that is struck, away from the own field
};

}  // namespace game
