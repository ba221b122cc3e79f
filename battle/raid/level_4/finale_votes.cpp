#include "battle/raid/level_4/finale_votes.h"

#include <algorithm>
#include <utility>

#include "base/fake_random.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_waves.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/core/log.h"

namespace game {

using engine::BigInt;
using engine::Bind;

namespace {

constexpr int32_t none = -1;
constexpr int32_t buff_options = 3;

// A word of a table that's a grid.
int32_t At(const std::vector<std::vector<int32_t>>& grid, int32_t row, int32_t column) {
    const std::vector<int32_t>& line = ItemAt(grid, row);
    return column < static_cast<int32_t>(line.size()) ? ItemAt(line, column) : none;
}

int32_t PlayerCount() {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    return players ? players->GetInGamePlayerCount() : 0;
}

}  // namespace

// ---- a vote

template <L4P3Vote kind>
void RaidStateL4P3Vote<kind>::OnEnter() {
    exit_time_ = TimeUtils::GetCurrentTimeIndex() + vote_time_;
    raid_in_game_vo.ballot.Start(options);
    Hear(EVENT_DEFINE::RAID_L4_P3_VOTE_CHOOSE, Bind<&RaidStateL4P3Vote::OnPlayerVote>(this));
}

template <L4P3Vote kind>
void RaidStateL4P3Vote<kind>::Show() const {
    if (exit_time_ != none)
        game::Show(EVENT_DEFINE::RAID_L4_P3_VOTE_START, exit_time_, static_cast<int32_t>(kind));
}

template <L4P3Vote kind>
void RaidStateL4P3Vote<kind>::OnPlayerVote(int32_t session_id, int32_t choice) {
    raid_in_game_vo.ballot.Vote(session_id, choice);
    game::Show(EVENT_DEFINE::RAID_L4_P3_VOTE_UPDATE, session_id, choice);
}

template <L4P3Vote kind>
void RaidStateL4P3Vote<kind>::Update() {
    const Ballot& ballot = raid_in_game_vo.ballot;
    const bool is_over =
        TimeUtils::GetCurrentTimeIndex() >= exit_time_ || ballot.GetTotalVoteCount() >= PlayerCount();
    if (exit_time_ == none || !is_over) return;
    exit_time_ = none;
    const std::optional<int32_t> winner = ballot.GetVoteResult();
    SendRaidSync(is_buff ? SyncMeaasgeType::L4_P3_Vote_Buff_Result : SyncMeaasgeType::L4_P3_Vote_Enemy_Result,
                 {winner ? *winner : tolvi::FakeRandom::Range(0, options)});
    raid_in_game_vo.SetState(RaidBasicVO::STATE_RAID_IDLE);
}

template class RaidStateL4P3Vote<L4P3Vote::Enemy>;
template class RaidStateL4P3Vote<L4P3Vote::Buff>;

// ---- the king

void RaidStateL4P3Boss::InitWith(const tolvi::StateData& data) {
    phase_3_index_ = data.Get<int32_t>(0);
    boss_hp = data.Get<BigInt>(1);
}

void RaidStateL4P3Boss::MakeBoss() {
    constexpr size_t seats = 4;
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
    RaidMakeEnemyManager::Groups groups(seats);
    for (size_t seat = 0; seat < std::min(seats, sites.size()); ++seat)
        groups[seat] = players && players->player_session_ids.Contains(sites[seat]) ? 1 : 0;
    RaidMakeEnemyManager::Instance().MakePhase_3_Boss(phase_3_index_, groups);
}

// ---- all rooms

void RaidSyncStateL4P32::InitWith(const tolvi::StateData& data) {
    start_choose_time_index_ = TimeUtils::GetCurrentTimeIndex() + data.Get<int32_t>(0);
}

void RaidSyncStateL4P32::OnEnter() {
    raid_in_game_vo.remained_time_index = start_choose_time_index_;
    total_hp_bars_ = remaining_hp_bars_ = raid_in_game_vo.IntArg(finale::BOSS_LIVES);
    boss_hp_ = raid_in_game_vo.Arg(finale::BOSS_HP);
    RaidGameDataInBattleManager::Instance().ResetToIdle();
    Hear(EVENT_DEFINE::RAID_L4_P3_VOTE_ENEMY_RESULT, Bind<&RaidSyncStateL4P32::OnEnemyVoteResult>(this));
    Hear(EVENT_DEFINE::RAID_L4_P3_VOTE_BUFF_RESULT, Bind<&RaidSyncStateL4P32::OnBuffVoteResult>(this));
    Hear(EVENT_DEFINE::L4_BOSS_DEAD, Bind<&RaidSyncStateL4P32::OnBossDead>(this));
    Hear(EVENT_DEFINE::L4_P3_UPDATE_CRYSTAL_HP, Bind<&RaidSyncStateL4P32::OnCrystalHPUpdate>(this));
    Hear(EVENT_DEFINE::RAID_UPDATE_PHASE_3_BOSS_HP, Bind<&RaidSyncStateL4P32::OnBossHPUpdate>(this));
}

void RaidSyncStateL4P32::Show() const {
    constexpr int32_t votes = 2;
    if (vote_round_ == 0) return game::Show(EVENT_DEFINE::RAID_L4_P3_2_END);
    game::Show(EVENT_DEFINE::RAID_L4_P3_CHANGE_STEP, votes);
    const bool was_hurt = is_boss_there_ || remaining_hp_bars_ < total_hp_bars_;
    if (!was_hurt) return;
    game::Show(EVENT_DEFINE::RAID_L4_P1_CREATE_BOSS_HP, BigInt(boss_hp_ * total_hp_bars_));
    game::Show(EVENT_DEFINE::RAID_L4_P1_UPATE_BOSS_HP,
               is_boss_there_ ? HpOfAllLives() : BigInt(boss_hp_ * remaining_hp_bars_));
    game::Show(EVENT_DEFINE::RAID_L4_P3_UPDATE_BOSS_STATE, is_boss_there_);
}

void RaidSyncStateL4P32::Update() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    if (start_choose_time_index_ != none && now >= start_choose_time_index_) {
        constexpr int32_t votes = 2;
        start_choose_time_index_ = none;
        RaidGameDataInBattleManager::Instance().Tasks().RegisterTaskPool({});
        game_over_time_index_ = now + raid_in_game_vo.IntArg(finale::BOSS_LENGTH);
        raid_in_game_vo.remained_time_index = game_over_time_index_;
        initial_vote_type_ = raid_in_game_vo.room_index() != raid_in_game_vo.min_player_id() % 2
                                 ? L4P3Vote::Buff
                                 : L4P3Vote::Enemy;
        StartRound(now, initial_vote_type_);
        game::Show(EVENT_DEFINE::RAID_L4_P3_CHANGE_STEP, votes);
    }
    if (now == apply_result_time_index_ && enemy_vote_result_ == none)
        engine::LogError("ApplyVoteResults: enemy_vote_result not received!");
    if (CanApply(now)) {
        apply_result_time_index_ = none;
        ApplyVoteResults();
        game::Show(EVENT_DEFINE::RAID_L4_P3_VOTE_RESULT);
    }
    if (game_over_time_index_ == none || now < game_over_time_index_) return;
    game_over_time_index_ = none;
    RaidGameDataInBattleManager::Instance().SetTimeUp();
    RaidGameDataInBattleManager::Instance().GameOverBySyncMessage(false, true);
}

