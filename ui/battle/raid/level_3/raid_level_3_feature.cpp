#include "app/feature.h"
#include "ui/battle/raid/level_3/raid_level_3_phase_2_ui.h"
#include "ui/battle/raid/level_3/raid_level_3_phase_3_ui.h"

// What the last two phases of level 3 show.
namespace game {

namespace {

constexpr RaidScreenRow raid_screens[] = {RaidScreen<RaidLevel3Phase2UI>(3, 1),
                                          RaidScreen<RaidLevel3Phase3UI>(3, 2)};

}  // namespace

namespace features {
extern const Feature raid_level_3{.raid_screens = raid_screens};
}

}  // namespace game
