#include "app/feature.h"
#include "ui/battle/raid/level_4/raid_level4_phase1_ui.h"
#include "ui/battle/raid/level_4/raid_level4_phase2_ui.h"
#include "ui/battle/raid/level_4/raid_level4_phase3_ui.h"
#include "ui/battle/raid/level_4/waiting_clones.h"

// The phases of level 4, against the king of dragons.
namespace game {

namespace {

constexpr RaidScreenRow raid_screens[] = {RaidScreen<RaidLevel4Phase1UI>(4, 0),
                                          RaidScreen<RaidLevel4Phase2UI>(4, 1),
                                          RaidScreen<RaidLevel4Phase3UI>(4, 2)};
constexpr StageRow parts[] = {OnStage<WaitingClones>(StageLayer::Units)};

}  // namespace

namespace features {
extern const Feature raid_level4{.raid_screens = raid_screens, .stage = parts};
}

}  // namespace game
