#include "config/constants/privileges.h"
#include "config/constants/resources.h"
#include "config/managers/levels/gve_level_type.h"
#include "config/managers/levels/talent_effects.h"
#include "config/managers/lookup.h"
#include "config/records/battle_levels.h"
#include "config/records/campaign.h"
#include "net/messages/battle.h"
#include "net/messages/gve.h"
#include "net/messages/rooms.h"
#include "tools/local_server/collection/enemies_met.h"
#include "tools/local_server/energy/energy.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/gve/level_records.h"
#include "tools/local_server/gve/level_replays.h"
#include "tools/local_server/gve/refusals.h"
#include "tools/local_server/heroes/formations.h"
#include "tools/local_server/heroes/learning.h"
#include "tools/local_server/recharge/privileges.h"
#include "tools/local_server/rooms/invitations.h"
#include "tools/local_server/star_map/star_map.h"
#include "tools/local_server/system_settings.h"

// Levels in which players fight side by side. Robots take free seats.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// The number of seats, from the table that clients show it from, too.
int32_t Seats(const GameService& service, GameMode mode, int32_t id) {
    const int32_t fields = SeatsOf<GveBattleConfigVO>(service, mode, id);
    for (const LevelInfo& level : service.tables.Get<LevelCampaignConfigVO>().level_info) {
        if (level.level == id && fields > 0)
            return Is(&level, GVELevelType::SINGLE_PROLOGUE) ? 0 : level.room_player_num;
    }
    return fields;
}

// Only levels whose table says by how much.
bool CanSpeedUp(const GameService& service, int32_t id) {
    const GveBattleVO* level = service.tables.Get<GveBattleConfigVO>().level_info.Find(id);
    return level && level->wave_gap_seconds > 0 && level->move_speed_multiplier > 0;
}
Said TellGveRoom(GameService& service, const Room& room, int32_t reader) {
    auto info = RoomInfoOf<S2C_RoomInfo>(service, room, reader);
    for (S2C_RoomPlayerInfo& player : info.player_state_list)
        player.is_allow_speed_up = CanSpeedUp(service, room.level);
    return Say(answer::ROOM_INFO, info);
}

Goods GoodsOfReward(const LevelCampaignConfigVO& levels, const std::string& reward, int32_t times = 1) {
    const StageRewardInfo* row = levels.stage_reward_info.Find(reward);
    return row ? GoodsOf(row->resource_rewards, row->item_rewards, times) : Goods();
}

// The reward for a defeat: that of the last waves that the player has beaten.
Goods DefeatOf(const LevelCampaignConfigVO& levels, const StageReward& level, int32_t wave) {
    const std::string* furthest = nullptr;
    int32_t best = 0;
    for (const std::string& id : level.wave_show_id) {
        const StageRewardInfo* row = levels.stage_reward_info.Find(id);
        if (!row || id == level.reward_win_id || row->wave_max > wave || row->wave_max <= best) continue;
        furthest = &id;
        best = row->wave_max;
    }
    return furthest ? GoodsOfReward(levels, *furthest) : Goods();
}

