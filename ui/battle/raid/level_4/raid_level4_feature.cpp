#include "app/feature.h"
#include "ui/battle/hud/battle_ui.h"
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

// ---- to look at it, in the midst of a battle

// For --screen: presses a button of the screen as soon as it's there.
template <class Screen, Widget<Button> Screen::*button>
void Open(RaidBattlePhaseUI& screen) {
    constexpr float is_there = 0.5f;
    screen.CallLater(is_there, [shown = engine::Ref(screen)] {
        if (auto* phase = dynamic_cast<Screen*>(shown->Phase())) (phase->*button)->clicked.Raise();
    });
}

constexpr TrialRow trials[] = {
    Trial<RaidBattlePhaseUI>("raid/4.0", "raid_4_0_won@1500"),
    Trial<RaidBattlePhaseUI, Open<RaidLevel4Phase2UI, &RaidLevel4Phase2UI::open_map_button>>(
        "raid/4.1", "raid_4_1_won@1160"),
    Trial<RaidBattlePhaseUI>("raid/4.2", "raid_4_2_won@2700"),
    Trial<BattleUI>("raid/4.2_hud", "raid_4_2_won@2700"),
    Trial<RaidBattlePhaseUI>("raid/4.2_vote", "raid_4_2_won@2072"),
    Trial<RaidBattlePhaseUI, Open<RaidLevel4Phase3UI, &RaidLevel4Phase3UI::task_button>>("raid/4.2_tasks",
                                                                                         "raid_4_2_won@430")};

}  // namespace

namespace features {
extern const Feature raid_level4{.raid_screens = raid_screens, .trials = trials, .stage = parts};
}

}  // namespace game
