#include <algorithm>
#include <chrono>
#include <utility>

#include "config/managers/battles/plain_player.h"
#include "net/messages/pvp.h"
#include "tools/local_server/people.h"
#include "tools/local_server/pvp/duel_verdicts.h"
#include "tools/local_server/pvp/ladder.h"
#include "tools/local_server/pvp/matching.h"
#include "tools/local_server/pvp/refusals.h"
#include "tools/local_server/pvp/robot_moods.h"
#include "tools/local_server/pvp/team_run.h"
#include "tools/local_server/rooms/invitations.h"

namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr int32_t first_duellist = 1'000'000'000;  // no unit of a battle has such an id

// ---- who duels

int32_t SeatsOfDuel(const GameService&, GameMode mode, int32_t) {
    return mode == GameMode::pvp_1v1_friend ? 2 : Matching::SizeOfSide(mode);
}

bool IsOnFieldOfTeams(const GameService& service, const Room& room) {
    return room.mode == GameMode::pvp_fair ||
           EventOf(service, room.mode, room.random_seed) == GameRandomEventType::jing_dian_2;
}

// The record with which a duel begins. The first half of the players is blue. Robots have the leader's heroes
// and the faces of sample players.
Payload Duellists(GameService& service, const Room& room) {
    S2C_ReadyFinishData all = PlayersOf(service, room, Fill::Nobody);
    const Asked leader = service.For(room.leader);
    S2C_PVPReadyFinishData duel{.random_seed = room.random_seed,
                                .mode = static_cast<int32_t>(room.mode),
                                .room_uuid = room.battle_uid,
                                .gacha_num = all.gacha_num,
                                .is_rank = IsRanked(room.mode),
                                .friend_room = room.mode == GameMode::pvp_1v1_friend,
                                .season_heroes = std::move(all.season_heroes)};
    const S2C_PVPReadyFinishPlayerState model = PlainDuellist(BattlePlayerOf(leader, room));
    const int32_t fighters = 2 * Matching::SizeOfSide(room.mode);
    for (int32_t seat = 0; seat < fighters; ++seat) {
        const auto place = static_cast<size_t>(seat);
        const int32_t player = place < room.sites.size() ? room.sites[place] : 0;
        const RoomMember* member = room.Find(player);
        S2C_PVPReadyFinishPlayerState& duellist = duel.players.emplace_back(model);
        if (member && member->IsInBattle()) {
            duellist = PlainDuellist(BattlePlayerOf(service.For(player), room));
        } else {
            const Player face = member ? service.For(player).Self() : People()[place + 1].player;
            duellist.session_id = first_duellist + seat - 1;
            duellist.name = face.character.name;
            duellist.image = face.character.image;
            duellist.level = face.character.level;
            duellist.ornament_map = WornBy(face);
            duellist.peerage_info = face.ShownPeerage();
            duellist.is_leader = false;
            duellist.robot_level = RobotLevelFor(leader);
        }
        // In the fair arena nobody's heroes have grown, or wear anything.
        if (room.mode == GameMode::pvp_fair) {
            for (const int32_t hero : duellist.gve_hero_list.Keys())
                duellist.gve_hero_list[hero] = {.id = duellist.gve_hero_list.At(hero).id};
        }
        duellist.is_blue_team = seat < fighters / 2;
        if (IsRanked(room.mode))
            duellist.rank_level_info = RankOf(service.For(member ? player : room.leader), room.mode);
        duel.sites.push_back(duellist.session_id);
        if (IsOnFieldOfTeams(service, room))
            duel.sites.push_back(0);  // the partner's seat, which stays empty
    }
    return duel;
}

// Sends a player his own room, even while it's joined with others for a duel.
Said TellDuelRoom(GameService& service, const Room& room, int32_t reader) {
    const auto part =
        std::ranges::find_if(room.parts, [reader](const Room& part) { return part.Find(reader); });
    const Room& own = part == room.parts.end() ? room : *part;
    auto info = RoomInfoOf<S2C_PVPRoomInfo>(service, own, reader);
    info.is_match = Matching::Of(service).IsSearching(own.id);
    info.is_rank = IsRanked(own.mode);
    info.friend_room = own.mode == GameMode::pvp_1v1_friend;
    for (S2C_RoomPlayerInfo& player : info.player_state_list)
        player.rank_level_info = RankOf(service.For(player.session_id), own.mode);
    return Say(answer::PVP_UPDATE_ROOM_INFO, info);
}

