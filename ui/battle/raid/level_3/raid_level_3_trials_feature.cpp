// For --screen: the last two phases of level 3 of the raids.
#include "app/feature.h"
#include "battle/loop/time_utils.h"
#include "battle/raid/raid_events.h"
#include "ui/battle/raid/level_3/raid_level_3_phase_3_ui.h"
#include "ui/battle/raid/raid_trial.h"

namespace game {

namespace {

void GoTo(int32_t step) {
    EVENT_DEFINE::RAID_UPDATE_PHASE_3_INDEX.Raise(step);
    EVENT_DEFINE::RAID_PHASE_THREE_STEP_CHANGE.Raise();
}
void ShowClones(RaidPhaseUI&) {
    GoTo(1);
    EVENT_DEFINE::RAID_L3_P2_UPDATE_WHEEL_STATE.Raise(1);
    EVENT_DEFINE::L3_UPDATE_ELITE_ENEMY_HP.Raise(0, 6400, 10'000);
}
void ShowPointer(RaidPhaseUI&) {
    GoTo(2);
    EVENT_DEFINE::UPDATE_CURRENT_HP.Raise(40);
    EVENT_DEFINE::UPDATE_CURRENT_HP.Raise(12);
}

void ShowShields(RaidPhaseUI&) {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    GoTo(1);
    EVENT_DEFINE::RAID_L3_P3_UDPATE_SHIELD_STATE.Raise(0, 1);
    EVENT_DEFINE::RAID_L3_P3_UDPATE_SHIELD_STATE.Raise(2, 2);
    EVENT_DEFINE::RAID_L3_P3_UPDATE_CHARGE.Raise(1, false);
    EVENT_DEFINE::RAID_L3_P3_UPDATE_WHITE_HP.Raise(4);
    for (int32_t room = 0; room < 3; ++room) EVENT_DEFINE::RAID_L3_P3_CREATE_HP.Raise(room, 4000);
    EVENT_DEFINE::RAID_L3_P3_UDPATE_HP.Raise(0, 1500);
    EVENT_DEFINE::RAID_L3_P3_UPDATE_ROOM_STATE.Raise(0, now + 400);
    EVENT_DEFINE::RAID_L3_P3_UPDATE_ATTACK_TIME_IDNEX.Raise(1, now + 700);
    EVENT_DEFINE::RAID_L3_P3_ATTACK_TIP.Raise(1, 2);
    EVENT_DEFINE::RAID_L3_P3_VOTE_START.Raise(now + 200, true);
    EVENT_DEFINE::RAID_L3_P3_VOTE_UPDATE.Raise(RaidTrial::PlayerOf(0, 1));
}
void ShowSending(RaidPhaseUI& screen) {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    ShowShields(screen);
    EVENT_DEFINE::RAID_L3_P3_START_SHIELD_VOTE.Raise(now + 200);
    EVENT_DEFINE::RAID_L3_P3_UPDATE_SHIELD_VOTE.Raise(
        {{RaidTrial::PlayerOf(0, 1), 1}, {RaidTrial::PlayerOf(0, 2), 1}, {RaidTrial::PlayerOf(0, 3), 0}});
}
void ShowFinale(RaidPhaseUI& screen) {
    GoTo(3);
    EVENT_DEFINE::RAID_L3_P3_CREATE_BOSS_HP.Raise(36'000);
    EVENT_DEFINE::RAID_L3_P3_3_UPDATE_PHASE.Raise({0, 1, 2});
    EVENT_DEFINE::RAID_L3_P3_UPDATE_NEXT_PHASE_TIME_INDEX.Raise(TimeUtils::GetCurrentTimeIndex() + 600);
    EVENT_DEFINE::RAID_L3_P3_UPDATE_BOSS_HP.Raise(21'000, 36'000);
    EVENT_DEFINE::L3_UPDATE_ELITE_ENEMY_HP.Raise(1, 4000, 5000);
    EVENT_DEFINE::L3_UPDATE_ELITE_ENEMY_HP.Raise(2, 3000, 5000);
    EVENT_DEFINE::RAID_L3_P3_UPDATE_DISPEL.Raise(2);
    static_cast<RaidLevel3Phase3UI&>(screen).dispelUI->Open();
}

constexpr TrialRow trials[] = {
    Trial<RaidBattlePhaseUI, RaidTrial::Phase<3, 1, ShowClones>>("raid/3.1", RaidTrial::battle),
    Trial<RaidBattlePhaseUI, RaidTrial::Phase<3, 1, ShowPointer>>("raid/3.1/pointer", RaidTrial::battle),
    Trial<RaidBattlePhaseUI, RaidTrial::Phase<3, 2, ShowShields>>("raid/3.2", RaidTrial::battle),
    Trial<RaidBattlePhaseUI, RaidTrial::Phase<3, 2, ShowSending>>("raid/3.2/sending", RaidTrial::battle),
    Trial<RaidBattlePhaseUI, RaidTrial::Phase<3, 2, ShowFinale>>("raid/3.2/finale", RaidTrial::battle),
};

}  // namespace

namespace features {
extern const Feature raid_level_3_trials{.trials = trials};
}

}  // namespace game
