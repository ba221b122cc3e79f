#include <algorithm>
#include <utility>

#include "config/records/battle_levels.h"
#include "config/records/campaign.h"
#include "config/records/mode_campaigns.h"
#include "engine/core/text.h"
#include "net/messages/battle_records.h"
#include "net/messages/win_or_die.h"
#include "tools/local_server/collection/enemies_met.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/rooms/invitations.h"

// Sieges, in which each hero can be used once. They need no robots: a single player can begin.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// The number of seats, from the table that clients show it from, too.
int32_t Seats(const GameService& service, GameMode, int32_t id) {
    const auto& levels = service.tables.Get<BSYZLevelCampaignConfigVO>().level_info;
    return FieldOf(FirstWhere(levels, &BSYZLevelInfo::level, id), &BSYZLevelInfo::room_player_num);
}

Payload PlayersOfSiege(GameService& service, const Room& room) {
    S2C_ReadyFinishData all = PlayersOf(service, room, Fill::Nobody);
    S2C_WinOrDieReadyFinishData siege{.reandom_seed = all.reandom_seed,
                                      .battle_level = all.battle_level,
                                      .sites = std::move(all.sites),
                                      .season_heroes = std::move(all.season_heroes)};
    for (const S2C_ReadyFinishPlayerState& one : all.players) {
        const S2C_RoomPlayerState& player = one.player;
        siege.players.push_back({.session_id = player.session_id,
                                 .name = player.name,
                                 .image = player.image,
                                 .level = player.level,
                                 .guild_name = player.guild_name,
                                 .guild_icon = player.guild_icon,
                                 .guild_id = player.guild_id,
                                 .ornament_map = player.ornament_map,
                                 .room_id = player.room_id,
                                 .pet = player.pet,
                                 .peerage_info = player.peerage_info,
                                 .gve_hero_list = player.gve_hero_list});
    }
    return siege;
}

Settled SettleSiege(const Asked& asked, const Room& room, const RoomMember& self) {
    const auto& rewards = asked.service.tables.Get<LevelCampaignConfigVO>().stage_reward_info;
    const StageRewardInfo* reward = rewards.Find(engine::Concat("bsyz_", room.level));
    if (!reward) return Settle(asked, room.battle_uid, self.is_won, room_prize);
    return Settle(asked, room.battle_uid, self.is_won,
                  GoodsOf(reward->resource_rewards, reward->item_rewards));
}

constexpr RoomKind bsyz{
    .seats = Seats,
    .info = TellRoom<answer::BSYZ_ROOM_INFO, S2C_WinOrDieRoomInfo>,
    .start = TellStart<answer::WIN_OR_DIE_START_BATTLE>,
    .players = PlayersOfSiege,
    .tell_players = TellPlayers<answer::WIN_OR_DIE_READY_FINISH_DATA, S2C_WinOrDieReadyFinishData>,
    .settle = SettleSiege,
    .meet = MeetEnemies<BSYZBattleConfigVO>,
    .pace = PaceOf<BSYZBattleConfigVO>,
};

Messages Create(const Asked& asked, const C2S_WinOrDieCreateRoom& wanted) {
    const Messages opened = OpenRoom<bsyz, GameMode::bsyz, answer::BSYZ_CREATE_ROOM,
                                     answer::BSYZ_CREATE_ROOM_ERROR, C2S_WinOrDieCreateRoom>(asked, wanted);
    const Room* room = asked.service.rooms.Of(asked.player);
    if (room && room->kind == &bsyz && !wanted.room_name.empty())
        asked.service.rooms.Rename(asked.player, wanted.room_name, std::nullopt);
    return opened;
}

// ---- rooms of others

S2C_LobbyWinOrDieRoomInfo Listed(const Asked& asked, const Room& room) {
    S2C_LobbyRoomInfo info = ListedAs(asked, room);
    return {.room_id = info.room_id,
            .room_name = std::move(info.room_name),
            .has_password = info.has_password,
            .level = info.level,
            .player_count = info.player_count,
            .members = std::move(info.members)};
}

