#include <utility>

#include "config/managers/lookup.h"
#include "config/records/battle_levels.h"
#include "config/records/endless.h"
#include "net/messages/battle_records.h"
#include "net/messages/endless.h"
#include "net/messages/heroes.h"
#include "tools/local_server/alchemy/alchemy.h"
#include "tools/local_server/collection/enemies_met.h"
#include "tools/local_server/endless/abyss.h"
#include "tools/local_server/endless/refusals.h"
#include "tools/local_server/heroes/battle_setup.h"
#include "tools/local_server/homes/homes.h"
#include "tools/local_server/rooms/invitations.h"
#include "tools/local_server/rooms/room_answers.h"

// Battles without an end, which bring alchemy pieces.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

using Keys = tolvi::OrderedMap<int32_t, S2C_EndlessGVERoomKeyInfo>;

// The keys with which the room was opened. They are a part of the record that it keeps.
const Keys& KeysOf(const Room& room) {
    return room.own.Get<S2C_EndlessGVERoomInfo>().index_to_key_info;
}

// The leader's key, with the burdens that it puts on all players.
Keys KeysInUse(const Asked& leader, int32_t level) {
    constexpr int32_t no_key = -1, first = 1;
    const int32_t id = KeyInUse(leader, level);
    Keys keys;
    if (id == no_key) return keys;
    const auto& table = leader.service.tables.Get<EndlessLevelCampaignConfigVO>();
    const auto* burdens =
        FirstWhere(table.key_attribute_random_pool, &EndlessKeyAttributeRandomPool::item_key_id, id);
    keys[first] = {.session_id = leader.player,
                   .goods_id = id,
                   .burden_entry_ids = FieldOf(burdens, &EndlessKeyAttributeRandomPool::key_debuff_pool)};
    return keys;
}

// All players share one field, so the table's number of players counts.
int32_t Seats(const GameService& service, GameMode, int32_t id) {
    const EndlessBattleVO* level = service.tables.Get<EndlessBattleConfigVO>().level_info.Find(id);
    return FieldOf(level, &EndlessBattleVO::room_player_num);
}

// Only levels whose table says by how much.
bool CanSpeedUp(const GameService& service, int32_t id) {
    const EndlessBattleVO* level = service.tables.Get<EndlessBattleConfigVO>().level_info.Find(id);
    return level && level->wave_gap_seconds > 0 && level->move_speed_multiplier > 0;
}

Said TellEndlessRoom(GameService& service, const Room& room, int32_t reader) {
    auto info = RoomInfoOf<S2C_EndlessGVERoomInfo>(service, room, reader);
    info.index_to_key_info = KeysOf(room);
    for (S2C_RoomPlayerInfo& player : info.player_state_list)
        player.is_allow_speed_up = CanSpeedUp(service, room.level);
    return Say(answer::ENDLESS_GVE_ROOM_INFO, info);
}

Payload PlayersOfEndless(GameService& service, const Room& room) {
    S2C_ReadyFinishData all = PlayersOf(service, room, Fill::Nobody);
    tolvi::OrderedMap<int32_t, S2C_AlchemyBattleInfo> alchemy;
    for (const int32_t player : all.sites) {
        const S2C_EGVEAlchemyInfo own = AlchemyOf(service.For(player));
        alchemy[player] = {.level = own.alchemy_level, .id_to_times = own.alchemy_map};
    }
    return S2C_EndlessGVEReadyFinishData{.random_seed = all.reandom_seed,
                                         .battle_level = all.battle_level,
                                         .battle_speed = all.battle_spped,
                                         .players = std::move(all.players),
                                         .gacha_num = all.gacha_num,
                                         .sites = std::move(all.sites),
                                         .season_heroes = std::move(all.season_heroes),
                                         .alchemy_infos = std::move(alchemy),
                                         .index_to_key_info = KeysOf(room),
                                         .select_speed_up_arr = std::move(all.select_speed_up_arr)};
}

