// For --screen: level 4 of the raids, in the midst of recorded battles.
#include "app/feature.h"
#include "ui/battle/hud/battle_ui.h"
#include "ui/battle/raid/level_4/raid_level4_phase2_ui.h"
#include "ui/battle/raid/level_4/raid_level4_phase3_ui.h"

namespace game {

namespace {

// Presses a button of the screen as soon as it's there.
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
                                                                                         "raid_4_2_won@430"),
};

}  // namespace

namespace features {
extern const Feature raid_level4_trials{.trials = trials};
}

}  // namespace game