constexpr RoomKind duels{
    .seats = SeatsOfDuel,
    .info = TellDuelRoom,
    .start =
        [](const GameService& service, const Room& room, int32_t) {
            const S2C_StartBattleInfo start = StartOf(service, room);
            return Say(answer::PVP_START_BATTLE_INFO, {.battle_room_id = start.battle_room_id,
                                                       .ip_address = start.ip_address,
                                                       .port = start.port,
                                                       .mode = static_cast<int32_t>(room.mode),
                                                       .random_seed = room.random_seed});
        },
    .players = Duellists,
    .tell_players = TellPlayers<answer::PVP_READY_FINISH, S2C_PVPReadyFinishData>,
    .pays_by_itself = true,
    .leave =
        [](const Asked& asked) {
            for (const Said& message : CountLast(asked)) asked.service.Tell(asked.player, message);
        },
    .longest_absence = std::chrono::minutes(10),  // he loses alone
    .has_company = true,
    .is_private = true,
};

Messages InviteToDuel(const Asked& asked, const C2S_PVPInviteFriendJoinRoom& wanted) {
    const Room* room = RoomToShare(asked, wanted.pvp_room_id, wanted.friend_session_id);
    if (!room) return {};
    const Player self = asked.Self();
    asked.service.Tell(wanted.friend_session_id,
                       Say(answer::PVP_INVITE_FRIEND_JOINROOM, {.room_id = room->id,
                                                                .invate_session_id = self.id,
                                                                .invite_name = self.character.name,
                                                                .invite_image = self.character.image,
                                                                .ornament_map = WornBy(self),
                                                                .mode = static_cast<int32_t>(room->mode),
                                                                .peerage_info = self.ShownPeerage()}));
    return {};
}
// With a friend they are among themselves: only who was invited comes in.
Messages JoinDuel(const Asked& asked, const C2S_PVPJoinRoom& wanted) {
    const auto room = asked.service.rooms.All().find(wanted.room_id);
    const auto has_invited = [&](const auto& invitation) {
        return invitation.first.second == asked.player && invitation.second == wanted.room_id;
    };
    if (room != asked.service.rooms.All().end() && room->second.mode == GameMode::pvp_1v1_friend &&
        !room->second.Find(asked.player) &&
        std::ranges::none_of(asked.service.Remember<OpenInvitations>().rooms, has_invited))
        return {Refuse(answer::JOIN_ROOM_RETURN_ERROR, refused::NoSuchRoom)};
    return JoinRoom<duels, answer::PVP_JOIN_ROOM_FINISH, answer::JOIN_ROOM_RETURN_ERROR>(asked, wanted);
}
Messages SetReadyToDuel(const Asked& asked, const C2S_PVPPlayerReady& wanted) {
    return SetReady(asked, {.is_ready = wanted.is_ready});
}
Messages HandDuelOver(const Asked& asked, const C2S_PVPTransferRoomLeader& wanted) {
    return HandRoomOver(asked, {.player_id = wanted.new_leader_smid});
}

// ---- into a duel