// Without the own room's vote: all rooms have to come to the same.
void RaidSyncStateL4P32::AddTo(StateDigest& digest) const {
    digest.AddAll(start_choose_time_index_, apply_result_time_index_, game_over_time_index_,
                  enemy_vote_result_, buff_vote_result_, vote_round_, remaining_hp_bars_, boss_current_hp_,
                  is_boss_there_);
}

void RaidSyncStateL4P32::StartRound(int32_t now, L4P3Vote own_vote) {
    constexpr int32_t on_its_way = 60;  // frames for the results
    const int32_t vote_time = raid_in_game_vo.IntArg(finale::VOTE_LENGTH);
    ++vote_round_;
    apply_result_time_index_ = now + vote_time + on_its_way;
    const Options buffs = GenerateBuffHykesIds(), enemies = GenerateEnemyHykesIds();
    raid_in_game_vo.known.Change([&](RaidSyncL4P3VO::Known& known) {
        known.buff_vote_options = buffs;
        known.enemy_vote_options = enemies;
    });
    RaidGameDataInBattleManager& rules = RaidGameDataInBattleManager::Instance();
    if (own_vote == L4P3Vote::Buff) {
        rules.MakeL4P3VoteBuff(vote_time, buffs);
    } else {
        rules.MakeL4P3VoteEnemy(vote_time, enemies);
    }
}