// Pages of the list count from 0.
Messages List(const Asked& asked, const C2S_WinOrDieRoomList& wanted) {
    constexpr size_t rooms_of_page = 20;
    const std::vector<const Room*> rooms = RoomsThatWait(asked.service, bsyz, wanted.level);
    const size_t first =
        std::min(static_cast<size_t>(std::max(wanted.page, 0)) * rooms_of_page, rooms.size());
    const size_t end = std::min(first + rooms_of_page, rooms.size());
    S2C_LobbyWinOrDiePageRoomInfos page{.current_page = std::max(wanted.page, 0),
                                        .ended = end == rooms.size()};
    for (size_t place = first; place < end; ++place) page.room_infos.push_back(Listed(asked, *rooms[place]));
    return {Say(answer::BSYZ_ROOM_LIST, page)};
}

Messages FindRoom(const Asked& asked, const C2S_FindRoom& wanted) {
    S2C_LobbyWinOrDieRoomInfos found;
    const auto& rooms = asked.service.rooms.All();
    const auto room = rooms.find(wanted.room_id);
    if (room != rooms.end() && room->second.kind == &bsyz)
        found.room_infos.push_back(Listed(asked, room->second));
    return {Say(answer::BSYZ_FIND_ROOM, found)};
}

Messages JoinAny(const Asked& asked, const C2S_IntHolder& level) {
    Messages refusal =
        JoinAnyRoom<bsyz, answer::BSYZ_QUICK_JOIN_ROOM_ERROR>(asked, {.level = level.int_value});
    return refusal.empty() ? Messages{Say(answer::BSYZ_QUICK_JOIN_ROOM)} : refusal;
}

// A room is only for one siege, so the player leaves it at the end.
Messages EndSiege(const Asked& asked) {
    Messages messages = TakeResult<C2S_WinOrDieBattleResult>(asked);
    asked.service.WhenSaved([&rooms = asked.service.rooms, player = asked.player] {
        const Room* room = rooms.Of(player);
        if (room && room->kind == &bsyz) rooms.Leave(player);
    });
    return messages;
}

constexpr ServerAnswer answers[] = {
    On<ask::BSYZ_CREATE_ROOM, Create>(),
    On<ask::BSYZ_ROOM_LIST, List>(),
    On<ask::BSYZ_FIND_ROOM, FindRoom>(),
    On<ask::BSYZ_QUICK_JOIN_ROOM, JoinAny>(),
    On<ask::BSYZ_MODIFY_ROOM_INFO,
       RenameRoom<answer::BSYZ_MODIFY_ROOM_INFO, answer::BSYZ_MODIFY_ROOM_INFO_ERROR>>(),
    On<ask::BSYZ_JOIN_ROOM,
       JoinRoom<bsyz, answer::BSYZ_JOIN_ROOM, answer::BSYZ_JOIN_ROOM_ERROR, C2S_WinOrDieJoinRoom>>(),
    On<ask::BSYZ_INVITE, InviteToRoom<answer::BSYZ_INVITE, S2C_WinOrDieInviteInfo>>(),
    On<ask::BSYZ_KICK_PLAYER, KickFromRoom<answer::BSYZ_PLAYER_BE_KICKED>>(),
    On<ask::BSYZ_QUIT_ROOM, LeaveRoom<bsyz, answer::BSYZ_QUIT_ROOM>>(),
    On<ask::WIN_OR_DIE_START_BATTLE, StartRoom>(),
    On<ask::WIN_OR_DIE_READY_FINISH_DATA, EnterBattle>(),
    OnEnd<ask::WIN_OR_DIE_BATTLE_RESULT, EndSiege>(),
    On<ask::WIN_OR_DIE_BATTLE_REPORT,
       TellResult<answer::WIN_OR_DIE_BATTLE_REPORT, S2C_WinOrDieBattleResult, S2C_WinOrDieReadyFinishData>>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature bsyz{.answers = answers};
}

}  // namespace game
