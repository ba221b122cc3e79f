#include "app/stores/progress/raid_progress.h"

#include <string>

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

int32_t RaidProgress::Difficulty() {
    return engine::Preferences::Shared().GetInt(KeyOfDifficulty(), 1);
}

void RaidProgress::SetDifficulty(int32_t difficulty) {
    engine::Preferences::Shared().SetInt(KeyOfDifficulty(), difficulty);
}

}  // namespace game
