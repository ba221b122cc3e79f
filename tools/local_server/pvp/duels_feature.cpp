#include <algorithm>
#include <deque>
#include <iterator>
#include <map>
#include <string>
#include <utility>

#include "base/serialization/record_fields.h"
#include "config/managers/battles/plain_player.h"
#include "config/managers/lookup.h"
#include "config/records/mode_campaigns.h"
#include "engine/core/log.h"
#include "net/messages/pvp.h"
#include "tools/local_server/people.h"
#include "tools/local_server/rooms/invitations.h"

namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr int32_t silver = 0;
constexpr int32_t first_duellist = 1'000'000'000;  // no unit of a battle has such an id

// ---- who duels

struct Ladder {
    S2C_PVPRankLevelInfo rank{.rank_level = 0, .rank_star = 1};
    int32_t points = 0;  // towards the next star
    int32_t in_a_row = 0;

    static const tolvi::RecordType Type;
};
const tolvi::RecordType Ladder::Type = [] {
    static constexpr tolvi::Field fields[] = {
        {"rank", offsetof(Ladder, rank), tolvi::value_type<S2C_PVPRankLevelInfo>},
        {"points", offsetof(Ladder, points), tolvi::value_type<int32_t>},
        {"in_a_row", offsetof(Ladder, in_a_row), tolvi::value_type<int32_t>},
    };
    return tolvi::MakeRecordType<Ladder>("Ladder", fields);
}();
constexpr Kept<Ladder> ladders{"ladder"};

// Two teams, or two players: those who have met in a room, and robots in the seats that are left. The first
// half of them is blue.
int32_t Fighters(GameMode mode) {
    return mode == GameMode::pvp_nvn ? 4 : 2;
}
int32_t SeatsOfDuel(const GameService&, GameMode mode, int32_t) {
    const bool is_between_friends = mode == GameMode::pvp_1v1 || mode == GameMode::pvp_1v1_friend;
    return is_between_friends || mode == GameMode::pvp_nvn ? 2 : 1;
}

// Robots have the same heroes as the leader. Against those of a higher rank they are quicker.
Payload Duellists(GameService& service, const Room& room) {
    constexpr int32_t quickest = 5;
    S2C_ReadyFinishData all = PlayersOf(service, room, Fill::Nobody);
    const Asked leader = service.For(room.leader);
    S2C_PVPReadyFinishData duel{.random_seed = room.random_seed,
                                .mode = static_cast<int32_t>(room.mode),
                                .room_uuid = room.battle_uid,
                                .gacha_num = all.gacha_num,
                                .is_rank = room.mode == GameMode::pvp_1v1_rank,
                                .friend_room = room.mode == GameMode::pvp_1v1_friend,
                                .season_heroes = std::move(all.season_heroes)};
    const int32_t rank = duel.is_rank ? leader.players.Find(leader.player, ladders).rank.rank_level : 0;
    const S2C_PVPReadyFinishPlayerState model = PlainDuellist(BattlePlayerOf(leader, room));
    const int32_t fighters = Fighters(room.mode);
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
            duellist.is_leader = false;
            duellist.robot_level = std::min(1 + rank, quickest);
        }
        duellist.is_blue_team = seat < fighters / 2;
        duel.sites.push_back(duellist.session_id);
    }
    return duel;
}

constexpr RoomKind duels{
    .seats = SeatsOfDuel,
    .info = TellRoom<answer::PVP_UPDATE_ROOM_INFO, S2C_PVPRoomInfo>,
    .start =
        [](const GameService& service, const Room& room) {
            const S2C_StartBattleInfo start = StartOf(service, room);
            return Say(answer::PVP_START_BATTLE_INFO, {.battle_room_id = start.battle_room_id,
                                                       .ip_address = start.ip_address,
                                                       .port = start.port,
                                                       .mode = static_cast<int32_t>(room.mode),
                                                       .random_seed = room.random_seed});
        },
    .players = Duellists,
    .tell_players = TellPlayers<answer::PVP_READY_FINISH, S2C_PVPReadyFinishData>,
    .has_company = true,
};

