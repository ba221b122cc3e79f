#include "app/feature.h"
#include "battle/loop/time_utils.h"
#include "battle/raid/raid_events.h"
#include "ui/battle/raid/level_4/raid_level4_phase1_ui.h"
#include "ui/battle/raid/level_4/raid_level4_phase2_ui.h"
#include "ui/battle/raid/level_4/raid_level4_phase3_ui.h"
#include "ui/battle/raid/raid_trial.h"

// The phases of level 4, against the king of dragons.
namespace game {

namespace {

constexpr RaidScreenRow raid_screens[] = {RaidScreen<RaidLevel4Phase1UI>(4, 0),
                                          RaidScreen<RaidLevel4Phase2UI>(4, 1),
                                          RaidScreen<RaidLevel4Phase3UI>(4, 2)};

// ---- to look at it

void ShowKing(RaidPhaseUI&) {
    EVENT_DEFINE::RAID_L4_P1_CREATE_BOSS_HP.Raise(36'000);
    EVENT_DEFINE::RAID_L4_P1_UPATE_BOSS_HP.Raise(20'400);
    EVENT_DEFINE::RAID_L4_P1_UPDATE_BOSS_STATE.Raise(true);
    EVENT_DEFINE::RAID_L4_P1_BOSS_STATE.Raise(true);
    EVENT_DEFINE::RAID_L4_P1_UPDATE_KILL_BOSS.Raise(1, 4);
}
void ShowHunt(RaidPhaseUI& screen) {
    EVENT_DEFINE::RAID_L4_P2_UDPATE_BOSS_HP.Raise(1'700, 2'500);
    static_cast<RaidLevel4Phase2UI&>(screen).mapUI->Open(TimeUtils::GetCurrentTimeIndex() + 900, 1500);
}
void ShowVote(RaidPhaseUI&) {
    constexpr int32_t votes = 2, on_buffs = 1, seconds = 10;
    EVENT_DEFINE::RAID_L4_P3_CHANGE_STEP.Raise(votes);
    EVENT_DEFINE::RAID_L4_P1_CREATE_BOSS_HP.Raise(28'000);
    EVENT_DEFINE::RAID_L4_P3_VOTE_START.Raise(TimeUtils::GetCurrentTimeIndex() + seconds * 30, on_buffs);
}

constexpr TrialRow trials[] = {
    Trial<RaidBattlePhaseUI, RaidTrial::Phase<4, 0, ShowKing>>("raid/4.0", RaidTrial::battle),
    Trial<RaidBattlePhaseUI, RaidTrial::Phase<4, 1, ShowHunt>>("raid/4.1", RaidTrial::battle),
    Trial<RaidBattlePhaseUI, RaidTrial::Phase<4, 2, ShowVote>>("raid/4.2", RaidTrial::battle)};

}  // namespace

namespace features {
extern const Feature raid_level4{.raid_screens = raid_screens, .trials = trials};
}

}  // namespace game