// Gives the rewards of a battle. Without energy the player only gets experience.
Settled SettleGve(const Asked& asked, const Room& room, const RoomMember& self) {
    const auto& levels = asked.service.tables.Get<LevelCampaignConfigVO>();
    const StageReward* reward = levels.stage_map_reward_list.Find(room.level);
    if (!reward) return ToldByResult(Settle(asked, room.battle_uid, self.is_won, room_prize));
    const int32_t times = TimesOfRun(asked, room.battle_uid);
    Goods each = GoodsOfReward(levels, reward->reward_win_id, std::max(times, 1));
    if (times == 0) {
        each.items.clear();
        std::erase_if(each.resources,
                      [](const S2C_UserResourcesVO& one) { return one.type != Resource::experience; });
    }
    const LevelInfo* level = FirstWhere(levels.level_info, &LevelInfo::level, room.level);
    if (!Is(level, GVELevelType::WEEKCHALLENGE))
        each = LitStars::Of(asked).More(each, TalentEffects::more_rewards);
    const GoodsOfLevel goods{.each = std::move(each),
                             .first = GoodsOfReward(levels, reward->reward_first_win_id),
                             .defeat = DefeatOf(levels, *reward, self.wave_index)};
    const Lesson lesson(asked, int64_t{reward->hero_exp} * times);
    PaidRun run;
    Settled settled = SettleWith(asked, room.battle_uid, [&](Changes& all) {
        run = PayRun(asked, all, room.battle_uid, times, GoodsOfReward(levels, reward->reward_win_id));
        Settled own = SettleLevel(asked, all, room.battle_uid, self.is_won, goods, lesson);
        if (own.is_new && own.is_won) PayForVictory(asked, all, room.level, times);
        return own;
    });
    if (settled.is_new && settled.is_won) settled.messages.push_back(TellLevels(asked));
    settled.messages.insert(settled.messages.begin(), run.messages.begin(), run.messages.end());
    settled.more = std::move(run.once);
    settled.week_times = WeekTimes(asked);
    settled.time_away = asked.players.Find(asked.player, level_records).time_away;
    return ToldByResult(std::move(settled));
}

void KeepGveRun(const Asked& asked, const Room& room, bool is_won) {
    const Payload& told = asked.message.data;
    auto result =
        told.Is<C2S_SendGVEBattleResult>() ? told.Get<C2S_SendGVEBattleResult>() : C2S_SendGVEBattleResult();
    result.is_win = is_won;
    KeepRun(asked, room, result);
}

constexpr RoomKind gve{
    .seats = Seats,
    .info = TellGveRoom,
    .start = TellStart<answer::START_BATTLE_INFO>,
    .players = [](GameService& service, const Room& room) -> Payload {
        return PlayersOf(service, room, Fill::Robots);
    },
    .tell_players = TellPlayers<answer::READY_FINISH, S2C_ReadyFinishData>,
    .settle = SettleGve,
    .keep_run = KeepGveRun,
    .meet = MeetEnemies<GveBattleConfigVO>,
    .pace = PaceOf<GveBattleConfigVO>,
    .opens_next_level = true,
    .has_cards = true,
    .has_first_hero = true,
    .has_company = true,
};

Messages EndBattle(const Asked& asked) {
    const Room* room = asked.service.rooms.Of(asked.player);
    const RoomMember* self = room ? room->Find(asked.player) : nullptr;
    const Payload& told = asked.message.data;
    const bool fights = self && self->stage == RoomMember::Stage::Fighting;
    if (fights && room->kind == &gve && told.Is<C2S_SendGVEBattleResult>()) {
        KeepReplay(asked, *room, told.Get<C2S_SendGVEBattleResult>());
        LearnFormations(asked, told.Get<C2S_SendGVEBattleResult>());
    }
    return TakeResult<C2S_SendGVEBattleResult>(asked);
}

// A player who leaves has lost, but the waves that he has beaten count.
Messages LeaveLevel(const Asked& asked) {
    const Room* room = asked.service.rooms.Of(asked.player);
    const Payload& told = asked.message.data;
    const auto result =
        told.Is<C2S_SendGVEBattleResult>() ? told.Get<C2S_SendGVEBattleResult>() : C2S_SendGVEBattleResult();
    const bool fights = room && room->Find(asked.player)->stage == RoomMember::Stage::Fighting;
    if (fights && room->kind == &gve) LearnFormations(asked, result);
    return QuitRoomAndBattle(asked, result.wave_index);
}

Messages SpeedUp(const Asked& asked, const C2S_GVERoomSelectSpeedUp& wanted) {
    Room* room = asked.service.rooms.Of(asked.player);
    if (!room || room->leader != asked.player || room->HasBattle() || wanted.speed_up_arr.size() != 2 ||
        !CanSpeedUp(asked.service, room->level))
        return {Refuse(answer::GVE_ROOM_SELECT_SPEED_UP_ERROR, refused::NoSuchRoom)};
    room->speed_up = wanted.speed_up_arr;
    asked.service.rooms.TellAll(*room);
    return {};
}