// Adds the pieces that he has found.
void TakePieces(const Asked& asked, const Room&, bool) {
    const Payload& told = asked.message.data;
    if (!told.Is<C2S_SendEndlessGVEBattleResult>()) return;
    const auto& result = told.Get<C2S_SendEndlessGVEBattleResult>();
    if (const C2S_IntMap* pieces = result.alchemy_obtain_infos.Find(asked.player))
        LearnAlchemy(asked, pieces->map);
}

constexpr RoomKind endless{
    .seats = Seats,
    .info = TellEndlessRoom,
    .start = TellStart<answer::ENDLESS_START_BATTLE_INFO>,
    .players = PlayersOfEndless,
    .tell_players = TellPlayers<answer::ENDLESS_READY_FINISH, S2C_EndlessGVEReadyFinishData>,
    .settle = SettleAbyss,
    .keep_run = TakePieces,
    .meet = MeetEnemies<EndlessBattleConfigVO>,
    .pace = PaceOf<EndlessBattleConfigVO>,
    .has_cards = true,
};

Messages OpenEndless(const Asked& asked, const C2S_CreatorRoom& wanted) {
    const S2C_EndlessGVERoomInfo own{.index_to_key_info = KeysInUse(asked, wanted.level)};
    const Room* room = asked.service.rooms.Open(endless, GameMode::endless, wanted.level, asked.player,
                                                wanted.pass_word, own);
    if (!room) return {Refuse(answer::ENDLESS_GVE_CREATE_ROOM_ERROR, WhyNotOpen(wanted.pass_word))};
    return {Say(answer::ENDLESS_GVE_CREATE_ROOM, {.room_id = room->id})};
}

S2C_LobbyEGVERoomInfo ListedWithKeys(const Asked& reader, const Room& room) {
    S2C_LobbyRoomInfo listed = ListedAs(reader, room);
    return {.room_id = listed.room_id,
            .room_name = std::move(listed.room_name),
            .has_password = listed.has_password,
            .level = listed.level,
            .player_count = listed.player_count,
            .members = std::move(listed.members),
            .is_new_room = listed.is_new_room,
            .call_time = listed.call_time,
            .index_to_key_info = KeysOf(room),
            .select_speed_up_arr = std::move(listed.select_speed_up_arr)};
}

// The endless lobby has no list of all rooms, so type 1 lists those that wait.
Messages ListEndless(const Asked& asked, const C2S_GetRoomList& wanted) {
    constexpr int32_t calls = 1;
    S2C_GetEGveRoomList list{.list_type = wanted.list_type};
    for (const Room* room : RoomsThatWait(asked.service, endless, wanted.level)) {
        if (wanted.list_type == calls || IsListed(asked, *room, wanted.list_type))
            list.room_list.push_back(ListedWithKeys(asked, *room));
    }
    return {Say(answer::ENDLESS_GVE_GET_ROOM_LIST, list)};
}
// Answers with a list of that room, which is empty if the room no longer exists.
Messages FindEndless(const Asked& asked, const C2S_FindRoom& wanted) {
    const auto& rooms = asked.service.rooms.All();
    const auto found = rooms.find(wanted.room_id);
    S2C_GetEGveRoomList list;
    if (found != rooms.end() && found->second.kind == &endless)
        list.room_list.push_back(ListedWithKeys(asked, found->second));
    return {Say(answer::ENDLESS_GVE_FIND_ROOM, list)};
}

Messages SpeedUp(const Asked& asked, const C2S_EndlessGVERoomSelectSpeedUp& wanted) {
    Room* room = asked.service.rooms.Of(asked.player);
    const bool may = room && room->kind == &endless && room->leader == asked.player && !room->HasBattle();
    if (!may || wanted.speed_up_arr.size() != 2 || !CanSpeedUp(asked.service, room->level))
        return {Refuse(answer::ENDLESS_GVE_ROOM_SELECT_SPEED_UP_ERROR, refused::NoSuchPace)};
    room->speed_up = wanted.speed_up_arr;
    asked.service.rooms.TellAll(*room);
    return {};
}

