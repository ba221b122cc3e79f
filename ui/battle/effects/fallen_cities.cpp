/*
 * Follows a battle in which cities fall one after another, from the highest index down to 0. Enter
 * counts the cities and assigns each pad to one. Follow compares that count with the state of the
 * battle, breaks the castles of what has fallen and opens the free pads of the next city. Draw
 * puts padlocks on the free pads of cities that aren't under attack yet.
 */
#include "ui/battle/effects/fallen_cities.h"

#include <cmath>
#include <optional>

#include "app/services/sound_play_manager.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/modes/jskp/jskp_data.h"
#include "config/constants/sound_define.h"
#include "config/managers/battles/battle_config_managers.h"
#include "engine/render/paint_list.h"
#include "engine/ui/look.h"
#include "ui/battle/effects/battle_effects.h"

namespace game {

void FallenCities::Enter(const StageStart& start, engine::SceneObject&) {
    level_ = start.battle.battle_level;
    // In other modes the count is 0, which makes Follow and Draw return at once. level_ has to be
    // set before the pads are read, as CityOf looks up its table.
    standing_ = IsMode(start.battle.game_mode, ModeFamily::jskp)
                    ? JSKPBattleConfigManager::Instance().GetPhaseVOLength(level_)
                    : 0;
    pads_.clear();
    if (standing_ == 0) return;
    for (const BattleField::Pad& pad : BattleField::Instance().Pads())
        pads_.push_back({pad.index, CityOf(pad.place), pad.place});
}

void FallenCities::Follow(float) {
    const JSKPGameDataInBattleManager& battle = JSKPGameDataInBattleManager::Instance();
    if (standing_ == 0 || !battle.init_finish()) return;
    // The city of the current phase counts as long as it has health. With phase_index 2 and health
    // left, three stand: 0, 1 and 2; at no health, two.
    const int32_t left = battle.phase_index() + (battle.GetCurrentHP() > 0 ? 1 : 0);
    // A loop, as more than one city may have fallen since the last call. Going from 4 to 3 breaks
    // city 3 and unlocks city 2. After city 0 falls, Unlock gets -1, which fits no pad.
    while (standing_ > left) {
        Break(--standing_);
        Unlock(standing_ - 1);
    }
}

std::vector<FallenCities::Pad> FallenCities::FreePads() const {
    const BasicHeroManager& heroes = BasicHeroManager::Instance();
    // Works on a copy: pads_ keeps all pads, so one whose hero leaves is free again at the next
    // call.
    std::vector<Pad> free = pads_;
    for (const int32_t smid : heroes.GetHeroes()) {
        if (const engine::Shared<BasicHero> hero = heroes.GetHero(smid))
            std::erase_if(free, [&](const Pad& pad) { return pad.index == hero->ditai_index; });
    }
    return free;
}

void FallenCities::Unlock(int32_t city) const {
    for (const Pad& pad : FreePads()) {
        if (pad.city == city) {
            BattleEffects::Instance().Play(
                {.address = "FX/Ditu/dianji", .place = pad.place, .seconds = 0.5f});
            EVENT_DEFINE::JSKP_DITAI_LOCK_OR_SHOW(pad.index).Raise();
        }
    }
}

void FallenCities::Draw(const StageFrame& frame) {
    // The standing city with the highest index is the one under attack. With three standing that
    // is 2, and pads of 0 and 1 get a padlock. With only city 0 left nothing is locked.
    const int32_t attacked = standing_ - 1;
    if (attacked <= 0) return;
    for (const Pad& pad : FreePads()) {
        const std::optional<engine::Vec2> pixel = frame.ToScreen(pad.place + engine::Vec3(0, 0.3f, 0));
        if (!pixel || pad.city >= attacked) continue;
        const float size = 30 * frame.point;
        frame.above.Icon("padlock", {pixel->x - size / 2, pixel->y - size / 2, size, size},
                         engine::look::field.WithAlpha(0.55f));
    }
}

void FallenCities::Break(int32_t city) const {
    BattleField& field = BattleField::Instance();
    for (const BattleField::Gate& castle : field.Castles()) {
        if (CityOf(castle.place) != city) continue;
        field.RemoveCrystal(castle);
        BattleEffects::Instance().Play({.address = "FX/crystal/shuijing_blue",
                                        .place = castle.place + BattleField::castle_crystal,
                                        .seconds = 1.3f,
                                        .size = 2});
    }
    // Outside the loop, so a city sounds once however many castles it has.
    SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_shuijingbaozha);
}

// The city whose line is nearest to this place.
int32_t FallenCities::CityOf(engine::Vec3 place) const {
    const JSKPBattleConfigManager& table = JSKPBattleConfigManager::Instance();
    // Only x in battle coordinates counts, since attack_pos is compared with nothing else.
    const float x = BattleField::Instance().ToBattle(place).x.ToFloat();
    const auto distance = [&](int32_t city) {
        return std::abs(x - static_cast<float>(table.GetPhaseVO(level_, city)->attack_pos));
    };
    int32_t nearest = 0;
    for (int32_t city = 1; city < table.GetPhaseVOLength(level_); ++city) {
        // With equal distances the lower index stays.
        if (distance(city) < distance(nearest)) nearest = city;
    }
    return nearest;
}

}  // namespace game

INSTANCE(game::FallenCities)
