#include "app/feature.h"
#include "ui/battle/raid/level_2/dragon_effect.h"
#include "ui/battle/raid/level_2/raid_level_2_phase_2_ui.h"
#include "ui/battle/raid/level_2/raid_level_2_phase_3_ui.h"
#include "ui/battle/raid/level_2/raid_torch_effect.h"

// Level 2 of the raids: riddles for a map, and two dragons who change rooms.
namespace game {

namespace {

constexpr RaidScreenRow raid_screens[] = {RaidScreen<RaidLevel2Phase2UI>(2, 1),
                                          RaidScreen<RaidLevel2Phase3UI>(2, 2)};
constexpr StageRow parts[] = {OnStage<RaidTorchEffect>(StageLayer::Units),
                              OnStage<RaidLevel2DraonEffect>(StageLayer::Units)};

}  // namespace

namespace features {
extern const Feature raid_level_2{.raid_screens = raid_screens, .stage = parts};
}

}  // namespace game
