#include "app/stores/progress/raid_progress.h"

#include <string>

#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "config/managers/levels/raid_config_manager.h"
#include "config/managers/levels/raid_rules.h"
#include "config/managers/lookup.h"
#include "engine/io/preferences.h"
#include "net/messages/raid_alone_records.h"

namespace game {

namespace {

std::string KeyOfDifficulty() {
    return UserDBManager::Instance().CetUserPlayerPrefsKey("raid_difficulty");
}

const RaidConfigVO& Raids() {
    return RaidConfigManager::Instance().GetRaidConfigVO();
}

}  // namespace

bool RaidProgress::IsWon(const RaidPhases& phase) {
    return Has(Store<S2C_RaidProgress>().won, BattleOf(Raids(), phase));
}

bool RaidProgress::IsEmptied(const RaidPhases& phase) {
    return Has(Store<S2C_RaidProgress>().emptied, BattleOf(Raids(), phase));
}

const RaidPhases* RaidProgress::Missing(const RaidPhases& phase) {
    return MissingBefore(Raids(), phase, Store<S2C_RaidProgress>().won);
}

const RaidPhases* RaidProgress::Next(int32_t difficulty) {
    const S2C_RaidStartBattleInfo& last = BattleReadyManager::Instance().raid_battle_info;
    const RaidPhases *fought = nullptr, *next = nullptr, *highest = nullptr;
    for (const RaidPhases& phase : Raids().raid_phases) {
        if (phase.difficulty != difficulty) continue;
        highest = &phase;
        const bool is_last =
            phase.level == last.level && phase.phase == last.phase && difficulty == last.difficulty;
        if (is_last) fought = &phase;
        if ((is_last || !next) && !IsWon(phase) && !Missing(phase)) next = &phase;
    }
    if (next) return next;
    return fought ? fought : highest;
}

int32_t RaidProgress::Difficulty() {
    return engine::Preferences::Shared().GetInt(KeyOfDifficulty(), 1);
}

void RaidProgress::SetDifficulty(int32_t difficulty) {
    engine::Preferences::Shared().SetInt(KeyOfDifficulty(), difficulty);
}

}  // namespace game
