#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

#include "base/serialization/byte_buf.h"
#include "base/utils.h"
#include "config/managers/lookup.h"
#include "config/records/battle_levels.h"
#include "engine/core/error.h"
#include "net/messages/battle_records.h"
#include "net/messages/guild_records.h"
#include "net/messages/rooms_records.h"
#include "net/messages/shared_records.h"
#include "tools/local_server/battles/fought_battles.h"
#include "tools/local_server/battles/level_pace.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/ornaments/ornaments.h"
#include "tools/local_server/preparation/preparation.h"
#include "tools/local_server/recharge/stakes.h"
#include "tools/local_server/rooms/refusals.h"
#include "tools/local_server/rooms/rooms.h"
#include "tools/local_server/social/presence.h"

// Building blocks for the answers of all modes with rooms. Each mode names its messages and records;
// gve/gve_feature.cpp is a complete example.
namespace game {

inline constexpr Prize room_prize{.experience = 60, .silver = 200};

// The answer to a player without a room, which leads him back into the hall.
Messages NoRoom();
Refused WhyNot(RoomService::Entry entry);

// ---- meeting

// The password in a request. Modes have two names for this field, or none.
template <class Wanted>
std::string PasswordOf(const Wanted& wanted) {
    if constexpr (requires { wanted.pass_word; }) {
        return wanted.pass_word;
    } else if constexpr (requires { wanted.password; }) {
        return wanted.password;
    } else {
        return {};
    }
}

// The reason why RoomService::Open has returned null.
inline Refused WhyNotOpen(const std::string& password) {
    return password.size() > RoomService::longest_password ? refused::TextTooLong : refused::NoSuchLevel;
}

template <const RoomKind& kind, GameMode mode, auto opened, auto refused, class Wanted = C2S_CreatorRoom>
Messages OpenRoom(const Asked& asked, const Wanted& wanted) {
    const Room* room = asked.service.rooms.Open(kind, mode, wanted.level, asked.player, PasswordOf(wanted));
    if (!room) return {Refuse(refused, WhyNotOpen(PasswordOf(wanted)))};
    return {Say(opened, {.room_id = room->id})};
}

template <const RoomKind& kind, auto joined, auto refused, class Wanted = C2S_JoinRoom>
Messages JoinRoom(const Asked& asked, const Wanted& wanted) {
    const RoomService::Entry entry =
        asked.service.rooms.Join(kind, wanted.room_id, asked.player, PasswordOf(wanted));
    if (entry != RoomService::Entry::Open) return {Refuse(refused, WhyNot(entry))};
    return {Say(joined)};
}

// Clients send this also when a player leaves the lobby of a mode: his place in a room of another one stays.
template <const RoomKind& kind, auto left>
Messages LeaveRoom(const Asked& asked) {
    const Room* room = asked.service.rooms.Of(asked.player);
    if (room && room->kind == &kind) asked.service.rooms.Leave(asked.player);
    return {Say(left)};
}

template <auto kicked, class Wanted = C2S_KickPlayer>
Messages KickFromRoom(const Asked& asked, const Wanted& wanted) {
    int32_t player = 0;
    if constexpr (requires { wanted.player_id; }) {
        player = wanted.player_id;
    } else {
        player = wanted.kick_player_smid;
    }
    if (asked.service.rooms.Kick(asked.player, player)) asked.service.Tell(player, Say(kicked));
    return {};
}

template <auto changed, auto refused>
Messages RenameRoom(const Asked& asked, const C2S_ModifyGVERoomInfo& wanted) {
    const auto password = wanted.password_modifyed ? std::optional(wanted.password) : std::nullopt;
    const Refused why_not = asked.service.rooms.Rename(asked.player, wanted.name, password);
    if (why_not != Refused::No) return {Refuse(refused, why_not)};
    return {Say(changed)};
}

Messages SetReady(const Asked& asked, const C2S_PlayerReady& wanted);
Messages HandRoomOver(const Asked& asked, const C2S_TransferRoomLeader& wanted);

// ---- rooms of others

// The rooms of a level that wait for more players; with a level below 1 those of all levels.
std::vector<const Room*> RoomsThatWait(const GameService& service, const RoomKind& kind, int32_t level);
// The room's entry in the list, as this player sees it.
S2C_LobbyRoomInfo ListedAs(const Asked& reader, const Room& room);

// Whether the room belongs into this type of list: all rooms, or those that call others, of the player's
// guild, or with friends.
bool IsListed(const Asked& asked, const Room& room, int32_t list_type);

template <const RoomKind& kind, auto reply, class List = S2C_GetGveRoomList>
Messages ListRooms(const Asked& asked, const C2S_GetRoomList& wanted) {
    List list;
    if constexpr (requires { list.list_type; }) list.list_type = wanted.list_type;
    for (const Room* room : RoomsThatWait(asked.service, kind, wanted.level)) {
        if (IsListed(asked, *room, wanted.list_type)) list.room_list.push_back(ListedAs(asked, *room));
    }
    return {Say(reply, list)};
}
// Answers with a list of that room only.
template <const RoomKind& kind, auto reply, auto refused, class List = S2C_GetGveRoomList>
Messages FindRoom(const Asked& asked, const C2S_FindRoom& wanted) {
    const auto& rooms = asked.service.rooms.All();
    const auto found = rooms.find(wanted.room_id);
    if (found == rooms.end() || found->second.kind != &kind) return {Refuse(refused, refused::NoSuchRoom)};
    return {Say(reply, List{.room_list = {ListedAs(asked, found->second)}})};
}
// Joins the fullest room without a password.
template <const RoomKind& kind, auto refused>
Messages JoinAnyRoom(const Asked& asked, const C2S_QuickJoinRoom& wanted) {
    std::vector<const Room*> rooms = RoomsThatWait(asked.service, kind, wanted.level);
    std::erase_if(rooms, [&](const Room* room) {
        return !room->password.empty() || room->put_out.contains(asked.player);
    });
    const auto fullest =
        std::ranges::max_element(rooms, {}, [](const Room* room) { return room->members.size(); });
    if (fullest == rooms.end()) return {Refuse(refused, refused::NobodyWaits)};
    asked.service.rooms.Join(kind, (*fullest)->id, asked.player);
    return {};
}

// Whether the player is new to the game. Others are rewarded for joining his room.
bool IsNewcomer(const Player& player);
// The player's guild; an empty record without one.
S2C_GuildInfo GuildInfoOf(const Asked& asked);
// A member of the room, in the record that the mode uses.
template <class Info>
Info MemberOf(GameService& service, const Room& room, const RoomMember& member) {
    const Player player = service.For(member.player).Self();
    Info info{.session_id = member.player, .name = player.character.name, .image = player.character.image};
    const bool fights_alone = service.Remember<OwnBattles>().fighters.contains(member.player);
    info.is_ready = member.CanBegin() && !fights_alone;
    info.peerage_info = player.ShownPeerage();
    if constexpr (requires { info.is_leader; }) info.is_leader = member.player == room.leader;
    if constexpr (requires { info.level; }) info.level = player.character.level;
    info.ornament_map = WornWithCard(service.For(member.player));
    info.pet = {.pet_id = PresetInUse(service.For(member.player), room.mode, PRESET_TYPE::PET_SKIN)};
    if constexpr (requires { info.is_new; }) info.is_new = IsNewcomer(player);
    if constexpr (requires { info.guild_id; }) {
        const S2C_GuildInfo guild = GuildInfoOf(service.For(member.player));
        info.guild_id = guild.guild_id;
        info.guild_name = guild.guild_name;
    }
    if constexpr (requires { info.vip_types; }) info.vip_types = CardKindsOf(service.For(member.player));
    if constexpr (requires { info.skill_info; })
        info.skill_info = SkillInUse(service.For(member.player), room.mode);
    return info;
}
// The room, in the record that the mode uses.
template <class Info>
Info RoomInfoOf(GameService& service, const Room& room, int32_t reader) {
    Info info{.room_id = room.id, .room_leader_session_id = room.leader};
    info.sites = room.sites;
    const auto list = [&](auto& members) {
        using Member = typename std::remove_reference_t<decltype(members)>::value_type;
        for (const RoomMember& member : room.members)
            members.push_back(MemberOf<Member>(service, room, member));
    };
    if constexpr (requires { info.players; }) {
        list(info.players);
    } else {
        list(info.player_state_list);
    }
    if constexpr (requires { info.level; }) info.level = room.level;
    if constexpr (requires { info.room_name; }) info.room_name = room.name;
    if constexpr (requires { info.is_new_room; })
        info.is_new_room = IsNewcomer(service.For(room.leader).Self());
    if constexpr (requires { info.mode; }) info.mode = static_cast<int32_t>(room.mode);
    if constexpr (requires { info.select_speed_up_arr; }) info.select_speed_up_arr = room.speed_up;
    if constexpr (requires { info.max_player_count; })
        info.max_player_count = static_cast<int32_t>(room.sites.size());
    if constexpr (requires { info.pwd; }) {
        info.has_password = !room.password.empty();
        if (reader == room.leader) info.pwd = room.password;
    }
    return info;
}
// For RoomKind::info.
template <auto reply, class Info>
Said TellRoom(GameService& service, const Room& room, int32_t reader) {
    return Say(reply, RoomInfoOf<Info>(service, room, reader));
}

// ---- its battle begins

// For RoomKind::seats: one seat for each part of the field, as the mode's table says.
template <class Table>
int32_t SeatsOf(const GameService& service, GameMode, int32_t level) {
    const auto* row = service.tables.Get<Table>().level_info.Find(level);
    return row ? std::max(row->sub_scene_count, 1) : 0;
}

Messages StartRoom(const Asked& asked);

S2C_StartBattleInfo StartOf(const GameService& service, const Room& room);
// For RoomKind::start.
template <auto reply>
Said TellStart(const GameService& service, const Room& room, int32_t) {
    return Say(reply, StartOf(service, room));
}

// A player in the record with which battles begin, with all of his heroes.
S2C_RoomPlayerState BattlePlayerOf(const Asked& asked, const Room& room);
// Who fights on free seats.
enum class Fill : uint8_t { Nobody, Robots };
S2C_ReadyFinishData PlayersOf(GameService& service, const Room& room, Fill fill);

template <class Record>
S2C_GzipCompressedData Packed(const Record& record) {
    tolvi::ByteBuf bytes(record.bit_length());
    record.write(bytes);
    const engine::Bytes content = bytes.GetSafeBytes();
    return {.length = static_cast<int32_t>(content.size()), .data = tolvi::Utils::ByteArrayToGZip(content)};
}
// Empty if the data is broken, or another version has saved it, with other fields.
template <class Record>
std::optional<Record> Unpacked(const S2C_GzipCompressedData& packed) {
    const auto content = tolvi::Utils::GZipToByteArray(packed.data);
    if (!content) return std::nullopt;
    tolvi::ByteBuf bytes(*content, tolvi::ByteBuf::Content::Borrowed);
    Record record;
    try {
        record.read(bytes);
    } catch (const engine::Error&) {
        return std::nullopt;
    }
    return record;
}
// For RoomKind::tell_players.
template <auto reply, class Players>
Said TellPlayers(const Payload& players, int32_t, S2C_FrameSupplement played) {
    Players all = players.Get<Players>();
    all.all_frame = std::move(played.frames);
    all.current_frame = played.current_frame;
    return Say(reply, Packed(all));
}
// Whether he may hear all that was played once more: that takes long while others fight. Clients ask again.
bool MayCatchUp(GameService& service, int32_t player);
// Answers a client that has loaded the battle and asks for its players.
Messages EnterBattle(const Asked& asked);

// ---- its end

// For RoomKind::pace.
template <class Table>
LevelPace PaceOf(const GameService& service, const Room& room) {
    const auto* row = service.tables.Get<Table>().level_info.Find(room.level);
    const auto waves = row ? service.tables.Waves(row->spawns_path) : nullptr;
    if (!waves) return {};
    LevelPace::Choices choices;
    if constexpr (requires { row->wave_gap_seconds; }) {
        if (ItemAt(room.speed_up, 0) == 1) choices.speed_up.wave_gap = row->wave_gap_seconds;
        if (ItemAt(room.speed_up, 1) == 1) choices.speed_up.interval = row->interval_multiplier;
    }
    if constexpr (requires { row->skip_wave; }) {
        for (const int32_t wave : row->skip_wave) {
            const auto* offer = service.tables.Get<Table>().skip_wave.Find(std::to_string(room.level) + "_" +
                                                                           std::to_string(wave));
            for (const int32_t skipped : FieldOf(offer, &SkipWaveInfo::skip_wave_list))
                choices.skips[wave] = std::max(choices.skips[wave], skipped);
        }
    }
    return {*waves, row->ready_time, choices};
}

// Gives a member what his battle brings, once. Asked again, it tells the same.
Settled SettleRoom(const Asked& asked, const Room& room, const RoomMember& self);
// Called when a battle has ended for a member. Whoever has lost his connection after half of it is paid like
// him.
void PayLost(const Asked& asked, Room& room, const RoomMember& self);
// A letter to who has lost his place in a battle that the others go on with.
void WriteOfLostPlace(const Asked& asked, const Room& room);
// A letter to who has been paid so, and wasn't back in time to see how the battle ends.
void WriteOfShare(const Asked& asked, const Room& room, const RoomMember& self);
Messages FinishBattle(const Asked& asked, bool is_won, int32_t wave_index,
                      RoomService::End end = RoomService::End::Fought);
Messages LeaveBattle(const Asked& asked);
// For modes in which a player who gives up also leaves the room. Counts as a defeat in this wave.
Messages QuitRoomAndBattle(const Asked& asked, int32_t wave_index);

template <class Result>
Messages TakeResult(const Asked& asked) {
    const Payload& told = asked.message.data;
    if (!told.Is<Result>()) return LeaveBattle(asked);
    return FinishBattle(asked, told.Get<Result>().is_win, told.Get<Result>().wave_index);
}

// Answers with the fields that all results have. `Players` is the record with which the battle began.
template <auto reply, class Result, class Players>
Messages TellResult(const Asked& asked) {
    const Room* room = asked.service.rooms.FoughtIn(asked.player);
    if (!room || !room->players.Is<Players>()) return NoRoom();
    const RoomMember& self = *room->Find(asked.player);
    if (self.IsInBattle()) return {};  // the end was lost on the way, and will be sent again
    Settled settled = SettleRoom(asked, *room, self);
    S2C_GVEBattleResult report = ReportOf(asked, settled, room->battle_uid, self.wave_index);
    Result result;
    result.room_uuid = room->battle_uid;
    result.game_params = report.game_params;
    if constexpr (requires { result.users_reward; }) result.users_reward = std::move(report.users_reward);
    if constexpr (requires { result.exp; }) result.exp = report.exp;
    if constexpr (requires { result.hero_level_up_info; })
        result.hero_level_up_info = std::move(report.hero_level_up_info);
    if constexpr (requires { result.offline_sum_time; }) {
        result.offline_sum_time = settled.time_away;
        result.week_challenge_times = settled.week_times;
    }
    if constexpr (requires { result.wave_index; }) {
        result.is_win = report.is_win;
        result.wave_index = report.wave_index;
        result.level = room->level;
        result.players = room->players.Get<Players>().sites;
    }
    settled.messages.push_back(Say(reply, result));
    return settled.messages;
}

}  // namespace game
