#include "app/stores/progress/raid_progress.h"

#include <string>
#include <string_view>

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "config/managers/levels/raid_config_manager.h"
#include "engine/core/text.h"
#include "engine/io/preferences.h"

namespace game {

namespace {

constexpr std::string_view chosen_difficulty = "raid_difficulty";

std::string KeyOf(const RaidPhaseId& phase) {
    return engine::Concat("raid_won_", Store<UserCurrentDBVO>().session_id, '_', phase.difficulty, '_',
                          phase.level, '_', phase.phase);
}

// In the order of the table.
std::optional<RaidPhaseId> Before(const RaidPhaseId& phase) {
    std::optional<RaidPhaseId> before, last_of_easier;
    bool is_found = false;
    ForEachRow(RaidConfigManager::Instance().GetRaidConfigVO().raid_phases, [&](const RaidPhases& row) {
        const RaidPhaseId id{row.level, row.phase, row.difficulty};
        if (id.difficulty == phase.difficulty - 1) last_of_easier = id;
        if (id.difficulty != phase.difficulty || is_found) return;
        is_found = id == phase;
        if (!is_found) before = id;
    });
    return before ? before : last_of_easier;
}

}  // namespace

bool RaidProgress::IsWon(const RaidPhaseId& phase) {
    return engine::Preferences::Shared().Has(KeyOf(phase));
}

void RaidProgress::Win(const RaidPhaseId& phase) {
    engine::Preferences::Shared().SetInt(KeyOf(phase), 1);
    engine::Preferences::Shared().Save();
}

std::optional<RaidPhaseId> RaidProgress::Missing(const RaidPhaseId& phase) {
    const std::optional<RaidPhaseId> before = Before(phase);
    return before && !IsWon(*before) && !IsWon(phase) ? before : std::nullopt;
}

int32_t RaidProgress::Difficulty() {
    return engine::Preferences::Shared().GetInt(chosen_difficulty, 1);
}

void RaidProgress::SetDifficulty(int32_t difficulty) {
    engine::Preferences::Shared().SetInt(chosen_difficulty, difficulty);
    engine::Preferences::Shared().Save();
}

}  // namespace game
