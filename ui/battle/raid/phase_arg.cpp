#include "ui/battle/raid/phase_arg.h"

#include "battle/loop/battle_user_db_manager.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/lookup.h"

namespace game {

int32_t PhaseArg(int32_t index) {
    const BattleUserDB& raid = BattleUserDBManager::Instance().userDB;
    const PhaseBattleVO* phase =
        RaidBattleConfigManager::Instance().GetPhaseBattleVO(raid.level, raid.phase, raid.difficulty);
    return static_cast<int32_t>(ItemAt(FieldOf(phase, &PhaseBattleVO::args), index));
}

}  // namespace game
