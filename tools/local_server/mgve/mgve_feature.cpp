#include <chrono>
#include <ctime>

#include "config/records/battle_levels.h"
#include "config/records/mode_campaigns.h"
#include "net/messages/battle_records.h"
#include "net/messages/mgve.h"
#include "tools/local_server/battles/run_proofs.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/collection/enemies_met.h"
#include "tools/local_server/mgve/mgve_ranks.h"
#include "tools/local_server/mgve/mgve_runs.h"
#include "tools/local_server/rooms/invitations.h"

// Bosses that players fight side by side. There is another one each week.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

int32_t BossOfTheWeek(const GameService& service, int64_t week = Calendar::ThisWeek()) {
    const auto& levels = service.tables.Get<MGveLevelCampaignConfigVO>().level_info;
    if (levels.Empty()) return 1;
    return levels[static_cast<size_t>(week) % static_cast<size_t>(levels.Count())].level;
}

Messages TellBoss(const Asked& asked) {
    const MgveRuns runs = MgveRuns::Of(asked);
    return {Say(answer::MGVE_INFO, {.info = {.max_wave = runs.best.wave_index,
                                             .received_wave_rewards = runs.received_wave_rewards,
                                             .current_boss = BossOfTheWeek(asked.service)},
                                    .rank_list = MgveRanksFor(asked)})};
}

// Also while that battle goes on over the midnight that brings another boss.
bool IsAgainstBossOfTheWeek(const GameService& service, const Room& room) {
    const auto lasted = std::chrono::duration_cast<std::chrono::seconds>(service.Now() - room.asked);
    return room.level == BossOfTheWeek(service, Calendar::WeekOf(std::time(nullptr) - lasted.count()));
}

// The waves also count for a player who leaves before the end. Battles against other bosses are for practice,
// and don't count for the ranking.
void KeepRun(const Asked& asked, const Room& room, bool) {
    const Payload& told = asked.message.data;
    if (!IsAgainstBossOfTheWeek(asked.service, room) || !told.Is<C2S_SendGVEBattleResult>()) return;
    const auto& result = told.Get<C2S_SendGVEBattleResult>();
    const bool needs_proof = asked.service.rooms.wants_time &&
                             WouldBeAmong(asked, proven_places, MgveRuns::RunOf(asked.player, result));
    needs_proof ? ProveRun(asked, room) : MgveRuns::Keep(asked, result);
}

constexpr RoomKind mgve{
    .seats = SeatsOf<MgveBattleConfigVO>,
    .info = TellRoom<answer::MGVE_ROOM_INFO, S2C_MGVERoomInfo>,
    .start = TellStart<answer::MGVE_START_BATTLE_INFO>,
    .players = [](GameService& service, const Room& room) -> Payload {
        return PlayersOf(service, room, Fill::Nobody);
    },
    .tell_players = TellPlayers<answer::MGVE_READY_FINISH, S2C_ReadyFinishData>,
    .keep_run = KeepRun,
    .meet = MeetEnemies<MgveBattleConfigVO>,
    .pace = PaceOf<MgveBattleConfigVO>,
    .longest_absence = std::chrono::minutes(1),
    .has_company = true,
};

Messages QuitBattle(const Asked& asked) {
    const Payload& told = asked.message.data;
    if (!told.Is<C2S_SendGVEBattleResult>()) return LeaveBattle(asked);
    return FinishBattle(asked, false, told.Get<C2S_SendGVEBattleResult>().wave_index, RoomService::End::Left);
}

Messages ChangeRoom(const Asked& asked, const C2S_ModifyGVERoomInfo& wanted) {
    asked.service.rooms.ChangeLevel(asked.player, wanted.level);
    return RenameRoom<answer::MODIFY_MGVE_ROOM_INFO, answer::MODIFY_MGVE_ROOM_INFO_ERROR>(asked, wanted);
}

// Lists the rooms of all bosses, whichever one the request names.
Messages ListAll(const Asked& asked, C2S_GetRoomList wanted) {
    wanted.level = 0;
    return ListRooms<mgve, answer::MGVE_GET_ROOM_LIST, S2C_GetRoomList>(asked, wanted);
}

constexpr ServerAnswer answers[] = {
    On<ask::MGVE_CREATE_ROOM,
       OpenRoom<mgve, GameMode::mgve, answer::MGVE_CREATE_ROOM_FINISH, answer::MGVE_CREATE_ROOM_ERROR>>(),
    On<ask::MGVE_JOIN_ROOM, JoinRoom<mgve, answer::MGVE_JOIN_ROOM_FINISH, answer::MGVE_JOIN_ROOM_ERROR>>(),
    On<ask::MGVE_INFO, TellBoss>(),
    On<ask::MGVE_GET_ROOM_LIST, ListAll>(),
    On<ask::MGVE_FIND_ROOM,
       FindRoom<mgve, answer::MGVE_GET_ROOM_LIST, answer::MGVE_ROOM_INFO_ERROR, S2C_GetRoomList>>(),
    On<ask::MGVE_QUICK_JOIN_ROOM, JoinAnyRoom<mgve, answer::MGVE_ROOM_INFO_ERROR>>(),
    On<ask::MODIFY_MGVE_ROOM_INFO, ChangeRoom>(),
    On<ask::MGVE_INVITE_FRIEND_JOIN_ROOM,
       InviteToRoom<answer::MGVE_INVITE_FRIEND_JOIN_ROOM, S2C_InviteFriendJoinRoom>>(),
    On<ask::MGVE_REFUSE_INVITE_JOIN_ROOM, RefuseInvitation<answer::MGVE_REFUSE_INVITE_JOIN_ROOM>>(),
    On<ask::MGVE_PLAYER_READY, SetReady>(),
    On<ask::MGVE_TRANSFER_ROOM_LEADER, HandRoomOver>(),
    On<ask::MGVE_KICK_PLAYER, KickFromRoom<answer::MGVE_PLAYER_BE_KICKED>>(),
    On<ask::MGVE_QUIT_ROOM, LeaveRoom<mgve, answer::MGVE_QUIT_ROOM_FINISH>>(),
    On<ask::MGVE_START_BATTLE, StartRoom>(),
    On<ask::MGVE_READY_FINISH, EnterBattle>(),
    OnEnd<ask::MGVE_BATTLE_RESULT, TakeResult<C2S_SendGVEBattleResult>>(),
    OnEnd<ask::MGVE_QUIT_BATTLE, QuitBattle>(),
    On<ask::MGVE_GET_BATTLE_RESULT,
       TellResult<answer::MGVE_GET_BATTLE_RESULT, S2C_MGVEBattleResult, S2C_ReadyFinishData>>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature mgve{.answers = answers};
}

}  // namespace game
