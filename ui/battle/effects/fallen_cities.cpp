#include "ui/battle/effects/fallen_cities.h"

#include <cmath>

#include "app/services/sound_play_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/modes/jskp/jskp_data.h"
#include "config/constants/sound_define.h"
#include "config/managers/battles/battle_config_managers.h"
#include "ui/battle/effects/battle_effects.h"

namespace game {

void FallenCities::Enter(const StageStart& start, engine::SceneObject&) {
    level_ = start.battle.battle_level;
    standing_ = IsMode(start.battle.game_mode, ModeFamily::jskp)
                    ? JSKPBattleConfigManager::Instance().GetPhaseVOLength(level_)
                    : 0;
}

void FallenCities::Follow(float) {
    const JSKPGameDataInBattleManager& battle = JSKPGameDataInBattleManager::Instance();
    if (standing_ == 0 || !battle.init_finish()) return;
    const int32_t left = battle.phase_index() + (battle.GetCurrentHP() > 0 ? 1 : 0);
    while (standing_ > left) Break(--standing_);
}

void FallenCities::Break(int32_t city) const {
    BattleField& field = BattleField::Instance();
    for (const BattleField::Gate& castle : field.Castles()) {
        if (CityOf(castle) != city) continue;
        field.RemoveCrystal(castle);
        BattleEffects::Instance().Play({.address = "FX/crystal/shuijing_blue",
                                        .place = castle.place + BattleField::castle_crystal,
                                        .seconds = 1.3f,
                                        .size = 2});
    }
    SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_shuijingbaozha);
}

// The one whose line is nearest.
int32_t FallenCities::CityOf(const BattleField::Gate& castle) const {
    const JSKPBattleConfigManager& table = JSKPBattleConfigManager::Instance();
    const float x = BattleField::Instance().ToBattle(castle.place).x.ToFloat();
    const auto distance = [&](int32_t city) {
        return std::abs(x - static_cast<float>(table.GetPhaseVO(level_, city)->attack_pos));
    };
    int32_t nearest = 0;
    for (int32_t city = 1; city < table.GetPhaseVOLength(level_); ++city) {
        if (distance(city) < distance(nearest)) nearest = city;
    }
    return nearest;
}

}  // namespace game

INSTANCE(game::FallenCities)
