/*
 * Finds where somebody stands or is hit by asking the drawn units first, then the hero models, and
 * at last the simulation. Figures come first, so effects meet what the player sees. Without a
 * place in any of them the result is empty, which callers have to expect.
 */
#include "ui/battle/effects/effect_places.h"

#include <algorithm>

#include "battle/units/ecs_data_manager.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/units/battle_units.h"
#include "ui/battle/units/hero_mode_manager.h"

namespace game {

using engine::Vec3;

std::optional<Vec3> FootOf(int32_t smid) {
    if (const Unit* unit = BattleUnits::Instance().Find(smid)) return unit->place;
    if (const HeroModel* hero = HeroModeManager::Instance().GetModel(smid)) return hero->Place();
    // Some units have no figure, such as the ice around a hero: only the simulation knows where they are.
    engine::FixedVec3 place;
    if (!ECSDataManager::Instance().GetEcsDataPos(smid, place)) return std::nullopt;
    return BattleField::Instance().ToWorld(place);
}

std::optional<Vec3> ChestOf(int32_t smid) {
    constexpr float chest = 0.6f;  // of the height
    if (const Unit* unit = BattleUnits::Instance().Find(smid)) {
        // 0.6 of the way from foot to head: 1.2 up on a figure of height 2.
        return Lerp(unit->place, BattleUnits::Instance().HeadOf(*unit), chest);
    }
    if (const HeroModel* hero = HeroModeManager::Instance().GetModel(smid)) {
        return Lerp(hero->Place(), hero->Head(), chest);
    }
    const std::optional<Vec3> foot = FootOf(smid);
    // Without a figure there is no head to measure, so the chest is taken as 1 above the foot.
    return foot ? std::optional(*foot + Vec3(0, 1, 0)) : std::nullopt;
}

bool IsOfBlueTeam(Vec3 place) {
    const auto pads = BattleField::Instance().Pads();
    const auto nearest = std::ranges::min_element(
        pads, {}, [&](const BattleField::Pad& pad) { return Distance(pad.place, place); });
    // With no pads at all the answer is blue.
    return nearest == pads.end() || nearest->is_blue_team;
}

}  // namespace game