// Chooses how many times a victory is rewarded. Everybody can choose 1, nobles and gods more.
Messages ChooseMultiple(const Asked& asked, const C2S_IntHolder& wanted) {
    const auto list = [&](SYSTEMCONFIG_ID id) -> const std::vector<int32_t>& {
        return FieldOf(Setting(asked.service.tables, id), &SystemVO::param);
    };
    const std::vector<int32_t>& levels = list(SYSTEMCONFIG_ID::MULTIPLE_REWARD_LEVEL);
    const std::vector<int32_t>& multiples = list(SYSTEMCONFIG_ID::MULTIPLE_REWARD_NUM);
    const Player self = asked.Self();
    const int32_t noble_level = self.character.peerage_info.peerage_level;
    bool is_open =
        wanted.int_value == 1 || wanted.int_value == GodPrivilege(asked, self, ForGods::reward_multiple);
    for (size_t i = 0; i < std::min(levels.size(), multiples.size()); ++i)
        is_open = is_open || (multiples[i] == wanted.int_value && levels[i] <= noble_level);
    if (!is_open) return {Refuse(answer::GVE_MULTIPLE_REWARD_NUM_CHANGE_ERROR, refused::NotNobleEnough)};
    asked.players.Change(asked.player, level_records,
                         [&](LevelRecords& records, Player&) { records.multiple = wanted.int_value; });
    return {Say(answer::GVE_MULTIPLE_REWARD_NUM_CHANGE, {.int_value = wanted.int_value})};
}

constexpr ServerAnswer answers[] = {
    On<ask::GVE_MULTIPLE_REWARD_NUM_CHANGE, ChooseMultiple>(),
    On<ask::CREATOR_ROOM, OpenRoom<gve, GameMode::gve, answer::CREATOR_ROOM, answer::CREATOR_ROOM_ERROR>>(),
    On<ask::JOIN_ROOM, JoinRoom<gve, answer::JOIN_ROOM_FINISH, answer::JOIN_ROOM_FAILED>>(),
    On<ask::GET_ROOM_LIST, ListRooms<gve, answer::GET_ROOM_LIST>>(),
    On<ask::FIND_ROOM, FindRoom<gve, answer::GET_ROOM_LIST, answer::GVE_JOIN_ROOM_ERROR>>(),
    On<ask::QUICK_JOIN_ROOM, JoinAnyRoom<gve, answer::ROOM_INFO_ERROR>>(),
    On<ask::INVITE_FRIEND_JOINROOM, InviteToRoom<answer::INVITE_FRIEND_JOINROOM, S2C_InviteFriendJoinRoom>>(),
    On<ask::MODIFY_GVE_ROOM_INFO,
       RenameRoom<answer::MODIFY_GVE_ROOM_INFO, answer::MODIFY_GVE_ROOM_INFO_ERROR>>(),
    On<ask::GVE_ROOM_SELECT_SPEED_UP, SpeedUp>(),
    On<ask::KICK_PLAYER, KickFromRoom<answer::PLAYER_BE_KICKED>>(),
    On<ask::QUIT_ROOM, LeaveRoom<gve, answer::QUIT_ROOM_FINISH>>(),
    On<ask::START_BATTLE, StartRoom>(),
    On<ask::READY_FINISH, EnterBattle>(),
    OnEnd<ask::BATTLE_RESULT, EndBattle>(),
    OnEnd<ask::QUIT_GAME, LeaveLevel>(),
    On<ask::GET_BATTLE_RESULT,
       TellResult<answer::GET_BATTLE_RESULT, S2C_GVEBattleResult, S2C_ReadyFinishData>>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature gve{.answers = answers, .after_login = NoteReturn, .tick = SeeWhoIsThere};
}

}  // namespace game