Messages OpenDuel(const Asked& asked, const C2S_PVPCreatorRoom& wanted) {
    const auto mode = static_cast<GameMode>(wanted.mode);
    if (mode < GameMode::pvp_1v1 || mode > GameMode::angle_and_demon) return NoRoom();
    asked.service.rooms.Open(duels, mode, 1, asked.player);
    return {};  // its record leads him there
}
Messages InviteToDuel(const Asked& asked, const C2S_PVPInviteFriendJoinRoom& wanted) {
    const Room* room = RoomToShare(asked, wanted.pvp_room_id, wanted.friend_session_id);
    if (!room) return {};
    const Player self = asked.Self();
    asked.service.Tell(wanted.friend_session_id, Say(answer::PVP_INVITE_FRIEND_JOINROOM,
                                                     {.room_id = room->id,
                                                      .invate_session_id = self.id,
                                                      .invite_name = self.character.name,
                                                      .invite_image = self.character.image,
                                                      .ornament_map = WornBy(self),
                                                      .mode = static_cast<int32_t>(room->mode),
                                                      .peerage_info = self.character.peerage_info}));
    return {};
}
Messages SetReadyToDuel(const Asked& asked, const C2S_PVPPlayerReady& wanted) {
    return SetReady(asked, {.is_ready = wanted.is_ready});
}
Messages HandDuelOver(const Asked& asked, const C2S_PVPTransferRoomLeader& wanted) {
    return HandRoomOver(asked, {.player_id = wanted.new_leader_smid});
}

// ---- the ranks that duels lead to

// A full bar is a star, for which there is something, and enough of them lead to the next rank. Nobody falls
// below his star.
Messages Climb(const Asked& asked, bool is_won, S2C_PVPBattleResult& duel) {
    enum Reason : int32_t { victory = 1, victories_in_a_row = 2, defeat = 3 };
    constexpr int32_t for_victory = 24, for_row = 6, for_defeat = -12, least_row = 3;
    const S2C_UserResourcesVO for_star{.type = silver, .count = 300};
    const auto& ranks = asked.service.tables.Get<PVPLevelCampaignConfigVO>().pvp2_rank;
    Messages messages;
    asked.players.Change(asked.player, ladders, [&](Ladder& ladder, Player& player) {
        duel.pre_rank_level_info = ladder.rank;
        duel.pre_protect_point = ladder.points;
        ladder.in_a_row = is_won ? ladder.in_a_row + 1 : 0;
        duel.protect_point_add_types[is_won ? victory : defeat] = is_won ? for_victory : for_defeat;
        if (ladder.in_a_row >= least_row) duel.protect_point_add_types[victories_in_a_row] = for_row;
        for (const auto& [reason, points] : duel.protect_point_add_types) ladder.points += points;
        ladder.points = std::max(ladder.points, 0);
        const PvpRankV2* rank = RowAt(ranks, ladder.rank.rank_level);
        if (rank && ladder.points >= rank->win_max) {
            ladder.points = 0;
            ++ladder.rank.rank_star;
            duel.users_reward = {{.session_id = asked.player, .rank_point_resource = {for_star}}};
            messages = Players::Give(player, duel.users_reward[0].rank_point_resource, {});
            if (rank->rank_star > 0 && ladder.rank.rank_star > rank->rank_star)
                ladder.rank = {.rank_level = ladder.rank.rank_level + 1, .rank_star = 1};
        }
        duel.rank_level_info = ladder.rank;
        duel.protect_point = ladder.points;
        duel.keep_win_count = ladder.in_a_row;
    });
    return messages;
}

bool IsBlue(const S2C_PVPReadyFinishData& duel, int32_t player) {
    const auto self = std::ranges::find(duel.players, player, &S2C_PVPReadyFinishPlayerState::session_id);
    return self != duel.players.end() && self->is_blue_team;
}

// What players have said of the latest duels: whether they have won. Both sides can claim that.
struct DuelWords {
    struct Duel {
        std::string uid;
        std::map<int32_t, bool> has_won;                 // by player
        std::map<int32_t, S2C_PVPBattleResult> results;  // of those for whom it is decided
    };
    std::deque<Duel> latest;

    Duel& Of(const std::string& uid) {
        constexpr size_t remembered = 1000;
        const auto known = std::ranges::find(latest, uid, &Duel::uid);
        if (known != latest.end()) return *known;
        if (latest.size() >= remembered) latest.pop_front();
        return latest.emplace_back(Duel{.uid = uid});
    }
};

// Whoever says that he has lost is believed, and who has left says nothing. A victory has to wait for the
// word of the other side, as long as that is there and plays; when both claim it, nobody has won.
enum class Verdict : uint8_t { Open, Won, Lost, Disputed };
Verdict Judge(GameService& service, const S2C_PVPReadyFinishData& duel, const DuelWords::Duel& words,
              int32_t player) {
    const auto own = words.has_won.find(player);
    if (own == words.has_won.end() || !own->second) return Verdict::Lost;
    Verdict verdict = Verdict::Won;
    for (const S2C_PVPReadyFinishPlayerState& other : duel.players) {
        if (other.is_blue_team == IsBlue(duel, player)) continue;
        const auto word = words.has_won.find(other.session_id);
        if (word != words.has_won.end()) return word->second ? Verdict::Disputed : Verdict::Won;
        if (service.rooms.relay.Plays(other.session_id) && service.IsOnline(other.session_id))
            verdict = Verdict::Open;
    }
    return verdict;
}

