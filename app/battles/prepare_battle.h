#pragma once

#include <algorithm>
#include <cstdint>

#include "app/battles/local_battles.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "config/constants/game_mode.h"
#include "net/messages/rooms_records.h"

// What modes do, each in its own order, before they ask for a battle.
namespace game {

// What the player brings along: records that tell of it have some of these fields.
template <class Start>
void TakeHeroes(const Start& start) {
    NextBattle();
    BattleReadyManager& ready = BattleReadyManager::Instance();
    ready.hero_infos = start.hero_infos;
    ready.total_quality = start.total_quality;
    ready.season_heroes = start.season_heroes;
    if constexpr (requires { start.hero_soul_unlock; }) {
        ready.hero_soul_unlock = start.hero_soul_unlock;
        ready.hero_soul_battle_attributes_map = start.hero_soul_battle_attributes_map;
    }
    if constexpr (requires { start.lineup_hero_info_map; }) {
        ready.endless_talent_skill_map = start.endless_talent_skill_map;
        ready.lineup_hero_info_map = start.lineup_hero_info_map;
    }
    if constexpr (requires { start.pet_equip_list; }) {
        ready.pet_equip_list = start.pet_equip_list;
        ready.combine_equip_list = start.combine_equip_list;
    }
}
// A floor of the tower, or a level in its place.
void TakeFloor(const S2C_TowerEnterBattleNode& floor, int32_t level);

// A level of the campaign begins: what the hall remembers of that.
void BeginCampaignLevel(int32_t level);

// A battle of a mode of rooms on this machine: by the same rules and against the same waves, but with nobody
// else.
void StartTraining(GameMode mode, int32_t level, int32_t ask_ready);
template <GameMode mode, int32_t first_level, auto ask_ready>
void StartTraining(int32_t level) {
    StartTraining(mode, std::max(level, first_level), ask_ready);
}

// How many players a battle in a room waits for that is started by its name.
inline int32_t wanted_company = 1;
// As soon as they are there and ready, as far as the room has seats.
void StartWithCompany(int32_t ask_start, Payload wanted);
inline Payload StartIn(Request<C2S_StartBattle>, int32_t room) {
    return C2S_StartBattle{.room_id = room};
}
inline Payload StartIn(Request<C2S_EmptyVO>, int32_t) {
    return C2S_EmptyVO();
}

// The same on a server, without the screens where players meet: a room is opened, and the battle begins.
template <int32_t first_level, auto open, auto opened, auto start>
void StartInRoom(int32_t level) {
    Preparation& next = NextBattle();
    next.Listen(opened, [](const S2C_CreatorRoomFinish& room) {
        StartWithCompany(start, StartIn(start, room.room_id));
    });
    next.Ask(open, {.level = std::max(level, first_level)});
}

}  // namespace game
