// For --screen: level 1 of the raids, mostly in the midst of a recorded battle.
#include "app/feature.h"
#include "battle/raid/raid_events.h"
#include "ui/battle/hud/battle_ui.h"
#include "ui/battle/raid/level_1/raid_phase_three_ui.h"
#include "ui/battle/raid/raid_trial.h"

namespace game {

namespace {

// Cannons that are being loaded.
void LoadCannons(RaidPhaseUI&) {
    constexpr int32_t first = 0, second = 1, first_alone = 1;  // rooms, and their bits
    for (const int32_t room : {first, second}) EVENT_DEFINE::RAID_UPDATE_CANNON_START.Raise(room);
    EVENT_DEFINE::L1_P2_UPDATE_CANNON_BOSS_HP.Raise(second, 1200, 2500);
    EVENT_DEFINE::RAID_UPDATE_CURRENT_CANNON_READY_COUNT.Raise(first_alone);
    EVENT_DEFINE::L1_P2_CANNON_FINISH.Raise(first);
}

void ShowTurn(RaidPhaseThreeChangeUI& tip) {
    RaidTrial::Begin(1, 2);
    tip.Open(true, {});
}

constexpr TrialRow trials[] = {
    Trial<RaidBattlePhaseUI, RaidTrial::Phase<1, 1, LoadCannons>>("raid/1.1_rooms", RaidTrial::battle),
    Trial<BattleUI>("raid/1.1", "raid_1_1_won@700"),
    Trial<BattleUI>("raid/1.1_vote", "raid_1_1_won@565"),
    Trial<BattleUI>("raid/1.2", "raid_1_2_won@1500"),
    Trial<BattleUI>("raid/1.2_dragon", "raid_1_2_won@3000"),
    Trial<BattleUI>("raid/1.2_twins", "raid_1_2_won@4300"),
    Trial<RaidPhaseThreeChangeUI, ShowTurn>("raid/turn", RaidTrial::battle),
};

}  // namespace

namespace features {
extern const Feature raid_level_1_trials{.trials = trials};
}

}  // namespace game