// Three entries of the pool, in any order.
RaidSyncStateL4P32::Options RaidSyncStateL4P32::GenerateBuffHykesIds() {
    constexpr int32_t perks = 4;
    Options grid(buff_options, std::vector<int32_t>(perks, none));
    const std::vector<std::vector<int32_t>>& pool = RaidBattleConfigManager::Instance().GetBuffHykes();
    if (pool.empty()) engine::LogError("GenerateBuffHykesIds: hykes_pool is null or empty!");
    if (!pool.empty() && pool.size() < buff_options) {
        engine::LogWarning("GenerateBuffHykesIds: pool size ", pool.size(),
                           " < 3, some options will be invalid (id=-1)");
    }
    std::vector<int32_t> left(pool.size());
    for (size_t i = 0; i < left.size(); ++i) left[i] = static_cast<int32_t>(i);
    for (std::vector<int32_t>& option : grid) {
        if (left.empty()) break;
        const auto drawn =
            left.begin() + raid_in_game_vo.fakeRandom().Range(0, static_cast<int32_t>(left.size()));
        for (int32_t perk = 0; perk < perks; ++perk)
            option[static_cast<size_t>(perk)] = At(pool, *drawn, perk);
        left.erase(drawn);
    }
    return grid;
}

// Each option sends the king to the room of its number. There enemies get a perk of the first kind, and in
// the other room one of the second.
RaidSyncStateL4P32::Options RaidSyncStateL4P32::GenerateEnemyHykesIds() {
    constexpr int32_t rooms = 2;
    Options grid(rooms, std::vector<int32_t>(rooms, none));
    const std::vector<std::vector<int32_t>>& pool = RaidBattleConfigManager::Instance().GetEnemyHykes();
    if (ItemAt(pool, 0).empty() || ItemAt(pool, 1).empty()) {
        engine::LogError("GenerateEnemyHykesIds: hykes_pool invalid!");
        return grid;
    }
    for (int32_t option = 0; option < rooms; ++option) {
        for (int32_t room = 0; room < rooms; ++room) {
            const std::vector<int32_t>& kind = ItemAt(pool, option == room ? 0 : 1);
            const int32_t drawn = raid_in_game_vo.fakeRandom().Range(0, static_cast<int32_t>(kind.size()));
            grid[static_cast<size_t>(option)][static_cast<size_t>(room)] = ItemAt(kind, drawn);
        }
    }
    return grid;
}

// Without a room for the king there's nothing to begin, so a result that comes late is waited for.
bool RaidSyncStateL4P32::CanApply(int32_t now) const {
    return apply_result_time_index_ != none && enemy_vote_result_ != none &&
           (buff_vote_result_ != none || now >= apply_result_time_index_);
}

