#include <algorithm>

#include "battle/commands/raid_choices_commands.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/raid/level_4/finale.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_phases.h"
#include "battle/raid/raid_robots.h"
#include "battle/robots/robot_players.h"

// How the rooms speak in the last phase of level 4, and what its robots want.
namespace game {

namespace {

using engine::BigInt;

void AddClone(RaidMsg& message) {
    P3EnemyVO clone = message.Read<P3EnemyVO>();
    clone.init_shield = clone.current_shield = message.Big();
    if (!message.IsBroken()) EVENT_DEFINE::RAID_ADD_PHASE_3_BOSS_CLONE_HP.Raise(message.room, clone);
}

void PreviewClones(RaidMsg& message) {
    std::map<int32_t, BigInt> hps;
    for (int32_t left = message.Int(); left > 0 && !message.IsBroken(); --left) {
        const int32_t session_id = message.Int();
        hps[session_id] = message.Big();
    }
    if (!message.IsBroken()) EVENT_DEFINE::RAID_L4_P3_PREVIEW_BOSS_CLONE_HP.Raise(message.room, hps);
}

// As many as it takes, one after the other.
void DoTasks(RaidRobots& robots, const RaidSyncQueries& raid, const RaidGameDataInBattleManager& rules) {
    const std::map<int32_t, int32_t> done = raid.GetPlayerTaskCompleted();
    const auto room = rules.GetVo();
    const int32_t wanted = room ? room->IntArg(finale::TASK_COUNT) : 0;
    for (const int32_t robot : robots.session_ids) {
        const auto own = done.find(robot);
        const bool is_done = own != done.end() && own->second >= wanted;
        const RaidTaskConfigVO* offer = rules.Tasks().GetAvailableTask(robot);
        if (is_done || !offer || !rules.Tasks().GetPlayerTasks(robot).empty()) continue;
        // Who fights for somebody else may have been offered anything.
        const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(robot);
        const bool can_choose = player && player->soul() >= rules.Tasks().GetCurrentRefreshCost(robot);
        const bool draws_again = can_choose && !RaidTaskInBattleManager::SuitsRobots(*offer);
        robots.Do(robot, draws_again ? command::refresh_available_task() : command::accept_available_task());
    }
}

// Robots are for what people want. Whoever has nobody to follow takes the first option.
void Vote(RaidRobots& robots, const RaidGameDataInBattleManager& rules) {
    const std::vector<std::set<int32_t>> votes = rules.GetCurrentChooses();
    if (votes.empty()) return;
    const auto is_person = [&](int32_t session_id) {
        return session_id > 0 && RaidRobotLevel(session_id) == 0 && !Has(robots.lost_players, session_id);
    };
    const auto led = std::ranges::find_if(
        votes, [&](const auto& voters) { return std::ranges::any_of(voters, is_person); });
    const bool follows = !robots.People().empty() && std::ranges::none_of(robots.session_ids, is_person);
    if (led == votes.end() && follows) return;
    const int32_t option = led == votes.end() ? 0 : static_cast<int32_t>(led - votes.begin());
    const auto room = rules.GetVo();
    const int32_t length = room ? room->IntArg(finale::VOTE_LENGTH) : 0;
    for (const int32_t robot : robots.session_ids) {
        if (!votes[static_cast<size_t>(option)].contains(robot))
            robots.Do(robot, command::raid_l4_p3_vote(option), length);
    }
}

void AnswerFinale(RaidRobots& robots) {
    const RaidGameDataInBattleManager& rules = RaidGameDataInBattleManager::Instance();
    DoTasks(robots, *RaidSyncMeaasgeManager::Instance().Now(), rules);
    Vote(robots, rules);
}

constexpr RaidRoute RaidL4P3SyncManager[] = {
    {SyncMeaasgeType::Update_Crystal_HP, room_tells<EVENT_DEFINE::L4_P3_UPDATE_CRYSTAL_HP>},
    {SyncMeaasgeType::Clone_Boss_Dead, room_tells<EVENT_DEFINE::L4_CLONE_BOSS_DEAD>},
    {SyncMeaasgeType::Add_Phase_3_Boss_Clone_HP, AddClone},
    {SyncMeaasgeType::Phase_3_Boss_Dead, tells<EVENT_DEFINE::L4_BOSS_DEAD>},
    {SyncMeaasgeType::Update_Phase_3_Boss_Clone_HP,
     room_tells<EVENT_DEFINE::L4_P3_UPDATE_PHASE_3_BOSS_CLONE_HP>},
    {SyncMeaasgeType::Update_Phase_3_Boss_HP, room_tells<EVENT_DEFINE::RAID_UPDATE_PHASE_3_BOSS_HP>},
    {SyncMeaasgeType::L4_P3_Vote_Enemy_Result, room_tells<EVENT_DEFINE::RAID_L4_P3_VOTE_ENEMY_RESULT>},
    {SyncMeaasgeType::L4_P3_Vote_Buff_Result, room_tells<EVENT_DEFINE::RAID_L4_P3_VOTE_BUFF_RESULT>},
    {SyncMeaasgeType::L4_P3_Preview_Boss_Clone_HP, PreviewClones},
    {SyncMeaasgeType::L4_P3_Preview_Boss_Clone_Shield,
     room_tells<EVENT_DEFINE::RAID_L4_P3_PREVIEW_BOSS_CLONE_SHIELD>},
    {SyncMeaasgeType::L4_P3_Task_Player_Completed,
     room_tells<EVENT_DEFINE::RAID_L4_P3_TASK_PLAYER_COMPLETED>}};

constexpr RaidPhase finale_rows[] = {{.level = 4,
                                      .phase = 2,
                                      .routes = RaidL4P3SyncManager,
                                      .battle = make_raid_vo<RaidLevel4Phase3VO>,
                                      .sync = make_raid_sync_vo<RaidSyncL4P3VO>,
                                      .answer = AnswerFinale}};

}  // namespace

namespace raid_phases {
extern const RaidPhaseRows finale = finale_rows;
}

}  // namespace game
