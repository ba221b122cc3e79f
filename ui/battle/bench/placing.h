#pragma once

#include <concepts>
#include <cstdint>
#include <vector>

#include "ui/battle/field/battle_field.h"

namespace game {

struct BoardPoint;

// A hero whom the player pulls over the field, from the bench or from another pad: where he may stand, what
// he would reach there, and himself.
struct PlacedHero {
    // The hero may stand on the pads for which `may_stand(pad)` is true.
    template <std::predicate<const BattleField::Pad&> MayStand>
    PlacedHero(int32_t skin, const MayStand& may_stand) : skin(skin) {
        for (const BattleField::Pad& pad : BattleField::Instance().Pads()) {
            if (may_stand(pad)) pads.push_back(&pad);
        }
    }

    // Lights the pads where the hero may stand; already when he is pressed.
    void LightPads() const;
    // Before each look at what lies under him: panels beside the field close, and the buttons below it are
    // away until Hide, as his pad may lie behind them.
    static void ClearWay();
    // Shows the hero on the field in place of his card. False when the point lies elsewhere.
    bool Show(const BoardPoint& point) const;
    static void Hide();

    int32_t skin;
    std::vector<const BattleField::Pad*> pads;
    bool is_card = true;  // else he has his room already, and is moved without a sound
};

}  // namespace game
