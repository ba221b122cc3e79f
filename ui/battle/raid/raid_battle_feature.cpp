#include "app/feature.h"
#include "battle/loop/mode_family.h"
#include "ui/battle/raid/raid_cannons.h"
#include "ui/battle/raid/raid_dragons.h"
#include "ui/battle/raid/raid_phase_one_ui.h"

// What all raids have on their screen. Their phases have features of their own.
namespace game {

namespace {

constexpr HudPartRow hud_parts[] = {HudPart<RaidBattlePhaseUI>(ModeFamily::raid)};
constexpr StageRow parts[] = {OnStage<RaidDragons>(StageLayer::Units),
                              OnStage<RaidCannons>(StageLayer::Units)};

// The first phases of these levels are alike: each room defends its crystal.
constexpr RaidScreenRow raid_screens[] = {RaidScreen<RaidPhaseOneUI>(1, 0), RaidScreen<RaidPhaseOneUI>(2, 0),
                                          RaidScreen<RaidPhaseOneUI>(3, 0)};

}  // namespace

namespace features {
extern const Feature raid_battle{.hud_parts = hud_parts, .raid_screens = raid_screens, .stage = parts};
}

}  // namespace game
