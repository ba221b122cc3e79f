#include "app/feature.h"
#include "ui/battle/raid/level_1/dragon_effect.h"
#include "ui/battle/raid/level_1/raid_phase_three_ui.h"
#include "ui/battle/raid/level_1/raid_phase_tow_ui.h"

// The phases of level 1 behind the first: cannons, and dragons who go from room to room.
namespace game {

namespace {

constexpr RaidScreenRow raid_screens[] = {RaidScreen<RaidPhaseTowUI>(1, 1),
                                          RaidScreen<RaidPhaseThreeUI>(1, 2)};
constexpr StageRow parts[] = {OnStage<DragonEffect>(StageLayer::Units)};

}  // namespace

namespace features {
extern const Feature raid_level_1{.raid_screens = raid_screens, .stage = parts};
}

}  // namespace game
