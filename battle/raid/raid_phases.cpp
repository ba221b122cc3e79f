#include "battle/raid/raid_phases.h"

#include "engine/core/log.h"

namespace game {

const RaidPhase& FindRaidPhase(int32_t level, int32_t phase) {
    for (const RaidPhaseRows* rows : AllRaidPhases()) {
        for (const RaidPhase& row : *rows) {
            if (row.level == level && row.phase == phase) return row;
        }
    }
    static constexpr RaidPhase none{.battle = make_raid_vo<RaidBasicVO>,
                                    .sync = make_raid_sync_vo<RaidSyncBasicVO>};
    engine::LogError("no raid phase ", level, ".", phase);
    return none;
}

}  // namespace game
