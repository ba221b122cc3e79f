// For --screen: riddles, a map and two dragons of level 2 of the raids.
#include "app/feature.h"
#include "battle/loop/time_utils.h"
#include "battle/raid/raid_events.h"
#include "ui/battle/hud/battle_ui.h"
#include "ui/battle/raid/level_2/raid_level_2_phase_2_ui.h"
#include "ui/battle/raid/level_2/token_swap_ui.h"
#include "ui/battle/raid/raid_trial.h"

namespace game {

namespace {

void FindPiece(RaidPhaseUI& screen) {
    EVENT_DEFINE::RAID_SHOW_TORCH_EFFECT.Raise(2);
    static_cast<RaidLevel2Phase2UI&>(screen).getMapPopUI->Open(2);
}

// The last riddle of a recorded battle that was won.
constexpr std::string_view solved = "raid_2_1_won";
void ShowRiddle(RaidPhaseTwoBallotBoxUI& panel) {
    panel.Open();
}
void ShowAnswer(RaidPhaseTwoBallotBoxUI& panel) {
    panel.OpenResult(true);
}

void ShowMistake(RaidPhaseTwoBallotBoxUI& panel) {
    panel.OpenResult(false);
}

void FightDragons() {
    using namespace EVENT_DEFINE;
    constexpr int32_t total = 16'000, seconds = 30;
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    RAID_UPDATE_PHASE_3_INDEX.Raise(1);
    RAID_PHASE_THREE_STEP_CHANGE.Raise();
    RAID_L2_P3_SET_DRAGON_ICON_STATE.Raise(1);
    for (const int32_t room : {0, 1}) L2_P3_CREATE_BOSS.Raise(room, total);
    L2_P3_UPDATE_DRAGON_BOSS_HP.Raise(0, 9'400, total);
    L2_P3_UPDATE_DRAGON_BOSS_HP.Raise(1, 12'800, total);
    RAID_UPDATE_TIME_OVER_TIME_INDEX.Raise(now + 70 * seconds);
    RAID_UPDATE_NEXT_CHANGE_BOSS_ROOM_INDEX_TIME_INDEX.Raise(now + 11 * seconds);
    RAID_L2_P3_DRAGON_CHAGNE_STATE.Raise(1, 0);
    RAID_L2_P3_3_ADD_HP_EFFECT.Raise(360);
}

void ShowDragons(RaidPhaseUI&) {
    FightDragons();
}
void ShowDragonsInHud(BattleUI& hud) {
    constexpr float is_there = 0.2f;
    RaidTrial::Begin(2, 2);
    hud.CallLater(is_there, [] { FightDragons(); });
}

void SwapTokens(RaidAuthenticatingObjectSwapUI& panel) {
    RaidTrial::Begin(2, 2);
    panel.Open();
    panel.items[0]->SetData(RaidTrial::PlayerOf(1, 2), 1);
}

constexpr TrialRow trials[] = {
    Trial<RaidBattlePhaseUI, RaidTrial::Phase<2, 1, FindPiece>>("raid/2.1", RaidTrial::battle),
    Trial<RaidPhaseTwoBallotBoxUI, ShowRiddle>("raid/riddle", solved),
    Trial<RaidPhaseTwoBallotBoxUI, ShowAnswer>("raid/answer", solved),
    Trial<RaidPhaseTwoBallotBoxUI, ShowMistake>("raid/mistake", "raid_2_1_lost"),
    Trial<RaidBattlePhaseUI, RaidTrial::Phase<2, 2, ShowDragons>>("raid/2.2", RaidTrial::battle),
    Trial<BattleUI, ShowDragonsInHud>("raid/two_dragons", RaidTrial::battle),
    Trial<RaidAuthenticatingObjectSwapUI, SwapTokens>("raid/tokens", RaidTrial::battle),
};

}  // namespace

namespace features {
extern const Feature raid_level_2_trials{.trials = trials};
}

}  // namespace game
