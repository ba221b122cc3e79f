#include "battle/modes/limited_bosses.h"

#include <algorithm>

#include "battle/combat/soldiers/soldier_system.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/lasting_news.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/wave_events.h"
#include "battle/units/ecs_data_manager.h"

namespace game {

namespace {

bool AreLimitedBossesLeft() {
    const SoldierSystem* soldiers =
        SoldierSystem::Of(BattleUserDBManager::Instance().userDB.current_game_mode);
    return soldiers && std::ranges::any_of(soldiers->GetAllSoilder(), [](int32_t smid) {
               const EnemyConfigComponent* enemy =
                   ECSDataManager::Instance().soliderConfigDataDict.TryGetRefValue(smid);
               return enemy && enemy->enemy_type() == EnemyType::LIMITED_TIME_BOSS;
           });
}

}  // namespace

void ShowLimitedBosses(const engine::BigInt& health, int32_t count, int32_t frames) {
    Show(EVENT_DEFINE::LIMITET_TIME_BOSS_CREAT, health, count, frames);
    const auto left = [end = TimeUtils::GetCurrentTimeIndex() + frames] {
        return end - TimeUtils::GetCurrentTimeIndex();
    };
    LastingNews::Instance().Add(
        [left] { return left() > 0 && AreLimitedBossesLeft(); },
        [health, count, left] { EVENT_DEFINE::LIMITET_TIME_BOSS_CREAT.Queue(health, count, left()); });
}

}  // namespace game
