#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "engine/math/big_int.h"

// What screens hear of the course of a battle: its waves, bosses and perks.
namespace game::EVENT_DEFINE {

EVENT(ENEMY_COMMING, int32_t, int32_t)       // wave, the frame of its start
EVENT(ENEMY_ICON_CHANGE, int32_t)            // wave
EVENT(STORYDIALOGUE_WAVE_CHANAGED, int32_t)  // the one that starts, in the story
EVENT(INIT_CRYSTAL_HP_BAR)
inline constexpr tolvi::Event<int32_t> JSKP_CRYSTAL_DESTROY{"JSKP_CRYSTAL_SHOW"};  // how far it has cracked
inline constexpr tolvi::EventFamily<> JSKP_CITY_DESTROY{"JSKP_CRYSTAL_SHOW"};      // by the city
// By the player's id: banner, wave.
EVENT_FAMILY(COMMON_ANI_ONCE_TIPS, int32_t, int32_t)
EVENT_FAMILY(GVE_DOOR_EFFECT_SHOW, int32_t)                 // by the group of doors: frames
EVENT(ENMEY_PATH_EFFECT, std::string, std::string)          // level, the path that is walked once
EVENT(STORYEVENT_REFRESH_ENEMY_TIME, std::string, int32_t)  // enemy, frame

EVENT(GOLD_BOSS_COMMING)
EVENT(GOLD_BOSS_DEAD)
EVENT(FINAL_BOSS_CREAT, engine::BigInt, int32_t)  // health of all, their number
EVENT(HIDE_FINAL_BOSS_HP)
EVENT(BATTLE_TIP_FINAL_DAMAGE_ENEMY, int32_t)  // frames until they come
// Health of all that come to one player, their number, frames.
EVENT(LIMITET_TIME_BOSS_CREAT, engine::BigInt, int32_t, int32_t)
EVENT(HIDE_LIMITET_TIME_BOSS_HP, int32_t)  // enemy

// A player has left.
EVENT(QUIT_GAME, int32_t)                   // session id
EVENT(QUIT_GAME_UPDATE_HP, engine::BigInt)  // that all final bosses have together
EVENT(DELETE_PET_MODEL, int32_t)            // session id
EVENT(COMMON_ANI_EVERYONE_TIPS)

// Perks, by the player's id.
EVENT_FAMILY(HYKES_CHOOSE_POP, std::vector<int32_t>)
EVENT_FAMILY(HYKES_CHOSED_POP, int32_t)  // for a player who hasn't chosen in time
EVENT_FAMILY(FINAL_REWARD_HYKES_SELECT, int32_t)
EVENT_FAMILY(FINAL_REWARD_CHOOSE_POP)
EVENT(PVP_STATE_SET_TIME, int32_t)  // the frame in which the choice ends

// Waves that may be skipped: how many, by choice; who has chosen so many; and what it is now.
EVENT(SKIP_WAVE_CHOOSE_POP, std::vector<int32_t>)
EVENT_FAMILY(GOD_BLESS_CHOOSE_ITEM, int32_t)  // by the choice: session id
EVENT_FAMILY(GOD_BLESS_CHOSED_POP, int32_t)   // by the own player's id

// Cards of a duel that the players vote on, the same way; and, within the battle, what has come of it.
EVENT_FAMILY(PVP_CARD_POOL_CHOOSE_ITEM, int32_t)
EVENT_FAMILY(PVP_CARD_POOL_CHOSED_POP, int32_t)
EVENT(PVP_CARD_POOL_CHOSED, int32_t)
// A pad that a wave blesses shows it until then.
EVENT(DITAI_BUFF_EFFECT_UPDATE_WAVE, int32_t)  // wave

// While the battle catches up: the part that is done.
EVENT(SYNC_CHASE_FRAME, float)
EVENT(SYNC_CHASE_FRAME_FINISH)
EVENT(INSTANCE_ALL_WAIT_ECS_PREFAB)  // the screens show what has come meanwhile

}  // namespace game::EVENT_DEFINE
