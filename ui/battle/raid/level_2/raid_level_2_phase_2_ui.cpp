#include "ui/battle/raid/level_2/raid_level_2_phase_2_ui.h"

#include <algorithm>
#include <utility>

#include "app/text/text_of.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_sync.h"
#include "battle/raid/raid_waves.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/ui/look.h"
#include "ui/battle/hud/frame_countdown.h"
#include "ui/battle/raid/phase_arg.h"

namespace game {

FIELDS(RaidGetMapPopUI, In(window_gob, map_active_gobs, name_text, close_button));
FIELDS(RaidLevel2Phase2UI, In(find_map_num_gob, find_map_num_text), roomEnemies,
       Hidden(In(limit_gob, limit_time_cd_img, limit_cd_left_text)), challengeVote,
       Hidden(open_ballot_box_button), ballotBoxUI, getMapPopUI);

namespace {

constexpr int32_t none = -1;

int32_t EndOfRiddle() {
    return RaidSyncMeaasgeManager::Instance().Now()->GetRemainedTimeIndex();
}

}  // namespace

// ---- a piece of the map

void RaidGetMapPopUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, [this] { Object().SetActive(false); });
}

void RaidGetMapPopUI::Open(int32_t found) {
    constexpr std::array names = {"SYSTEM_TIPS_1244", "SYSTEM_TIPS_1245", "SYSTEM_TIPS_1246"};
    if (found <= std::exchange(found_, found)) return;  // the last one is told twice
    Object().SetActive(true);
    for (size_t piece = 0; piece < map_active_gobs.size(); ++piece) {
        const bool is_there = static_cast<int32_t>(piece) < found;
        map_active_gobs[piece]->SetTint(is_there ? engine::look::gold : engine::look::line);
    }
    const size_t place = std::min(static_cast<size_t>(found), names.size()) - 1;
    name_text->SetValue(TextOf(names[place]));
}

// ---- the phase

void RaidLevel2Phase2UI::OnCreate() {
    RaidPhaseUI::OnCreate();
    using namespace EVENT_DEFINE;
    ListenForLife(L2_P2_UPDATE_CANNON_BOSS_HP, Bind<&RaidLevel2Phase2UI::UpdateEnemyHp>(this));
    ListenForLife(L2_P2_CANNON_FINISH, Bind<&RaidLevel2Phase2UI::UpdateKillEnemy>(this));
    ListenForLife(RAID_BALLOT_SYMBOL(BattleUserDBManager::Instance().current_session_id.Get()),
                  Bind<&RaidLevel2Phase2UI::OpenBallotSymbol>(this));
    ListenForLife(RAID_BALLOT_SYMBOL_RESULT, Bind<&RaidLevel2Phase2UI::BallotSymbolResult>(this));
    ListenForLife(UPDATE_CURRENT_HP, Bind<&RaidLevel2Phase2UI::UpdateHp>(this));
    ListenForLife(RAID_SHOW_GET_MAP_UI, Bind<&RaidLevel2Phase2UI::ShowGetMap>(this));
}

void RaidLevel2Phase2UI::OnShow() {
    RaidPhaseUI::OnShow();
    Listen(open_ballot_box_button, [this] { ballotBoxUI->Open(); });
}

void RaidLevel2Phase2UI::InitData() {
    challengeVote->InitData({.wait = PhaseArg(0),
                             .short_wait = PhaseArg(1),
                             .vote = PhaseArg(2),
                             .name = "RAID_RIDDLE_CALL",
                             .note = "RAID_RIDDLE_VOTE_NOTE"});
    ballotBoxUI->limit = PhaseArg(3);
    FrameCountdown::On(limit_cd_left_text)->share = limit_time_cd_img;
    total_hp_ = FieldOf(BattleConfigManager::Instance().GetBattleConfigVO(), &BattleConfigVO::hp);
    UpdateHp(total_hp_);
}

int32_t RaidLevel2Phase2UI::EndFrame() const {
    return RaidMakeEnemyManager::Instance().final_boss_time_index();
}

// Also lights the torches for a player who comes back into the battle.
void RaidLevel2Phase2UI::UpdateHp(int32_t left) {
    const int32_t found = total_hp_ - left;
    find_map_num_text->SetValue(engine::Concat(found, '/', total_hp_));
    if (found < total_hp_) EVENT_DEFINE::RAID_SHOW_TORCH_EFFECT.Raise(found);
}

void RaidLevel2Phase2UI::ShowGetMap(int32_t left) {
    getMapPopUI->Open(total_hp_ - left);
}

void RaidLevel2Phase2UI::UpdateEnemyHp(int32_t room, int32_t smid, const engine::BigInt& hp,
                                       const engine::BigInt& total_hp) {
    roomEnemies->UpdateEnemyHp(room, smid, hp, total_hp);
}

// The riddle's guard has fallen, so the room may answer.
void RaidLevel2Phase2UI::OpenBallotSymbol() {
    open_riddle_ = EndOfRiddle();
    if (open_riddle_ != none) ballotBoxUI->Open();
}

// Who comes back hears at once of all that he has missed: the next riddle may run already.
void RaidLevel2Phase2UI::BallotSymbolResult(bool is_right) {
    roomEnemies->EnemyReset();
    if (EndOfRiddle() == none) return ballotBoxUI->OpenResult(is_right);
    open_riddle_ = none;
    ballotBoxUI->Close();
}

void RaidLevel2Phase2UI::OnStep() {
    const int32_t end = EndOfRiddle();
    if (end == none && roomEnemies.Active()) roomEnemies->EnemyReset();
    // Who comes back may hear of a result late, when the next riddle is voted on or there.
    const bool is_voting =
        RaidSyncMeaasgeManager::Instance().Now()->GetCurrentMakeCannonReadyFailTimeIndex() != none;
    if ((is_voting || end != none) && ballotBoxUI->ShowsResult()) ballotBoxUI->Close();
    limit_gob.SetActive(end != none);
    FrameCountdown::On(limit_cd_left_text)->Until(end, ballotBoxUI->limit);
    open_ballot_box_button.SetActive(end != none && end == open_riddle_ && !ballotBoxUI.Active());
}

}  // namespace game