void RaidSyncStateL4P32::ApplyVoteResults() {
    is_boss_there_ = true;
    boss_current_hp_ = boss_hp_;
    raid_in_game_vo.king_room = enemy_vote_result_;
    if (raid_in_game_vo.room_index() == enemy_vote_result_) {
        RaidGameDataInBattleManager::Instance().MakeL4P3Boss(vote_round_, boss_hp_);
    } else {
        RaidMakeEnemyManager::Instance().StartBossCloneSpawn(vote_round_ + 1, PlayerCount(),
                                                             raid_in_game_vo.IntArg(finale::CLONE_INTERVAL));
    }
    if (buff_vote_result_ == none) {
        engine::LogError("ApplyVoteResults: buff_vote_result not received!");
    } else {
        AddHykes();
    }
    if (remaining_hp_bars_ == total_hp_bars_)
        game::Show(EVENT_DEFINE::RAID_L4_P1_CREATE_BOSS_HP, BigInt(boss_hp_ * total_hp_bars_));
    game::Show(EVENT_DEFINE::RAID_L4_P3_UPDATE_BOSS_STATE, true);
}

void RaidSyncStateL4P32::AddHykes() const {
    const int32_t room = raid_in_game_vo.room_index() == 0 ? 0 : 1;
    const auto known = raid_in_game_vo.known.Get();
    const std::vector<int32_t> perks = {At(known->buff_vote_options, buff_vote_result_, room),
                                        At(known->buff_vote_options, buff_vote_result_, room + 2),
                                        At(known->enemy_vote_options, enemy_vote_result_, room)};
    RaidGameDataInBattleManager::Instance().AddHykesToAllPlayers(perks);
    raid_in_game_vo.voted_perks.Set(perks);
}

// Of options that there are.
void RaidSyncStateL4P32::OnEnemyVoteResult(int32_t, int32_t result) {
    if (raid_in_game_vo.Room().IsLive(result)) enemy_vote_result_ = result;
}
void RaidSyncStateL4P32::OnBuffVoteResult(int32_t, int32_t result) {
    if (result >= 0 && result < buff_options) buff_vote_result_ = result;
}

void RaidSyncStateL4P32::OnBossHPUpdate(int32_t, const BigInt& hp) {
    if (!is_boss_there_ || hp >= boss_current_hp_) return;
    boss_current_hp_ = hp;
    game::Show(EVENT_DEFINE::RAID_L4_P1_UPATE_BOSS_HP, HpOfAllLives());
}

// The rooms change what they vote on.
void RaidSyncStateL4P32::OnBossDead() {
    if (!std::exchange(is_boss_there_, false)) return;
    --remaining_hp_bars_;
    raid_in_game_vo.king_room = none;
    enemy_vote_result_ = buff_vote_result_ = none;
    RaidMakeEnemyManager::Instance().StopBossCloneSpawn();
    game::Show(EVENT_DEFINE::RAID_L4_P1_UPATE_BOSS_HP, BigInt(boss_hp_ * remaining_hp_bars_));
    if (remaining_hp_bars_ > 0) {
        const int32_t next = (vote_round_ + static_cast<int32_t>(initial_vote_type_)) % 2;
        return StartRound(TimeUtils::GetCurrentTimeIndex(), static_cast<L4P3Vote>(next));
    }
    game_over_time_index_ = none;
    RaidGameDataInBattleManager::Instance().GameOverBySyncMessage(true, true);
    game::Show(EVENT_DEFINE::RAID_L4_P3_UPDATE_BOSS_STATE, false);
}

void RaidSyncStateL4P32::OnCrystalHPUpdate(int32_t room_index, int32_t session_id, int32_t hp) {
    const auto known = raid_in_game_vo.known.Get();
    const auto crystal = known->player_blue_hp.find(session_id);
    if (crystal == known->player_blue_hp.end() || hp >= crystal->second) return;
    raid_in_game_vo.known.Change([&](auto& all) { all.player_blue_hp[session_id] = hp; });
    game::Show(EVENT_DEFINE::L4_P3_UPDATE_CURRENT_HP, room_index, session_id, hp);
}

void RaidSyncStateL4P32::OnExit() {
    start_choose_time_index_ = apply_result_time_index_ = game_over_time_index_ = none;
    enemy_vote_result_ = buff_vote_result_ = none;
    vote_round_ = 0;
    is_boss_there_ = false;
    RaidMakeEnemyManager::Instance().StopBossCloneSpawn();
}

}  // namespace game