Messages TakeEndless(const Asked& asked, const C2S_SendEndlessGVEBattleResult& result) {
    return FinishBattle(asked, result.is_win, result.wave_index);
}
Messages LeaveEndless(const Asked& asked, const C2S_SendEndlessGVEBattleResult& result) {
    return QuitRoomAndBattle(asked, result.wave_index);
}

Messages PreparePractice(const Asked& asked) {
    const BattleSetup setup = BattleSetup::Of(asked, GameMode::endless);
    S2C_EndlessCarryDataInfo start{.total_quality = setup.total_quality,
                                   .hero_soul_unblock = true,
                                   .triggers = OrnamentTriggersOf(asked),
                                   .equips = setup.pet_equips,
                                   .endless_talent_skill = setup.talents,
                                   .equip_combine_info = setup.formulas,
                                   .hero_soul_map = setup.souls};
    for (const BattleSetup::Hero& hero : setup.heroes) start.gve_hero_list[hero.id] = hero.Info();
    return {Say(answer::ENDLESS_START_MQ_CHECK, start)};
}

constexpr ServerAnswer answers[] = {
    On<ask::ENDLESS_START_MQ_CHECK, PreparePractice>(),
    On<ask::ENDLESS_GVE_CREATE_ROOM, OpenEndless>(),
    On<ask::ENDLESS_GVE_GET_ROOM_LIST, ListEndless>(),
    On<ask::ENDLESS_GVE_FIND_ROOM, FindEndless>(),
    On<ask::ENDLESS_GVE_QUICK_JOIN_ROOM, JoinAnyRoom<endless, answer::ENDLESS_GVE_QUICK_JOIN_ROOM_ERROR>>(),
    On<ask::ENDLESS_GVE_MODIFY_ROOM_INFO,
       RenameRoom<answer::ENDLESS_GVE_MODIFY_ROOM_INFO, answer::ENDLESS_GVE_MODIFY_ROOM_INFO_ERROR>>(),
    On<ask::ENDLESS_GVE_ROOM_SELECT_SPEED_UP, SpeedUp>(),
    On<ask::ENDLESS_GVE_REFUSE_ROOM_INVITATION,
       RefuseInvitation<answer::ENDLESS_GVE_REFUSE_ROOM_INVITATION>>(),
    On<ask::ENDLESS_GVE_JOIN_ROOM,
       JoinRoom<endless, answer::ENDLESS_GVE_JOIN_ROOM_FINISH, answer::ENDLESS_GVE_JOIN_ROOM_ERROR>>(),
    On<ask::ENDLESS_GVE_INVITE_FRIEND_JOIN_ROOM,
       InviteToRoom<answer::ENDLESS_GVE_INVITE_FRIEND_JOIN_ROOM, S2C_EndlessGVEInviteFriendJoinRoom>>(),
    On<ask::ENDLESS_GVE_KICK_PLAYER, KickFromRoom<answer::ENDLESS_GVE_PLAYER_BE_KICKED>>(),
    On<ask::ENDLESS_GVE_QUIT_ROOM, LeaveRoom<endless, answer::ENDLESS_GVE_QUIT_ROOM_FINISH>>(),
    On<ask::ENDLESS_START_BATTLE, StartRoom>(),
    On<ask::ENDLESS_READY_FINISH, EnterBattle>(),
    OnEnd<ask::ENDLESS_GVE_BATTLE_RESULT, TakeEndless>(),
    OnEnd<ask::ENDLESS_QUIT_BATTLE, LeaveEndless>(),
    On<ask::ENDLESS_GVE_BATTLE_REPORT,
       TellResult<answer::ENDLESS_GVE_BATTLE_REPORT, S2C_EndlessGVEBattleReport,
                  S2C_EndlessGVEReadyFinishData>>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature endless{.answers = answers};
}

}  // namespace game
