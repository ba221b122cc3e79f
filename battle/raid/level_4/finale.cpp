/*
 * Keeps the crystals of the finale's players and sets up the states of its fights and votes.
 * RaidLevel4Phase3VO holds the crystals of its own room, takes damage from an event, and sends
 * each new value out by raid sync. RaidSyncL4P3VO holds what all rooms know, starts with the tasks
 * and moves on to the second part in StartPhase32. Both publish their maps as a whole, so readers
 * take a snapshot with Get and writers go through Change or Set.
 */
#include "battle/raid/level_4/finale.h"

#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/show.h"
#include "battle/raid/level_4/finale_tasks.h"
#include "battle/raid/level_4/finale_votes.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_message.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/lookup.h"

namespace game {

namespace {

// Both classes fill their crystals from this value, so the room's own map and the common one start
// out equal.
int32_t HpOfCrystal() {
    return FieldOf(BattleConfigManager::Instance().GetBattleConfigVO(), &BattleConfigVO::hp);
}
// An unknown player gives 0, the same as a crystal at exactly 0; whoever must tell them apart has
// to ask the map.
int32_t HpOf(const std::map<int32_t, int32_t>& players, int32_t session_id) {
    const auto found = players.find(session_id);
    return found == players.end() ? 0 : found->second;
}

}  // namespace

// ---- the room's own fight

void RaidLevel4Phase3VO::Construct(const RaidRoom& room) {
    RaidBasicVO::Construct(room);
    // Must be set before the map is filled, since the lambda reads it.
    total_blue_hp_ = HpOfCrystal();
    player_blue_hp_.Change([&](auto& players) {
        for (const int32_t session_id : BattleUserDBManager::Instance().userDB.sites) {
            // Sites without a positive session id get no crystal, so attacks on them are ignored
            // later.
            if (session_id > 0) players[session_id] = total_blue_hp_;
        }
    });
    EVENT_DEFINE::RAID_L4_P3_PLAYER_UNDER_ATTACK.Listen(
        engine::Bind<&RaidLevel4Phase3VO::RaidPlayerUnderAttack>(this));
}

void RaidLevel4Phase3VO::OnRegister() {
    RaidBasicVO::OnRegister();
    Register<RaidStateL4P3BossClone>(STATE_RAID_BOSS_CLONE);
    Register<RaidStateL4P3VoteEnemy>(STATE_RAID_VOTE_ENEMY);
    Register<RaidStateL4P3VoteBuff>(STATE_RAID_VOTE_BUFF);
    Register<RaidStateL4P3Boss>(STATE_RAID_L_4_P_3_BOSS);
}

int32_t RaidLevel4Phase3VO::GetPlayerBlueHp(int32_t session_id) const {
    return HpOf(*player_blue_hp_.Get(), session_id);
}

BaseGameDataInBattleManager::BaseHp RaidLevel4Phase3VO::Base() const {
    return {GetPlayerBlueHp(BattleUserDBManager::Instance().current_session_id), total_blue_hp_};
}

void RaidLevel4Phase3VO::RaidPlayerUnderAttack(int32_t session_id, bool, int32_t attacked_hp) {
    // Without this test the assignment below would create a crystal for a player who has none
    // here.
    if (!player_blue_hp_.Get()->contains(session_id)) return;
    const int32_t hp = GetPlayerBlueHp(session_id) - attacked_hp;
    player_blue_hp_.Change([&](auto& players) { players[session_id] = hp; });
    StatisticsManager::Instance().SetPlayerHP(session_id, true, hp, total_blue_hp_);
    // Sends the health that is left, not the damage. It isn't cut off at 0: 30 minus 50 goes out
    // as -20. The sync comes before GameOver, so the last value is sent first.
    SendRaidSync(SyncMeaasgeType::Update_Crystal_HP, {session_id, hp});
    if (hp <= 0) GameOver(false);
}

void RaidLevel4Phase3VO::Clear() {
    // Listening ends before the map is emptied; from then on GetPlayerBlueHp answers 0 for
    // everybody.
    EVENT_DEFINE::RAID_L4_P3_PLAYER_UNDER_ATTACK.Ignore(
        engine::Bind<&RaidLevel4Phase3VO::RaidPlayerUnderAttack>(this));
    RaidBasicVO::Clear();
    player_blue_hp_.Set({});
}

void RaidLevel4Phase3VO::AddTo(StateDigest& digest) const {
    RaidBasicVO::AddTo(digest);
    ballot.AddTo(digest);
    const auto crystals = player_blue_hp_.Get();
    for (const auto& [session_id, hp] : *crystals) digest.AddAll(session_id, hp);
}

// ---- all rooms

void RaidSyncL4P3VO::Construct(const RaidRoom& room) {
    RaidSyncBasicVO::Construct(room);
    // The crystals are in place before SetState begins the first step.
    known.Change([&](Known& all) {
        const int32_t hp = HpOfCrystal();
        for (const int32_t session_id : players.GetReadOnlyArray()) all.player_blue_hp[session_id] = hp;
    });
    SetState(STATE_RAID_L_4_P_3_1, {IntArg(finale::TASKS_BEGIN)});
}

void RaidSyncL4P3VO::OnRegister() {
    RaidSyncBasicVO::OnRegister();
    Register<RaidSyncStateL4P31>(STATE_RAID_L_4_P_3_1);
    Register<RaidSyncStateL4P32>(STATE_RAID_L_4_P_3_2);
}

void RaidSyncL4P3VO::StartPhase32() {
    SetState(STATE_RAID_L_4_P_3_2, {IntArg(finale::FIRST_VOTE)});
    game::Show(EVENT_DEFINE::RAID_L4_P3_2_END);
}

int32_t RaidSyncL4P3VO::GetL4P3PlayerBlueHp(int32_t session_id) const {
    return HpOf(known.Get()->player_blue_hp, session_id);
}

void RaidSyncL4P3VO::AddTo(StateDigest& digest) const {
    RaidSyncBasicVO::AddTo(digest);
    clones.AddTo(digest);
    // One snapshot serves all the fields below, so they belong to the same moment. The maps are
    // sorted by key, which gives equal contents the same order in the digest.
    const auto all = known.Get();
    digest.AddAll(remained_time_index, king_room, all->preview_clone_shield);
    for (const auto& [session_id, hp] : all->preview_clone_init_hps) digest.AddAll(session_id, hp);
    for (const auto& [session_id, tasks] : all->player_task_completed) digest.AddAll(session_id, tasks);
    for (const auto& [session_id, hp] : all->player_blue_hp) digest.AddAll(session_id, hp);
    for (const std::vector<int32_t>& option : all->buff_vote_options) digest.AddList(option);
    for (const std::vector<int32_t>& option : all->enemy_vote_options) digest.AddList(option);
}

}  // namespace game
