#include "battle/raid/raid_vo.h"

#include "base/lazy_state_machine_guid_utils.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/coop_data.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_message.h"
#include "battle/statistics/statistics_manager.h"
#include "config/constants/battle_define.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/core/log.h"

namespace game {

namespace {

constexpr int32_t time_with_too_many = 900;  // frames
constexpr int32_t damage_interval = 30;      // frames between two reports

// Of the first step of a phase (PhaseBattleVO::phase_state). Others wait for what the rooms decide.
struct FirstState {
    int32_t step;
    std::string_view state;
};
constexpr FirstState first_states[] = {{0, RaidBasicVO::STATE_RAID_P_1},
                                       {1, RaidBasicVO::STATE_RAID_L_1_P_2},
                                       {2, RaidBasicVO::STATE_RAID_P_3_DAMAGE_BOSS},
                                       {5, RaidBasicVO::STATE_RAID_L_2_P_2},
                                       {6, RaidBasicVO::STATE_RAID_L_2_P_3_IDLE}};

}  // namespace

void RaidBasicVO::Construct(const RaidRoom& room) {
    LazyStateMachine::Construct(tolvi::LazyStateMachineGuidUtils::GetGUID(0));
    room_ = room;
    static const PhaseBattleVO none;
    const PhaseBattleVO* phase =
        RaidBattleConfigManager::Instance().GetPhaseBattleVO(room.level, room.phase, room.difficulty);
    phase_battle_ = phase ? phase : &none;
    for (const FirstState& first : first_states) {
        if (!phase_battle_->phase_state.empty() && phase_battle_->phase_state[0] == first.step)
            SetState(first.state);
    }
    SetEnemyLimit();
}

void RaidBasicVO::OnRegister() {
    Register<RaidStateIdle>(STATE_RAID_IDLE);
    SetState(STATE_RAID_IDLE);
}

int64_t RaidBasicVO::Arg(int32_t index) const {
    return ItemAt(phase_battle_->args, index);
}

void RaidBasicVO::SetEnemyLimit() {
    if (const PlayerInGameManager* players = PlayerInGameManager::Instance())
        enemy_limit_ = EnemyLimitWith(*players, SINGLE_ENEMY_LIMIT);
}

void RaidBasicVO::QuitGame(int32_t session_id) {
    SetEnemyLimit();
    if (RaidState* state = CurrentState()) state->QuitGame(session_id);
}

void RaidBasicVO::Update() {
    RaidMachine::Update();
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    if (GVESoldierSystem::Instance().AliveEnemyCount(true) <= enemy_limit_) {
        game_over_time_ = -1;
    } else {
        if (game_over_time_ == -1) game_over_time_ = now + time_with_too_many;
        if (now >= game_over_time_) GameOver(false);
    }
    SyncPlayerDamage(now);
}

void RaidBasicVO::SyncPlayerDamage(int32_t current_time_index) const {
    if (current_time_index % damage_interval != 0) return;
    for (const int32_t session_id : BattleUserDBManager::Instance().userDB.sites) {
        if (session_id == 0) continue;
        const engine::BigInt damage =
            StatisticsManager::Instance().GetPlayerStatistic(PlayerStatisType::DAMAGE, session_id);
        if (damage > 0) SendRaidSync(SyncMeaasgeType::Player_Damage, {session_id, damage});
    }
}

void RaidBasicVO::GameOver(bool is_win) {
    engine::LogInfo("GameOver === ", is_win ? "True" : "False");
    SetState(STATE_RAID_IDLE);
    RaidGameDataInBattleManager::Instance().Gameover(is_win);
}

void RaidBasicVO::PlaceCrystals(Crystals which) {
    const BattleConfigVO* level = BattleConfigManager::Instance().GetBattleConfigVO();
    const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
    const auto place = [&](const auto& rows) {
        Crystal crystals;
        for (size_t seat = 0; seat < sites.size(); ++seat) {
            const auto& point = ItemAt(rows, seat);
            crystals[sites[seat]] = {.session_id = sites[seat], .x = ItemAt(point, 0), .z = ItemAt(point, 1)};
        }
        return crystals;
    };
    owner_crystal_dict_.Set(place(FieldOf(level, &BattleConfigVO::crystal_pos)));
    if (which == Crystals::OwnersAndOwn) {
        self_crystal_dict_.Set(place(FieldOf(level, &BattleConfigVO::destroy_crystal_pos)));
    }
}

CrystalPos RaidBasicVO::PosOf(const tolvi::Published<Crystal>& crystals, int32_t session_id) {
    const auto all = crystals.Get();
    const auto found = all->find(session_id);
    return found == all->end() ? CrystalPos() : found->second;
}

void RaidBasicVO::Clear() {
    RaidMachine::Clear();
    owner_crystal_dict_.Set({});
    self_crystal_dict_.Set({});
    game_over_time_ = -1;
    enemy_limit_ = 2147483647;
}

void RaidBasicVO::AddTo(StateDigest& digest) const {
    AddStateTo(digest);
    digest.AddAll(game_over_time_, enemy_limit_);
}

}  // namespace game
