#include "tools/local_server/rooms/room_answers.h"

#include <utility>

#include "config/managers/battles/plain_player.h"
#include "config/managers/lookup.h"
#include "config/records/battle_levels.h"
#include "config/records/robots.h"
#include "engine/core/log.h"
#include "net/messages/battle.h"
#include "net/messages/endless_records.h"
#include "net/messages/rooms.h"
#include "net/messages/win_or_die.h"
#include "tools/local_server/battles/battle_log.h"
#include "tools/local_server/guilds/guilds.h"
#include "tools/local_server/heroes/battle_setup.h"
#include "tools/local_server/homes/homes.h"
#include "tools/local_server/mail/mailbox.h"
#include "tools/local_server/people.h"
#include "tools/local_server/ranks/best_runs.h"
#include "tools/local_server/rooms/refusals.h"
#include "tools/local_server/social/social.h"

namespace game {

Messages NoRoom() {
    return {Say(S2C_MESSAGE_TYPE::RECREATE_ROOM_ERROR)};
}

Refused WhyNot(RoomService::Entry entry) {
    switch (entry) {
        case RoomService::Entry::WrongPassword:
            return refused::WrongPassword;
        case RoomService::Entry::Full:
            return refused::RoomIsFull;
        case RoomService::Entry::Fighting:
            return refused::RoomIsFighting;
        case RoomService::Entry::PutOut:
            return refused::PutOutOfRoom;
        default:
            return refused::NoSuchRoom;
    }
}

std::vector<const Room*> RoomsThatWait(const GameService& service, const RoomKind& kind, int32_t level) {
    std::vector<const Room*> waiting;
    for (const auto& [id, room] : service.rooms.All()) {
        const bool is_wanted = room.kind == &kind && (level < 1 || room.level == level);
        if (is_wanted && !room.HasBattle() && room.HasPlace()) waiting.push_back(&room);
    }
    return waiting;
}

bool IsNewcomer(const Player& player) {
    constexpr int32_t experienced = 8;  // a level
    return player.character.level < experienced;
}

S2C_GuildInfo GuildInfoOf(const Asked& asked) {
    const Guilds all = asked.players.Find(guilds);
    const GuildRecord* own = all.Of(asked.player);
    return own ? own->info : S2C_GuildInfo();
}

S2C_LobbyRoomInfo ListedAs(const Asked& reader, const Room& room) {
    GameService& service = reader.service;
    S2C_LobbyRoomInfo info{
        .room_id = room.id,
        .room_name = room.name,
        .has_password = !room.password.empty(),
        .level = room.level,
        .player_count = static_cast<int32_t>(room.members.size()),
        .is_new_room = !IsNewcomer(reader.Self()) && IsNewcomer(service.For(room.leader).Self()),
        .call_time = room.call_time,
        .select_speed_up_arr = room.speed_up};
    for (const RoomMember& member : room.members) {
        if (member.is_company) {  // gives his place to whoever comes
            --info.player_count;
            continue;
        }
        const Player player = service.For(member.player).Self();
        info.members.push_back({.name = player.character.name,
                                .level = player.character.level,
                                .image = player.character.image,
                                .is_leader = member.player == room.leader,
                                .is_ready = member.is_ready,
                                .peerage_info = player.ShownPeerage(),
                                .ornament_map = WornWithCard(service.For(member.player))});
    }
    return info;
}

bool IsListed(const Asked& asked, const Room& room, int32_t list_type) {
    enum Type : int32_t { all = 0, calls = 1, of_guild = 2, with_friends = 3 };
    switch (list_type) {
        case calls:
            return room.call_time > 0;
        case of_guild: {
            const Guilds guilds_now = asked.players.Find(guilds);
            const GuildRecord* own = guilds_now.Of(asked.player);
            return own && own->Find(room.leader);
        }
        case with_friends:
            return std::ranges::any_of(
                room.members, [&](const RoomMember& member) { return AreFriends(asked, member.player); });
        default:
            return true;
    }
}

Messages StartRoom(const Asked& asked) {
    Room* room = asked.service.rooms.Of(asked.player);
    if (!room) return NoRoom();
    asked.service.rooms.Start(*room, asked.player);
    return {};
}

S2C_StartBattleInfo StartOf(const GameService& service, const Room& room) {
    return {.battle_room_id = room.id,
            .ip_address = service.rooms.ip_address,
            .port = service.rooms.port,
            .battle_level = room.level};
}

S2C_RoomPlayerState BattlePlayerOf(const Asked& asked, const Room& room) {
    const Player self = asked.Self();
    const auto& character = self.character;
    S2C_RoomPlayerState player = PlainPlayer(self.id, character.name, character.image, character.level);
    player.is_leader = self.id == room.leader;
    player.room_id = room.id;
    player.ornament_map = WornWithCard(asked);
    player.peerage_info = self.ShownPeerage();
    const S2C_GuildInfo guild = GuildInfoOf(asked);
    player.guild_id = guild.guild_id;
    player.guild_name = guild.guild_name;
    player.guild_icon = guild.icon;
    const BattleSetup setup = BattleSetup::Of(asked, room.mode, room.level);
    player.ban_pool_card_list = setup.bans;
    player.lineup_hero_info_map = setup.line_up;
    player.equip_combine_list = setup.formulas;
    player.formation_info.formation_info = setup.formations;
    player.total_quality = setup.total_quality;
    player.hero_soul_unblock = true;
    player.hero_soul_map = setup.souls;
    player.endless_talent_skill_map = setup.talents;
    player.skill_info = setup.skill;
    player.pet = setup.pet;
    player.equips = setup.pet_equips;
    player.map_skin = setup.map_skin;
    player.triggers = OrnamentTriggersOf(asked);
    for (const BattleSetup::Hero& hero : setup.heroes) player.gve_hero_list[hero.id] = hero.Info();
    return player;
}

namespace {

// A robot. Numbers count from 1, and higher ones are better.
S2C_RoomPlayerState RobotOf(const ServerTables& tables, int32_t number, const S2C_UserInfo& face,
                            int32_t battle_level) {
    const auto& robots = tables.Get<RobotConfigVO>();
    const GveBattleVO* level = tables.Get<GveBattleConfigVO>().level_info.Find(battle_level);
    const int32_t plan = FieldOf(level, &GveBattleVO::sub_scene_count) > 1 ? number : shared_field_robot;
    S2C_RoomPlayerState robot = PlainRobot(-number, face.name, plan, robots.gve_bot_config.Find(plan),
                                           robots.basic_cards, battle_level);
    robot.image = face.image;
    robot.level = face.level;
    return robot;
}

}  // namespace

S2C_ReadyFinishData PlayersOf(GameService& service, const Room& room, Fill fill) {
    S2C_ReadyFinishData all{.reandom_seed = room.random_seed,
                            .battle_level = room.level,
                            .battle_spped = service.rooms.relay.speed,
                            .gacha_num = 3,
                            .select_speed_up_arr = room.speed_up};
    int32_t robots = 0;
    for (const int32_t player : room.sites) {
        const RoomMember* member = room.Find(player);
        if (member && member->IsInBattle()) {
            all.players.push_back({BattlePlayerOf(service.For(player), room)});
        } else if (fill == Fill::Robots) {
            ++robots;
            const Player face =
                member ? service.For(player).Self() : People()[static_cast<size_t>(robots)].player;
            all.players.push_back({RobotOf(service.tables, robots, face.character, room.level)});
            // The room has shown him as one of his guild, whose members make each other stronger.
            if (member) all.players.back().player.guild_id = GuildInfoOf(service.For(player)).guild_id;
        }
    }
    for (const S2C_ReadyFinishPlayerState& player : all.players)
        all.sites.push_back(player.player.session_id);
    all.season_heroes = SeasonHeroesOf(all.players);
    return all;
}

Messages EnterBattle(const Asked& asked) {
    Room* room = asked.service.rooms.Of(asked.player);
    const RoomMember* self = room ? room->Find(asked.player) : nullptr;
    if (!self || !self->IsInBattle()) return NoRoom();
    asked.service.rooms.Enter(*room, asked.player);
    return {};
}

namespace {

// In which frame the battle has ended, for all who report its end: theirs come one after the other, and a
// moment after the end, as the last one falls first. For that moment a client's word counts.
int32_t EndFrameOf(const GameService& service, Room& room, int32_t player, int32_t told) {
    constexpr int32_t longest_delay = 300, longest_moment = 150;
    const int32_t now = service.rooms.relay.FrameOf(player);
    if (room.end_frame == 0 || now - room.end_frame > longest_delay) {
        const int64_t moment = int64_t{now} - told;
        room.end_frame = now;
        room.told_after = moment > 0 && moment < longest_moment ? static_cast<int32_t>(moment) : 0;
    }
    return room.end_frame - room.told_after;
}

LevelPace PaceIn(const Asked& asked, const Room& room) {
    return room.kind->pace ? room.kind->pace(asked.service, room) : LevelPace();
}

template <class Result>
void Correct(const Asked& asked, Room& room, Payload& told) {
    if (!told.Is<Result>()) return;
    Result result = told.Get<Result>();
    result.end_frame = EndFrameOf(asked.service, room, asked.player, result.end_frame);
    // His own battle may have gone on for some seconds since then.
    const int32_t now = asked.service.rooms.relay.FrameOf(asked.player);
    const LevelPace pace = PaceIn(asked, room);
    const bool can_win = pace.CanWin(now);
    if (!pace.CanReach(result.wave_index, now) || (result.is_win && !can_win)) {
        engine::LogWarning("player ", asked.player, " can't have reached wave ", result.wave_index,
                           " in frame ", now);
        result = {.end_frame = result.end_frame};
    }
    // The last boss, whose damage is counted, comes after the victory.
    if constexpr (requires { result.statistics; }) {
        if (!can_win) {
            for (auto [player, statistics] : result.statistics) statistics.final_damage = 0;
        }
    }
    told = std::move(result);
}

}  // namespace

Messages AnswerEnd(const Asked& asked, Messages (*answer)(const Asked& asked)) {
    RoomService& rooms = asked.service.rooms;
    Room* room = rooms.Of(asked.player);
    C2S_Message_VO seen = asked.message;
    if (room && rooms.relay.Plays(asked.player) && rooms.wants_time) {
        Correct<C2S_SendGVEBattleResult>(asked, *room, seen.data);
        Correct<C2S_SendEndlessGVEBattleResult>(asked, *room, seen.data);
        Correct<C2S_WinOrDieBattleResult>(asked, *room, seen.data);
    }
    Messages messages;
    asked.service.SaveTogether([&] {
        messages = answer({asked.service, asked.players, asked.connection, asked.player, seen});
    });
    return messages;
}

Settled SettleRoom(const Asked& asked, const Room& room, const RoomMember& self) {
    return room.kind->settle ? room.kind->settle(asked, room, self)
                             : Settle(asked, room.battle_uid, self.is_won, room_prize);
}

namespace {

// Keeps what a request tells of the player's battle.
Messages KeepResult(const Asked& asked, const Room& room, bool is_won, int32_t wave_index) {
    if (room.kind->meet) room.kind->meet(asked, room.level, wave_index + 1);
    if (room.kind->keep_run) room.kind->keep_run(asked, room, is_won);
    LogBattle(asked, room, is_won, PaceIn(asked, room).ToBeat(wave_index));
    return KeepBestRun(asked, room);
}

// As if he had told the same as his mate. Returns him as he is then.
RoomMember PayLike(const Asked& mate, const Room& room, const RoomMember& of_mate, RoomMember lost) {
    const Asked asked{mate.service, mate.players, 0, lost.player, mate.message};
    lost.is_paid = true;
    lost.is_won = of_mate.is_won;
    lost.wave_index = of_mate.wave_index;
    lost.last_frame = of_mate.last_frame;
    if (!room.referee) KeepResult(asked, room, lost.is_won, lost.wave_index);
    for (const Said& message : SettleRoom(asked, room, lost).messages)
        asked.service.Tell(lost.player, message);
    return lost;
}

}  // namespace

void PayLost(const Asked& asked, Room& room, const RoomMember& self) {
    const auto has_share = [&](const RoomMember& lost) { return 2 * lost.there_until >= self.last_frame; };
    for (RoomMember& member : room.members) {
        const bool is_lost = member.player != self.player && member.stage == RoomMember::Stage::Fighting &&
                             asked.service.rooms.IsLost(member.player);
        if (!is_lost || member.is_paid || !has_share(member)) continue;
        asked.service.WhenSaved([&member, paid = PayLike(asked, room, self, member)] { member = paid; });
    }
    for (const RoomMember& lost : room.dropped_out) {
        if (has_share(lost))
            WriteOfShare(asked.service.For(lost.player), room, PayLike(asked, room, self, lost));
    }
    asked.service.WhenSaved([&room] { room.dropped_out.clear(); });
}

namespace {

void Write(const Asked& asked, S2C_MailVO letter) {
    asked.players.Change(asked.player, mailbox,
                         [&](Mailbox& letters, Player&) { letters.Put(std::move(letter)); });
    asked.service.Tell(asked.player, NewMail());
}

}  // namespace

void WriteOfLostPlace(const Asked& asked, const Room& room) {
    Write(asked, {.mail_id = "lost-place-" + room.battle_uid,
                  .title = "BATTLE_GOES_ON_MAIL_TITLE",
                  .content = "BATTLE_GOES_ON_MAIL"});
}

void WriteOfShare(const Asked& asked, const Room& room, const RoomMember& self) {
    const Settled share = SettleRoom(asked, room, self);  // again, for the figures
    Goods all = share.goods;
    AddUp(all, {share.more.first_wave_resource, share.more.first_wave_item});
    AddUp(all, {share.more.first_damage_resource, share.more.first_damage_item});
    AddUp(all, {share.more.damage_resource, share.more.damage_item});
    AddUp(all, {share.more.offline_resource, share.more.offline_item});
    AddUp(all, {share.more.assist_resource, {}});
    if (all.resources.empty() && all.items.empty()) return;
    Write(asked, {.mail_id = "share-" + room.battle_uid,
                  .title = "BATTLE_SHARE_MAIL_TITLE",
                  .content = share.is_won ? "BATTLE_SHARE_MAIL_WON" : "BATTLE_SHARE_MAIL_OVER",
                  .resources = std::move(all.resources),
                  .item_rewards = std::move(all.items),
                  .is_show = true});
}

Messages FinishBattle(const Asked& asked, bool is_won, int32_t wave_index, RoomService::End end) {
    Messages messages;
    RoomService& rooms = asked.service.rooms;
    Room* room = rooms.Of(asked.player);
    const RoomMember* member = room ? room->Find(asked.player) : nullptr;
    if (room && room->referee) return LeaveBattle(asked);  // the referee knows the result
    const bool has_fought = member && member->stage == RoomMember::Stage::Fighting;
    if (has_fought && !member->is_paid) messages = KeepResult(asked, *room, is_won, wave_index);
    // At once: his client may not live to ask for the result.
    if (has_fought && !room->kind->pays_by_itself) {
        RoomMember self = *member;
        self.is_won = is_won;
        self.wave_index = wave_index;
        self.last_frame = rooms.relay.FrameOf(asked.player);
        const Messages paid = SettleRoom(asked, *room, self).messages;
        messages.insert(messages.end(), paid.begin(), paid.end());
        // Others may still win what one of them has lost.
        const bool do_others_fight = std::ranges::any_of(room->members, [&](const RoomMember& other) {
            return other.player != asked.player && other.IsInBattle() && !rooms.IsLost(other.player);
        });
        if (end == RoomService::End::Fought && (is_won || !do_others_fight)) PayLost(asked, *room, self);
    }
    // If it can't be saved, he still fights, and his client reports the end once more.
    asked.service.WhenSaved([&rooms, player = asked.player, end, is_won, wave_index] {
        rooms.Finish(player, end, is_won, wave_index);
    });
    messages.push_back(Say(S2C_MESSAGE_TYPE::BATTLE_FINISH_REPLY));
    return messages;
}
Messages QuitRoomAndBattle(const Asked& asked, int32_t wave_index) {
    Messages messages = FinishBattle(asked, false, wave_index, RoomService::End::Left);
    asked.service.WhenSaved(
        [&service = asked.service, player = asked.player] { service.rooms.Leave(player); });
    return messages;
}
Messages LeaveBattle(const Asked& asked) {
    asked.service.rooms.Finish(asked.player, RoomService::End::Left);
    return {Say(S2C_MESSAGE_TYPE::BATTLE_FINISH_REPLY)};
}

}  // namespace game
