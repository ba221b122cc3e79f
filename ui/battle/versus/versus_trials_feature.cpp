// For --screen: the boss that the opponent has sent, with all that is ever told of one.
#include "app/feature.h"
#include "battle/combat/soldiers/pvp_soldier_events.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/wave_events.h"
#include "ui/battle/versus/soul_boss_ui.h"

namespace game {

namespace {

void ShowBoss(SoulBossUI& screen) {
    const int32_t much_later = TimeUtils::GetCurrentTimeIndex() + 100'000;
    EVENT_DEFINE::PVP_STATE_SET_TIME.Raise(much_later);
    EVENT_DEFINE::UI_PVP_CHARGE_UI_TIP.Raise(0, much_later);
    screen.pvp_boss_tip->Open(1);
}

constexpr TrialRow trials[] = {
    Trial<SoulBossUI, ShowBoss>("pvp/soul_boss", "pvp_team_won@4000"),
};

}  // namespace

namespace features {
extern const Feature versus_trials{.trials = trials};
}

}  // namespace game