// The record of the room also enables its buttons again.
Messages TellOwnRoom(const Asked& asked, const Room& room) {
    return {room.kind->info(asked.service, room, asked.player)};
}
// Why friends can't go on together. Who is alone reads it on the page of his run.
Refused WhyNoMoreDuels(const Asked& asked, const Room& room) {
    if (room.mode != GameMode::pvp_nvn || room.members.size() < 2) return Refused::No;
    if (HasEndedRun(asked)) return refused::RunIsOver;
    const bool has_anybody = std::ranges::any_of(room.members, [&](const RoomMember& member) {
        return !member.is_company && HasEndedRun(asked.service.For(member.player));
    });
    return has_anybody ? refused::PartnerHasEndedRun : Refused::No;
}
Messages StartMatching(const Asked& asked) {
    Room* room = asked.service.rooms.Of(asked.player);
    // He may not have asked for his room since the last duel.
    if (room && (!room->parts.empty() || room->Find(asked.player)->stage == RoomMember::Stage::Done)) {
        asked.service.rooms.ComeBack(*room, asked.player);
        room = asked.service.rooms.Of(asked.player);
    }
    if (!room || room->kind != &duels) return NoRoom();
    const bool may_search = room->leader == asked.player && room->mode != GameMode::pvp_1v1_friend;
    Messages counted = CountLast(asked);
    if (const Refused why = WhyNoMoreDuels(asked, *room); why != Refused::No) {
        counted.push_back(Refuse(answer::PVP_START_BATTLE_INFO_ERROR, why));
        counted.push_back(room->kind->info(asked.service, *room, asked.player));
        return counted;
    }
    if (!may_search || !Matching::Of(asked.service).Search(asked.service, *room))
        counted.push_back(room->kind->info(asked.service, *room, asked.player));
    return counted;
}
Messages CancelMatching(const Asked& asked) {
    Matching::Of(asked.service).Cancel(asked.service, asked.player);
    return {};
}
Messages ConfirmMatch(const Asked& asked) {
    const Payload& word = asked.message.data;
    if (word.Is<C2S_MatchingConfirm>() && !word.Get<C2S_MatchingConfirm>().confirm)
        return CancelMatching(asked);
    Matching::Of(asked.service).Confirm(asked.service, asked.player);
    return {};
}
// Starts a duel between the two players in the room.
Messages StartFriendlyDuel(const Asked& asked) {
    const Room* room = asked.service.rooms.Of(asked.player);
    if (!room || room->mode != GameMode::pvp_1v1_friend) return NoRoom();
    return room->members.size() < 2 ? TellOwnRoom(asked, *room) : StartRoom(asked);
}

Messages OpenDuel(const Asked& asked, const C2S_PVPCreatorRoom& wanted) {
    const auto mode = static_cast<GameMode>(wanted.mode);
    if (mode < GameMode::pvp_1v1 || mode > GameMode::pvp_fair || mode == GameMode::wpvp)
        return {Refuse(answer::PVP_CREATOR_ROOM_FINISH_ERROR, refused::NoSuchDuel)};
    const Messages counted = CountLast(asked);
    asked.service.rooms.Open(duels, mode, 1, asked.player);
    return counted;  // the room's record leads him there
}

constexpr ServerAnswer answers[] = {
    On<ask::PVP_CREATOR_ROOM, OpenDuel>(),
    On<ask::PVP_JOIN_ROOM, JoinDuel>(),
    On<ask::PVP_INVITE_FRIEND_JOINROOM, InviteToDuel>(),
    On<ask::PVP_REFUSE_INVITE_JOINROOM,
       RefuseInvitation<answer::PVP_REFUSE_INVITE_JOINROOM, C2S_PVPRefuseInviteJoinRoom>>(),
    On<ask::PVP_PLAYER_READY, SetReadyToDuel>(),
    On<ask::PVP_TRANSFER_ROOM_LEADER, HandDuelOver>(),
    On<ask::PVP_KICK_PLAYER, KickFromRoom<answer::PVP_PLAYER_BE_KICKED, C2S_PVPKickPlayer>>(),
    On<ask::PVP_QUIT_ROOM, LeaveRoom<duels, answer::PVP_QUIT_ROOM_FINISH>>(),
    On<ask::PVP_START_MATCHING, StartMatching>(),
    On<ask::PVP_CANCEL_MATCHING, CancelMatching>(),
    On<ask::PVP_MATCHING_CONFIRM, ConfirmMatch>(),
    On<ask::PVP_START_BATTLE, StartFriendlyDuel>(),
    On<ask::PVP_READY_FINISH, EnterBattle>(),
    OnEnd<ask::PVP_BATTLE_RESULT, TakeDuel>(),
    On<ask::PVP_GET_BATTLE_RESULT, TellDuel>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature duels{.answers = answers, .tick = [](GameService& service) {
                                     Matching::Of(service).Tick(service);
                                     DecideClaims(service);
                                     ShowMoods(service);
                                 }};
}

}  // namespace game
