#include "app/feature.h"
#include "battle/raid/raid_events.h"
#include "ui/battle/raid/level_1/dragon_effect.h"
#include "ui/battle/raid/level_1/raid_phase_three_ui.h"
#include "ui/battle/raid/level_1/raid_phase_tow_ui.h"
#include "ui/battle/raid/raid_trial.h"

namespace game {

namespace {

constexpr RaidScreenRow raid_screens[] = {RaidScreen<RaidPhaseTowUI>(1, 1),
                                          RaidScreen<RaidPhaseThreeUI>(1, 2)};
constexpr StageRow parts[] = {OnStage<DragonEffect>(StageLayer::Units)};

// ---- to look at it

void LoadCannons(RaidPhaseUI&) {
    EVENT_DEFINE::UPDATE_CURRENT_HP.Raise(2);
    EVENT_DEFINE::RAID_CREATE_CANNON_HP.Raise(7, 2'500'000);
    for (int32_t room = 0; room < 3; ++room) EVENT_DEFINE::RAID_UPDATE_CANNON_START.Raise(room);
    EVENT_DEFINE::L1_P2_UPDATE_CANNON_BOSS_HP.Raise(0, 900'000, 2'500'000);
    EVENT_DEFINE::L1_P2_CANNON_FINISH.Raise(1);
}

void ComeToUs(RaidPhaseUI&) {
    using namespace EVENT_DEFINE;
    RAID_UPDATE_PHASE_3_INDEX.Raise(1);
    RAID_PHASE_THREE_STEP_CHANGE.Raise();
    L1_P3_CREATE_BOSS.Raise(90'000'000);
    L1_P3_UPDATE_DRAGON_BOSS_HP.Raise(58'100'000, 90'000'000);
    RAID_PHASE_THREE_2_INDEX_CHANGE.Raise(0);
    for (int32_t seat = 0; seat < 4; ++seat)
        L1_P3_UPDATE_ELITE_ENEMY_HP.Raise(10 + seat, 240'000 * (seat + 1), 1'000'000, seat);
}

void FightTwins(RaidPhaseUI&) {
    using namespace EVENT_DEFINE;
    RAID_UPDATE_PHASE_3_INDEX.Raise(2);
    RAID_PHASE_THREE_STEP_CHANGE.Raise();
    RAID_PHASE_THREE_3_CREATE_BOSS.Raise(90'000'000);
    L1_P3_UPDATE_DRAGON_BOSS_HP.Raise(58'100'000, 90'000'000);
    RAID_PHASE_THREE_UPDATE_BOSS_2_HP.Raise(41'700'000, 90'000'000);
    RAID_PHASE_THREE_3_INDEX_CHANGE.Raise(1);
    RAID_PHASE_THREE_DRAGON_ENTRY.Raise(0);
}

constexpr TrialRow trials[] = {
    Trial<RaidBattlePhaseUI, RaidTrial::Phase<1, 1, LoadCannons>>("raid/1.1", RaidTrial::battle),
    Trial<RaidBattlePhaseUI, RaidTrial::Phase<1, 2, FightTwins>>("raid/1.2", RaidTrial::battle),
    Trial<RaidBattlePhaseUI, RaidTrial::Phase<1, 2, ComeToUs>>("raid/1.2_clones", RaidTrial::battle),
};

}  // namespace

namespace features {
extern const Feature raid_level_1{.raid_screens = raid_screens, .trials = trials, .stage = parts};
}

}  // namespace game
