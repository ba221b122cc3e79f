#include "battle/local_server/raid_ready.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "base/string_data.h"
#include "battle/raid/raid_records.h"
#include "battle/robots/robot_players.h"
#include "battle/tutorials/battle_tutorial_manager.h"
#include "config/managers/battles/robot_config_manager.h"
#include "config/managers/levels/raid_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"

namespace game {

namespace {

constexpr int32_t own_room = 0;
constexpr int32_t most_seats = 4;  // of a room

S2C_RaidReadyFinishPlayer OwnPlayer(const PreparedBattle& battle) {
    S2C_RaidReadyFinishPlayer player{.session_id = battle.session_id,
                                     .name = battle.name,
                                     .image = battle.image,
                                     .level = battle.level,
                                     .equips = battle.pet_gear,
                                     .equip_combine_list = battle.formulas,
                                     .endless_talent_skill_map = battle.endless_talents,
                                     .gve_hero_list = battle.hero_infos,
                                     .hero_soul_unblock = battle.hero_soul_unlock,
                                     .hero_soul_map = battle.hero_souls,
                                     .total_quality = battle.total_quality,
                                     .wealth_warehouse_level = -1};
    for (const int32_t hero : battle.hero_infos.Keys()) player.selected_heroes.push_back(hero);
    return player;
}

// Robots have the highest ids: the smallest one decides what bosses do.
S2C_RaidReadyFinishPlayer Robot(const PreparedBattle& battle, int32_t room, int32_t seat) {
    const int32_t number = room * most_seats + seat;
    S2C_RaidReadyFinishPlayer robot =
        RaiderOf(GveRobotPlayer(first_companion + number, RaidRobotLevel(first_companion + number)));
    robot.name = tolvi::StringData::Instance().GetString(engine::Concat("RAID_ROBOT_", number));
    robot.image = RobotFace(number, battle.image);
    return robot;
}

}  // namespace

S2C_RaidReadyFinishPlayer RaiderOf(const S2C_RoomPlayerState& player) {
    S2C_RaidReadyFinishPlayer raider{.session_id = player.session_id,
                                     .name = player.name,
                                     .image = player.image,
                                     .level = player.level,
                                     .guild_name = player.guild_name,
                                     .guild_icon = player.guild_icon,
                                     .guild_id = player.guild_id,
                                     .ornament_map = player.ornament_map,
                                     .equips = player.equips,
                                     .equip_combine_list = player.equip_combine_list,
                                     .endless_talent_skill_map = player.endless_talent_skill_map,
                                     .gve_hero_list = player.gve_hero_list,
                                     .hero_soul_unblock = player.hero_soul_unblock,
                                     .hero_soul_map = player.hero_soul_map,
                                     .triggers = player.triggers,
                                     .total_quality = player.total_quality,
                                     .wealth_warehouse_level = player.wealth_warehouse_level};
    for (const int32_t hero : player.gve_hero_list.Keys()) raider.selected_heroes.push_back(hero);
    return raider;
}

S2C_RaidReadyFinish RaidReadyOf(const PreparedBattle& battle, int32_t room_index) {
    const S2C_RaidStartBattleInfo& raid = battle.raid;
    const RaidPhases* phase =
        RaidConfigManager::Instance().GetRaidPhaseByPhaseId(raid.phase, raid.level, raid.difficulty);
    const std::vector<int32_t>& seats = FieldOf(phase, &RaidPhases::number);
    S2C_RaidReadyFinish ready{.random_seed = battle.random_seed,
                              .phase = raid.phase,
                              .room_index = room_index,
                              .season_heroes = battle.season_heroes,
                              .lobby_room_id = battle.room_id,
                              .level = raid.level,
                              .difficulty = raid.difficulty};
    for (size_t room = 0; room < seats.size(); ++room) {
        ready.room_states.push_back(static_cast<int32_t>(RaidRoomState::STARTED));
        for (int32_t seat = 0; seat < std::min(seats[room], most_seats); ++seat) {
            const auto index = static_cast<int32_t>(room);
            S2C_RaidReadyFinishPlayer player =
                index == own_room && seat == 0 ? OwnPlayer(battle) : Robot(battle, index, seat);
            for (const int32_t hero : player.selected_heroes) {
                if (!Has(ready.season_heroes, hero)) ready.season_heroes.push_back(hero);
            }
            if (index == room_index) {
                ready.sites.push_back(player.session_id);
                ready.players.push_back(std::move(player));
            } else {
                ready.other_room_players.push_back({.session_id = player.session_id,
                                                    .name = player.name,
                                                    .image = player.image,
                                                    .ornament_map = player.ornament_map});
            }
        }
    }
    return ready;
}

}  // namespace game
