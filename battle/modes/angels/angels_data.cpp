/*
 * Drives the rounds of angels and demons from the frame update: CheckGameState acts on the state
 * first, then a blow that falls due is struck. The two bits of the state come in through an event.
 * When both are set the state is Ready again, and BeginRound plans the next fight together with
 * the wave maker. A blow does its damage some frames after it was struck, through
 * DelayFrameManager.
 */
#include "battle/modes/angels/angels_data.h"

#include <algorithm>

#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/show.h"
#include "battle/modes/angels/angels_events.h"
#include "battle/modes/angels/angels_waves.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "config/managers/battles/battle_config_managers.h"

namespace game {

using State = AngleAndDemonState;

void AngleAndDemonGameDataInBattleManager::Init(const BattleStart& start) {
    DuelData::Init(start);
    game_state_ = State::Ready;
    round_ = -1;
    change_state_time_index_ = next_attack_[false] = next_attack_[true] = never;
    battle_start_frame_ = BattleConfigManager::Instance().GetMakeEnemyFrame();
    EVENT_DEFINE::ANGLE_AND_DEMON_UPDATE_GAME_STATE.Listen(
        engine::Bind<&AngleAndDemonGameDataInBattleManager::SetGameState>(this));
}

void AngleAndDemonGameDataInBattleManager::SetGameState(int32_t state) {
    // Battle is 0, so the first report sets one bit and the second completes the pair: 0 | 1 is
    // Blue_Attack, then 1 | 2 is 3, Ready. A side that reports twice changes nothing.
    game_state_ = static_cast<State>(static_cast<int32_t>(game_state_.Get()) | state);
}

int32_t AngleAndDemonGameDataInBattleManager::Interval() const {
    return ItemAt(PvpBattleConfigManager::Instance().GetCrystalAttackInterval(battle_level_), round_);
}

void AngleAndDemonGameDataInBattleManager::OnWaveStart(int32_t wave, int32_t) {
    BringRewards(wave);
}

void AngleAndDemonGameDataInBattleManager::OnFrameUpdateCustom(int32_t time_index) {
    // This goes first: when the round has just ended it sets both entries of next_attack_ to
    // `never`, so a blow due in this same frame is dropped.
    CheckGameState(time_index);
    for (const bool is_blue : {true, false}) {
        if (next_attack_[is_blue] == time_index) Attack(is_blue, time_index);
    }
}

void AngleAndDemonGameDataInBattleManager::CheckGameState(int32_t time_index) {
    switch (game_state_) {
        case State::Ready:
            // Init and SetGameState lead to Ready with no frame planned; `never` tells that moment
            // from the wait that follows it.
            if (change_state_time_index_ == never) {
                BeginRound(time_index);
            } else if (change_state_time_index_ == time_index) {
                change_state_time_index_ = never;
                game_state_ = State::Battle;
                Show(EVENT_DEFINE::ANGLE_AND_DEMON_START_BATTLE);
            }
            next_attack_[false] = next_attack_[true] = never;
            return;
        case State::Blue_Attack:
            return BeginAttack(true, time_index);
        case State::Red_Attack:
            return BeginAttack(false, time_index);
        case State::Battle:
            return;
    }
}

// All rounds behind the last one of the table are like it.
void AngleAndDemonGameDataInBattleManager::BeginRound(int32_t time_index) {
    const PvpBattleConfigManager& config = PvpBattleConfigManager::Instance();
    const auto rounds = static_cast<int32_t>(config.GetCrystalAttackInterval(battle_level_).size());
    // With 5 rows round_ goes 0, 1, 2, 3, 4 and then stays 4.
    round_ = std::min(rounds - 1, round_ + 1);
    // The wave maker adds the same ready time and its own battle_start_frame_ to the same
    // time_index, so both count from one frame. Both drop the extra after the first round.
    change_state_time_index_ =
        time_index + config.GetAngleAndDemonReadyTime(battle_level_) + battle_start_frame_;
    battle_start_frame_ = 0;
    AngleAndDemonMakeEnemyManager::Instance().InitDoorAndDoMakeEnemy(time_index);
    HykesInGameManager::Instance().SetWave(current_wave());
    Show(EVENT_DEFINE::ANGLE_AND_DEMON_START_READY);
}

void AngleAndDemonGameDataInBattleManager::ShowCrystalOf(bool is_blue) const {
    const BattleConfigVO* level = BattleConfigManager::Instance().GetBattleConfigVO();
    const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
    // The index in `sites` is also the index into destroy_crystal_pos, and the first player found
    // on the side decides. Without one the camera isn't moved.
    const auto seat = std::find_if(sites.begin(), sites.end(), [&](int32_t session_id) {
        const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id);
        return player && player->is_blue_team == is_blue;
    });
    if (seat == sites.end()) return;
    const std::vector<float> place =
        ItemAt(FieldOf(level, &BattleConfigVO::destroy_crystal_pos), seat - sites.begin());
    Show(EVENT_DEFINE::CAMERA_MOVE_TO_CRYSTAL_DESTROY_POS, ItemAt(place, 0), ItemAt(place, 1), true);
}

void AngleAndDemonGameDataInBattleManager::BeginAttack(bool is_blue, int32_t time_index) {
    // CheckGameState calls this in each frame of an attack. Only the first call may plan, or the
    // blow would be put off again and again.
    if (next_attack_[is_blue] != never) return;
    next_attack_[is_blue] = time_index + Interval();
    ShowCrystalOf(!is_blue);
    EVENT_DEFINE::PVP_PHASE_TIPS.Queue(IsBlueTeam() == is_blue);
}

// With an interval of 60, an attack that begins in frame 1000 strikes in 1060 and 1120, and the
// damage falls in 1075 and 1135.
void AngleAndDemonGameDataInBattleManager::Attack(bool is_blue, int32_t time_index) {
    constexpr int32_t way = 15;  // frames until it hits
    Show(EVENT_DEFINE::CRYSTAL_ATTACK, is_blue, Interval());
    next_attack_[is_blue] = time_index + Interval();
    DelayFrameManager::Instance().AddAction(time_index + way, [this, is_blue] {
        const std::vector<int32_t>& damage =
            PvpBattleConfigManager::Instance().GetCrystalAttack(battle_level_);
        // Clear sets round_ to -1, so a blow that is still on its way then does nothing.
        if (round_ != -1) PvpPlayerUnderAttack(!is_blue, ItemAt(damage, round_));
    });
}

void AngleAndDemonGameDataInBattleManager::Clear() {
    EVENT_DEFINE::ANGLE_AND_DEMON_UPDATE_GAME_STATE.Ignore(
        engine::Bind<&AngleAndDemonGameDataInBattleManager::SetGameState>(this));
    round_ = -1;
    DuelData::Clear();
}

void AngleAndDemonGameDataInBattleManager::AddTo(StateDigest& digest) const {
    DuelData::AddTo(digest);
    digest.AddAll(game_state_, round_, change_state_time_index_, next_attack_[false], next_attack_[true]);
}

}  // namespace game

INSTANCE(game::AngleAndDemonGameDataInBattleManager)
