#include "tools/local_server/raids/raid_battles.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "base/serialization/own_records.h"
#include "battle/local_server/raid_ready.h"
#include "battle/raid/raid_records.h"
#include "battle/robots/robot_players.h"
#include "battle/tutorials/battle_tutorial_manager.h"
#include "config/managers/battles/plain_player.h"
#include "config/managers/levels/raid_rules.h"
#include "config/managers/lookup.h"
#include "config/records/raid.h"
#include "config/records/robots.h"
#include "net/messages/raid.h"
#include "tools/local_server/people.h"
#include "tools/local_server/raids/raid_fight.h"
#include "tools/local_server/raids/raid_results.h"
#include "tools/local_server/rooms/room_answers.h"

namespace game::RaidBattles {

namespace {

// The records of all rooms with which a raid begins.
struct RoomsOfRaid {
    std::vector<S2C_RaidReadyFinish> rooms;

    static const tolvi::RecordType Type;
};
RECORD(RoomsOfRaid, rooms);

// The phase that begins with this battle; null if none does.
const RaidPhases* PhaseOf(const GameService& service, int32_t battle_level) {
    return PhaseWith(service.tables.Get<RaidConfigVO>(), battle_level);
}

// A robot for a seat, which its id is made of. Its name and portrait are those of a sample player, so only
// the id shows that it's a robot.
S2C_RaidReadyFinishPlayer RobotOn(const GameService& service, int32_t seat, const S2C_UserInfo& face) {
    const int32_t id = first_companion + seat, level = RaidRobotLevel(id);
    const auto& robots = service.tables.Get<RobotConfigVO>();
    S2C_RoomPlayerState robot =
        PlainRobot(id, face.name, level, robots.gve_bot_config.Find(level), robots.basic_cards);
    robot.image = face.image;
    robot.level = face.level;
    return RaiderOf(robot);
}

// Sample players who aren't in the room, to lend robots their names and portraits.
std::vector<const Player*> FacesFor(const Room& room) {
    std::vector<const Player*> faces;
    for (const Person& person : People()) {
        if (!room.Find(person.player.id)) faces.push_back(&person.player);
    }
    return faces;
}

}  // namespace

int32_t Seats(const GameService& service, GameMode, int32_t level) {
    const RaidPhases* phase = PhaseOf(service, level);
    return phase ? static_cast<int32_t>(phase->number.size()) * seats_of_room : 0;
}

Said Start(const GameService& service, const Room& room, int32_t reader) {
    const RaidPhases* phase = PhaseOf(service, room.level);
    return Say(S2C_MESSAGE_TYPE::RAID_START_BATTLE, {.room_id = room.NumberOfBattle(reader),
                                                     .phase = FieldOf(phase, &RaidPhases::phase),
                                                     .room_index = room.BattleOf(reader),
                                                     .ip_address = service.rooms.ip_address,
                                                     .port = service.rooms.port,
                                                     .level = FieldOf(phase, &RaidPhases::level),
                                                     .difficulty = FieldOf(phase, &RaidPhases::difficulty)});
}

Payload PlayersOf(GameService& service, const Room& room) {
    const RaidPhases* phase = PhaseOf(service, room.level);
    const std::vector<const Player*> faces = FacesFor(room);
    S2C_RaidReadyFinish common{.random_seed = room.random_seed,
                               .phase = FieldOf(phase, &RaidPhases::phase),
                               .lobby_room_id = room.id,
                               .level = FieldOf(phase, &RaidPhases::level),
                               .difficulty = FieldOf(phase, &RaidPhases::difficulty)};
    common.room_states.assign(static_cast<size_t>(room.BattleCount()),
                              static_cast<int32_t>(RaidRoomState::STARTED));
    std::vector<S2C_RaidReadyFinishPlayer> players;  // by seat
    for (const int32_t player : room.sites) {
        const auto seat = static_cast<int32_t>(players.size());
        const RoomMember* member = room.Find(player);
        if (member && member->IsInBattle()) {
            players.push_back(RaiderOf(BattlePlayerOf(service.For(player), room)));
        } else {
            const Player face = member ? service.For(player).Self() : *faces[players.size() % faces.size()];
            players.push_back(RobotOn(service, seat, face.character));
        }
        for (const int32_t hero : players.back().selected_heroes) {
            if (!Has(common.season_heroes, hero)) common.season_heroes.push_back(hero);
        }
    }
    RoomsOfRaid raid{.rooms = std::vector<S2C_RaidReadyFinish>(common.room_states.size(), common)};
    for (size_t index = 0; index < raid.rooms.size(); ++index) {
        S2C_RaidReadyFinish& own = raid.rooms[index];
        own.room_index = static_cast<int32_t>(index);
        for (size_t seat = 0; seat < players.size(); ++seat) {
            const S2C_RaidReadyFinishPlayer& player = players[seat];
            if (seat / seats_of_room == index) {
                own.sites.push_back(player.session_id);
                own.players.push_back(player);
            } else {
                own.other_room_players.push_back({.session_id = player.session_id,
                                                  .name = player.name,
                                                  .image = player.image,
                                                  .ornament_map = player.ornament_map});
            }
        }
    }
    return raid;
}

Said TellPlayers(const Payload& players, int32_t reader, S2C_FrameSupplement played) {
    const S2C_RaidReadyFinish* room = FindRoom(players, reader);
    S2C_RaidReadyFinish own = room ? *room : S2C_RaidReadyFinish();
    own.all_frame = std::move(played.frames);
    own.current_frame = played.current_frame;
    return Say(S2C_MESSAGE_TYPE::RAID_READY_FINISH, Packed(own));
}

std::unique_ptr<Referee> FightAlong(GameService& service, const Room& room) {
    for (const RoomMember& member : room.members) {
        if (member.IsInBattle()) BeginRaidTogether(service.For(member.player), room.battle_uid, room.level);
    }
    return std::make_unique<RaidFight>(room.players.Get<RoomsOfRaid>().rooms, service.content);
}

Settled Settle(const Asked& asked, const Room& room, const RoomMember& self) {
    const S2C_RaidReadyFinish* raid = FindRoom(room.players, self.player);
    const Payload result = raid ? room.referee->ResultOf(raid->room_index, self.last_frame) : Payload();
    return result ? SettleRaidTogether(asked, room.battle_uid, result.Get<C2S_RaidBattleResult>())
                  : Settled();
}

const S2C_RaidReadyFinish* FindRoom(const Payload& players, int32_t player) {
    if (!players.Is<RoomsOfRaid>()) return nullptr;
    for (const S2C_RaidReadyFinish& room : players.Get<RoomsOfRaid>().rooms) {
        if (Has(room.sites, player)) return &room;
    }
    return nullptr;
}

}  // namespace game::RaidBattles