// What it changes for him, once.
const S2C_PVPBattleResult& Conclude(const Asked& asked, const Room& room, DuelWords::Duel& words,
                                    Verdict verdict, Messages& messages) {
    const auto [result, is_new] = words.results.try_emplace(asked.player);
    if (!is_new) return result->second;
    result->second.is_rank = room.mode == GameMode::pvp_1v1_rank;
    if (verdict == Verdict::Disputed) {
        engine::LogWarning("both sides claim the duel ", room.battle_uid);
    } else if (result->second.is_rank) {
        Messages gained = Climb(asked, verdict == Verdict::Won, result->second);
        std::ranges::move(gained, std::back_inserter(messages));
    }
    return result->second;
}

Messages TakeDuel(const Asked& asked, const C2S_PVPBattleStatistics& told) {
    const Room* room = asked.service.rooms.Of(asked.player);
    Messages messages;
    if (room && asked.service.rooms.relay.Plays(asked.player)) {
        DuelWords::Duel& words = asked.service.Remember<DuelWords>().Of(room->battle_uid);
        const bool is_blue = IsBlue(room->players.Get<S2C_PVPReadyFinishData>(), asked.player);
        const bool has_won = words.has_won[asked.player] = told.is_blue_win_team == is_blue;
        if (!has_won) Conclude(asked, *room, words, Verdict::Lost, messages);
    }
    const Messages finished = FinishBattle(asked, false, 0);
    messages.insert(messages.end(), finished.begin(), finished.end());
    return messages;
}

Messages TellDuel(const Asked& asked) {
    const Room* room = asked.service.rooms.FoughtIn(asked.player);
    if (!room || !room->players) return NoRoom();
    const auto& duel = room->players.Get<S2C_PVPReadyFinishData>();
    DuelWords::Duel& words = asked.service.Remember<DuelWords>().Of(room->battle_uid);
    const Verdict verdict = room->Find(asked.player)->IsInBattle()
                                ? Verdict::Open
                                : Judge(asked.service, duel, words, asked.player);
    if (verdict == Verdict::Open) return {};  // clients ask again
    const bool is_won = verdict == Verdict::Won;
    Settled settled = Settle(asked, room->battle_uid, is_won, room_prize);
    S2C_GVEBattleResult report = ReportOf(asked, settled, room->battle_uid, 0);
    S2C_PVPBattleResult result = Conclude(asked, *room, words, verdict, settled.messages);
    result.is_blue_team_win = is_won == IsBlue(duel, asked.player);
    for (const S2C_PVPReadyFinishPlayerState& player : duel.players)
        (player.is_blue_team ? result.blue_players : result.red_players).push_back(player.session_id);
    result.mode = static_cast<int32_t>(room->mode);
    result.room_uuid = room->battle_uid;
    if (result.users_reward.empty()) result.users_reward.emplace_back();
    S2C_UserReward& reward = result.users_reward[0];
    reward.session_id = asked.player;
    reward.resources = settled.goods.resources;
    result.game_params = std::move(report.game_params);
    settled.messages.push_back(Say(answer::PVP_BATTLE_RESULT, result));
    return settled.messages;
}

constexpr ServerAnswer answers[] = {
    On<ask::PVP_CREATOR_ROOM, OpenDuel>(),
    On<ask::PVP_JOIN_ROOM,
       JoinRoom<duels, answer::PVP_JOIN_ROOM_FINISH, answer::JOIN_ROOM_RETURN_ERROR, C2S_PVPJoinRoom>>(),
    On<ask::PVP_INVITE_FRIEND_JOINROOM, InviteToDuel>(),
    On<ask::PVP_REFUSE_INVITE_JOINROOM,
       RefuseInvitation<answer::PVP_REFUSE_INVITE_JOINROOM, C2S_PVPRefuseInviteJoinRoom>>(),
    On<ask::PVP_PLAYER_READY, SetReadyToDuel>(),
    On<ask::PVP_TRANSFER_ROOM_LEADER, HandDuelOver>(),
    On<ask::PVP_KICK_PLAYER, KickFromRoom<answer::PVP_PLAYER_BE_KICKED, C2S_PVPKickPlayer>>(),
    On<ask::PVP_QUIT_ROOM, LeaveRoom<answer::PVP_QUIT_ROOM_FINISH>>(),
    On<ask::PVP_START_MATCHING, StartRoom>(),
    On<ask::PVP_READY_FINISH, EnterBattle>(),
    On<ask::PVP_BATTLE_RESULT, TakeDuel>(),
    On<ask::PVP_GET_BATTLE_RESULT, TellDuel>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature duels{.answers = answers};
}

}  // namespace game
