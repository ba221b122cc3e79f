#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "base/event.h"
#include "battle/loop/battle_events.h"
#include "battle/raid/raid_records.h"
#include "engine/math/big_int.h"
#include "net/messages/raid_records.h"

// What the parts of a raid tell each other, and what its screens hear. Some names have other arguments in
// other phases: each form is a constant of its own, with its level and phase in front (phases count from 1
// there), and only one of them may be heard at a time.
namespace game::EVENT_DEFINE {

// ---- In a room, at once

EVENT(RAID_BATTLE_RESULT, C2S_RaidBattleResult)
EVENT(RAID_MAKE_CANNON_READY_ENEMY, int32_t)                   // how many; -1: one for each player
EVENT(KILL_CANNON_READY_BOSS, int32_t)                         // enemy
EVENT(RAID_CLONE_BOSS_DEAD, int32_t)                           // enemy
EVENT(RAID_L4_P3_PLAYER_UNDER_ATTACK, int32_t, bool, int32_t)  // session id, by the last boss, what it takes
EVENT(CANNON_FIRING_SUCCESS, int32_t)                          // frame
EVENT(CANNON_FIRING_FAIL, int32_t)                             // frame
EVENT(RAID_SET_SYMBOL_TARGET_CHOOSE, std::vector<int32_t>)     // what the room may choose from
EVENT(RAID_SYNC_MAX_HP, int32_t, engine::BigInt)               // room, health that its dragon gains
// Two buffs for the boss: type, value, type, value.
EVENT(ADD_DEBUFF, int32_t, int32_t, int32_t, int32_t)

// ---- What players choose, by their session id

EVENT(START_MAKE_CANNON_READY_ENEMY, int32_t)
EVENT(AGREE_MAKE_CANNON_READY_ENEMY, int32_t, bool)
EVENT(RAID_UPDATE_CHOOSE_SYMBOL, int32_t, int32_t)  // place of the answer
EVENT(CHANGE_DAMAGE_TYPE, int32_t, bool)            // whether it turns the wheel
EVENT(RAID_CHOOSE_SHIELD, int32_t)
EVENT(RAID_START_CHANGE_SHIELD)
EVENT(RAID_CHANGE_SHIELD, int32_t, int32_t)      // to this room
EVENT(RAID_L4_P3_VOTE_CHOOSE, int32_t, int32_t)  // option

// ---- From all rooms, at once: what comes with the messages between them (RaidMsg)

EVENT(RAID_QUIT_GAME, int32_t)                   // session id
EVENT(RAID_UPDATE_CRYSTAL_HP, int32_t, int32_t)  // room, health
inline constexpr tolvi::Event<int32_t, int32_t, int32_t> L4_P3_UPDATE_CRYSTAL_HP{
    "RAID_UPDATE_CRYSTAL_HP"};               // room, session id, health
EVENT(RAID_MAKE_CANNON_READY_BOSS, int32_t)  // room
inline constexpr tolvi::Event<int32_t> L1_P2_KILL_CANNON_READY_BOSS{"RAID_KILL_CANNON_READY_BOSS"};  // room
inline constexpr tolvi::Event<int32_t, int32_t> L2_P2_KILL_CANNON_READY_BOSS{
    "RAID_KILL_CANNON_READY_BOSS"};  // room, enemy
// Room, enemy, health, of so much.
EVENT(RAID_UPDATE_CANNON_READY_BOSS_HP, int32_t, int32_t, engine::BigInt, engine::BigInt)
EVENT(RAID_UPDATE_DAMAGE_BOSS, int32_t, engine::BigInt)  // room, damage

inline constexpr tolvi::Event<> L1_P3_CLONE_BOSS_DEAD{"CLONE_BOSS_DEAD"};
inline constexpr tolvi::Event<int32_t> L3_P2_CLONE_BOSS_DEAD{"CLONE_BOSS_DEAD"};     // clone
inline constexpr tolvi::Event<int32_t> L3_P3_CLONE_BOSS_DEAD{"CLONE_BOSS_DEAD"};     // room
inline constexpr tolvi::Event<int32_t, int32_t> CLONE_BOSS_DEAD{"CLONE_BOSS_DEAD"};  // room, clone
inline constexpr tolvi::Event<int32_t, int32_t, int32_t> L4_CLONE_BOSS_DEAD{
    "CLONE_BOSS_DEAD"};  // room, clone, session id of its owner: phases 2 and 3

EVENT(RAID_ADD_PHASE_3_BOSS_CLONE_HP, int32_t, P3EnemyVO)  // room
inline constexpr tolvi::Event<P3EnemyVO> L1_L3_ADD_PHASE_3_BOSS_CLONE_HP{"RAID_ADD_PHASE_3_BOSS_CLONE_HP"};
EVENT(RAID_UPDATE_PHASE_3_BOSS_CLONE_HP, int32_t, int32_t, engine::BigInt)  // room, clone, health
inline constexpr tolvi::Event<int32_t, engine::BigInt> L1_L3_UPDATE_PHASE_3_BOSS_CLONE_HP{
    "RAID_UPDATE_PHASE_3_BOSS_CLONE_HP"};  // clone, health; in phase 3 of level 3: room, health
inline constexpr tolvi::Event<int32_t, int32_t, engine::BigInt, engine::BigInt>
    L4_P3_UPDATE_PHASE_3_BOSS_CLONE_HP{"RAID_UPDATE_PHASE_3_BOSS_CLONE_HP"};  // room, clone, health, shield

EVENT(RAID_PHASE_3_2_BOSS_DEAD, int32_t)  // dragon in level 1, room in level 2
inline constexpr tolvi::Event<int32_t, int32_t> L3_P3_BOSS_DEAD{"RAID_PHASE_3_2_BOSS_DEAD"};  // room, vote
inline constexpr tolvi::Event<> L4_BOSS_DEAD{"RAID_PHASE_3_2_BOSS_DEAD"};
EVENT(RAID_UPDATE_PHASE_3_BOSS_HP, int32_t, engine::BigInt)  // dragon in level 1, else room; health
inline constexpr tolvi::Event<engine::BigInt> L4_P1_UPDATE_BOSS_HP{"RAID_UPDATE_PHASE_3_BOSS_HP"};
EVENT(RAID_CHANGE_PHASE_3_3_BOSS_ROOM_INDEX, engine::BigInt, engine::BigInt)  // health of the two dragons
EVENT(RAID_UPDATE_PHASE_3_BOSS_BUFF, int32_t, int32_t, int32_t, int32_t)      // as ADD_DEBUFF
EVENT(RAID_LEVEL_2_PHASE_2_CHOOSE_SYMBOL, int32_t, int32_t)                   // room, its answer
EVENT(RAID_SET_CHANGE_STATE_TIME_INDEX, int32_t)                              // frame
EVENT(RAID_UPDATE_NEED_CHANGE_DRAGON_COLOR_PLAYERS, int32_t, int32_t)         // session id, offer
EVENT(RAID_SYNC_CHANGE_SHIELD, int32_t, int32_t)                              // from room, to room
EVENT(RAID_TREASURE_MAP_SUBMIT_FRAGMENT, int32_t, int32_t, int32_t)           // session id, cell, tile
EVENT(RAID_L3_P2_SYNC_WHEEL_DAMAGE, int32_t, engine::BigInt)                  // room, damage
EVENT(RAID_L4_P3_VOTE_ENEMY_RESULT, int32_t, int32_t)                         // room, option
EVENT(RAID_L4_P3_VOTE_BUFF_RESULT, int32_t, int32_t)                          // room, option
EVENT(RAID_L4_P3_PREVIEW_BOSS_CLONE_HP, int32_t, std::map<int32_t, engine::BigInt>)  // room; by session id
EVENT(RAID_L4_P3_PREVIEW_BOSS_CLONE_SHIELD, int32_t, engine::BigInt)                 // room, shield
EVENT(RAID_L4_P3_TASK_PLAYER_COMPLETED, int32_t, int32_t, int32_t)  // room, session id, tasks

// ---- For the screens of all phases

EVENT(RAID_WAIT_WIN, bool)         // the room has won, and waits for the others
EVENT(UPDATE_CURRENT_HP, int32_t)  // of what the phase is about: crystal or boss
inline constexpr tolvi::Event<int32_t, int32_t, int32_t> L4_P3_UPDATE_CURRENT_HP{
    "UPDATE_CURRENT_HP"};                              // room, session id, health
EVENT(RAID_UDPATE_CRYSTAL_HP, int32_t, int32_t)        // room, health of its crystal, or of its dragon
EVENT(RAID_CANNON_FIRE, int32_t, int32_t)              // session id, pad
EVENT(RAID_CREATE_CANNON_HP, int32_t, engine::BigInt)  // enemy, health
EVENT_FAMILY(RAID_CREATE_DISPLE_ENEMY)                 // by the owner's id: who kills it gets a colour
EVENT(RAID_UPATE_DISPEL_ITEM)                          // the own player has got one
EVENT(RAID_BALL_ATTACK_EFFECT, int32_t, int32_t)       // session id, which debuff
EVENT(RAID_UPDATE_PHASE_3_INDEX, int32_t)              // how many steps are over
EVENT(RAID_PHASE_THREE_STEP_CHANGE)
EVENT(RAID_UPDATE_TIME_OVER_TIME_INDEX, int32_t)                    // frame in which the step is lost
EVENT(RAID_UPDATE_NEXT_CHANGE_BOSS_ROOM_INDEX_TIME_INDEX, int32_t)  // frame
EVENT(RAID_PHASE_THREE_GAME_OVER)
EVENT(RAID_PHASE_THREE_LOSE_EFFECT)  // the time is up, and the dragon still there

// Votes and cannons. A frame that isn't known is -1; 2147483647 is never.
EVENT(RAID_START_CANNON_VITE, int32_t)                  // session id of whoever has called it
EVENT(RAID_UPDATE_CANNON_VITE, int32_t, bool)           // session id, agrees
EVENT(RAID_UPDATE_CANNON_NEXT_CD, int32_t)              // 1: the vote has failed; 0: the cannon loads again
EVENT(RAID_UPDATE_CANNON_START, int32_t)                // room
EVENT(RAID_UPDATE_CURRENT_CANNON_READY_COUNT, int32_t)  // a bit for each room
EVENT(RAID_UPDATE_CURRENT_CANNON_READY_FAIL_TIME_INDEX, int32_t)                            // frame
inline constexpr tolvi::Event<int32_t> L1_P2_CANNON_FINISH{"RAID_CANNON_FINISH"};           // room
inline constexpr tolvi::Event<int32_t, int32_t> L2_P2_CANNON_FINISH{"RAID_CANNON_FINISH"};  // room, kills
inline constexpr tolvi::Event<int32_t, engine::BigInt, engine::BigInt> L1_P2_UPDATE_CANNON_BOSS_HP{
    "RAID_UPDATE_CANNON_BOSS_HP"};  // room, health, of so much
inline constexpr tolvi::Event<int32_t, int32_t, engine::BigInt, engine::BigInt> L2_P2_UPDATE_CANNON_BOSS_HP{
    "RAID_UPDATE_CANNON_BOSS_HP"};  // room, enemy, health, of so much
EVENT(RAID_CANNON_RESET_CANNON)
EVENT(RAID_CANNON_ATTACK_EFFECT)
EVENT(RAID_CANNON_LAST_ATTACK_EFFECT)
EVENT(RAID_CANNON_DRAGON_HIT_EFFECT, bool)  // whether it falls

// Clones of bosses.
EVENT(RAID_UPDATE_ELITE_ENEMY_HP, int32_t, int32_t, engine::BigInt,
      engine::BigInt)  // room, clone, health, of
inline constexpr tolvi::Event<int32_t, engine::BigInt, engine::BigInt, int32_t> L1_P3_UPDATE_ELITE_ENEMY_HP{
    "RAID_UPDATE_ELITE_ENEMY_HP"};  // clone, health, of so much, seat
inline constexpr tolvi::Event<int32_t, engine::BigInt, engine::BigInt> L3_UPDATE_ELITE_ENEMY_HP{
    "RAID_UPDATE_ELITE_ENEMY_HP"};  // room, health, of so much

// ---- Level 1

EVENT(RAID_UPDATE_DAMAGE_BOSS_SHOW, std::map<int32_t, engine::BigInt>)  // damage by room
EVENT(RAID_PHASE_THREE_2_INDEX_CHANGE, int32_t)                         // room that fights
EVENT(RAID_PHASE_THREE_DAMGE_RESULT, int32_t)                           // the weakest room
inline constexpr tolvi::Event<engine::BigInt> L1_P3_CREATE_BOSS{"RAID_PHASE_THREE_CREATE_BOSS"};  // health
inline constexpr tolvi::Event<int32_t, engine::BigInt> L2_P3_CREATE_BOSS{
    "RAID_PHASE_THREE_CREATE_BOSS"};        // room, health
EVENT(RAID_PHASE_THREE_MAKE_BOSS, int32_t)  // room; in level 2 how often the dragons have changed
inline constexpr tolvi::Event<engine::BigInt, engine::BigInt> L1_P3_UPDATE_DRAGON_BOSS_HP{
    "RAID_UPDATE_DRAGON_BOSS_HP"};  // health, of so much
inline constexpr tolvi::Event<int32_t, engine::BigInt, engine::BigInt> L2_P3_UPDATE_DRAGON_BOSS_HP{
    "RAID_UPDATE_DRAGON_BOSS_HP"};  // room, health, of so much
EVENT(RAID_PHASE_THREE_DRAGON_LEAVE)
EVENT(RAID_PHASE_THREE_3_INDEX_CHANGE_TIP, int32_t)    // room
EVENT(RAID_PHASE_THREE_3_CREATE_BOSS, engine::BigInt)  // health of each dragon
EVENT(RAID_PHASE_THREE_3_INDEX_CHANGE, int32_t)        // room of the clones
EVENT(RAID_PHASE_THREE_DRAGON_ENTRY, int32_t)          // 1: this is the room of the clones
EVENT(RAID_PHASE_THREE_CHANGE_MAKE_BOSS)
EVENT(RAID_PHASE_THREE_3_DRAGON_CHAGNE_STATE, int32_t, int32_t)           // dragon; 0 comes, 1 falls
EVENT(RAID_PHASE_THREE_UPDATE_BOSS_2_HP, engine::BigInt, engine::BigInt)  // health, of so much
EVENT(RAID_PHASE_UPDATE_DEBUFF, std::map<int32_t, int32_t>)               // values by buff type

// ---- Level 2

EVENT(RAID_UPDATE_BALLOT_SYMBOL_QUESTION)                 // somebody of this room has chosen
EVENT(RAID_UPDATE_BALLOT_SYMBOL_ANSWER)                   // a room has
EVENT(RAID_BALLOT_SYMBOL_RESULT, bool)                    // whether the equation is right
EVENT_FAMILY(RAID_BALLOT_SYMBOL)                          // by the owner's id: his enemy has fallen
EVENT(RAID_SHOW_GET_MAP_UI, int32_t)                      // health of the boss
EVENT(RAID_GET_PLAYER_COLOR, int32_t, int32_t)            // session id, RaidPlayerColor
EVENT(RAID_UPDATE_KILL_ENEMY, int32_t, int32_t)           // room, clone
EVENT(RAID_L2_P3_SET_DRAGON_ICON_STATE, int32_t)          // colour of the room's dragon
EVENT(RAID_L2_P3_DRAGON_CHAGNE_STATE, int32_t, int32_t)   // colour; 0 comes, 1 leaves, 3 makes clones
EVENT(RAID_CHANGE_PLAYER_COLOR)                           // somebody offers to change, or no longer does
EVENT(RAID_CHANGE_PLAYER_COLOR_EFFECT, int32_t, int32_t)  // session ids: who was black, who was white
EVENT(RAID_UPDATE_PLAYER_COLOR)
EVENT(RAID_L2_P3_3_CREATE_BOSS_HP, int32_t, engine::BigInt)                  // room, health
EVENT(RAID_L2_P3_3_UPDATE_BOSS_HP, int32_t, engine::BigInt, engine::BigInt)  // room, health, of so much
EVENT(RAID_L2_P3_3_BOSS_ADD_HP_EFFECT, engine::BigInt)                       // what the weaker one gains
EVENT(RAID_L2_P3_3_ADD_HP_EFFECT, engine::BigInt)
EVENT(RAID_L2_P3_3_MAKE_BOSS_CLONE)
EVENT(RAID_L2_P3_3_ADD_ENEMY_EFFECT, int32_t)     // clone
EVENT(RAID_L2_P3_3_REMOVE_ENEMY_EFFECT, int32_t)  // clone
EVENT(RAID_L2_P3_3_CHANGE_MAKE_BOSS, int32_t)     // clone

// ---- Level 3

EVENT(RAID_L3_P2_UPDATE_WHEEL_STATE, int32_t)                 // round: 1, 2
EVENT_FAMILY(RAID_L3_P2_UPDATE_DAMAGE_TYPE, bool)             // by session id: whether it turns the wheel
EVENT(RAID_L3_P3_UPDATE_CHARGE, int32_t, bool)                // how many; whether the last one has hit
EVENT(RAID_L3_P3_UPDATE_ATTACK_TIME_IDNEX, int32_t, int32_t)  // room, frame
EVENT(RAID_L3_P3_UDPATE_SHIELD_STATE, int32_t, int32_t)       // room, its shields
EVENT(RAID_L3_P3_CREATE_HP, int32_t, engine::BigInt)          // room, health
EVENT(RAID_L3_P3_UPDATE_ROOM_STATE, int32_t, int32_t)         // room whose turn it is, last frame
EVENT(RAID_L3_P3_UDPATE_HP, int32_t, engine::BigInt)          // room, health
EVENT(RAID_L3_P3_ATTACK_EFFECT, int32_t)                 // 0 blue falls, 1 black is beaten, 2 a shield holds
EVENT(RAID_L3_P3_UDPATE_BLACK_HP, int32_t, bool)         // health, whether it was hit
EVENT(RAID_L3_P3_UPDATE_WHITE_HP, int32_t)               // health of the dragon who helps
EVENT(RAID_L3_P3_ATTACK_TIP, int32_t, int32_t)           // room, strength
EVENT(RAID_L3_P3_CREATE_BOSS_HP, engine::BigInt)         // health
EVENT(RAID_L3_P3_3_UPDATE_PHASE, std::vector<int32_t>)   // rooms of dragon, summons and potions
EVENT(RAID_L3_P3_UPDATE_NEXT_PHASE_TIME_INDEX, int32_t)  // frame
EVENT(RAID_L3_P3_UPDATE_DISPEL, int32_t)                 // how many lie in the store
EVENT(RAID_L3_P3_UPDATE_BOSS_HP, engine::BigInt, engine::BigInt)  // health, of so much
EVENT(RAID_L3_P3_START_SHIELD_VOTE, int32_t)                      // last frame
EVENT(RAID_L3_P3_UPDATE_SHIELD_VOTE, std::map<int32_t, int32_t>)  // rooms by session id
EVENT(RAID_L3_P3_SHIELD_VOTE_RESULT, int32_t)                     // frame of the next one
EVENT(RAID_L3_P3_VOTE_START, int32_t, bool)                       // last frame, whether there are shields
EVENT(RAID_L3_P3_VOTE_UPDATE, int32_t)                            // session id
EVENT(RAID_L3_P3_DRAGON_STATE, int32_t, int32_t)                  // room; 0 comes, 1 leaves

// ---- Level 4

EVENT(RAID_L4_P1_CREATE_BOSS_HP, engine::BigInt)
EVENT(RAID_L4_P1_UPATE_BOSS_HP, engine::BigInt)
EVENT(RAID_L4_P1_UPDATE_BOSS_STATE, bool)                         // whether the boss is there
EVENT(RAID_L4_P1_BOSS_STATE, bool)                                // whether clones are there
EVENT(RAID_L4_P1_UPDATE_KILL_BOSS, int32_t, int32_t)              // clones that fell, of so many
EVENT(RAID_L4_P2_CHANGE_STATE, int32_t)                           // 1 votes, 2 the hunt
EVENT(RAID_L4_P2_UDPATE_BOSS_HP, engine::BigInt, engine::BigInt)  // the own clone: health, of so much
EVENT(RAID_TREASURE_MAP_CREATED)
EVENT(RAID_TREASURE_MAP_SEND_FRAGMENT, int32_t)  // session id of whoever sees his tile now
EVENT(RAID_TREASURE_MAP_CELL_OCCUPIED, int32_t)  // cell
EVENT(RAID_TREASURE_MAP_SUCCESS)
EVENT(RAID_L4_P3_CHANGE_STEP, int32_t)                            // 1 tasks, 2 votes
EVENT(RAID_L4_P3_2_END)                                           // the last clone has fallen
EVENT(RAID_L4_P3_UPDATE_ENEMY_HP, bool)                           // whether they are still to come
EVENT(RAID_L4_P3_UPDATE_CLONE_BOSS_STATE, int32_t, bool)          // session id, whether it's still to come
EVENT(RAID_L4_P3_UPDATE_TASK_PLAYER_COMPLETED, int32_t, int32_t)  // room, session id
EVENT(RAID_L4_P3_TASK_OPEN_SYSTEM)
EVENT(RAID_L4_P3_TASK_REFRESH)
EVENT(RAID_L4_P3_TASK_ACCEPT)
EVENT(RAID_L4_P3_TASK_PLAYER_COMPLETED_TIPS, int32_t, bool)  // task, whether it was done
EVENT(RAID_L4_P3_VOTE_START, int32_t, int32_t)               // last frame; 0 where the boss goes, 1 perks
EVENT(RAID_L4_P3_VOTE_UPDATE, int32_t, int32_t)              // session id, option
EVENT(RAID_L4_P3_VOTE_RESULT)
EVENT(RAID_L4_P3_UPDATE_BOSS_STATE, bool)  // whether the boss is there

// ---- Between screens

EVENT(RAID_BATTLE_TIMING_START)  // all rooms are ready, and begin in four seconds
// In battles:

EVENT(RAID_BATTLE_SHOW_TIPS, int32_t)  // the number of one
EVENT(RAID_BATTLE_HIDE_TIPS)
EVENT(RAID_DRAGON_CHAGNE_STATE, DragonState)
EVENT(RAID_DRAGON_EFFECT_INIT)
EVENT(RAID_DRAGON_DEAD_EFFECT)
EVENT(RAID_SHOW_TORCH_EFFECT, int32_t)                // how many burn
EVENT(RAID_CRYSTAL_CLOSE, bool)                       // whether the other room still fights
EVENT(RAID_CREATE_BALL_EFFECT, bool)                  // whether it is shown
EVENT(RAID_CANNON_EFFECT_INIT, std::vector<int32_t>)  // rooms
EVENT(RAID_TREASURE_MAP_HIDE_UI)
EVENT(RAID_TREASURE_MAP_EFFECT_FINISH, float)  // seconds that the bar takes
EVENT(RAID_VOTE_HIDE_UI)
EVENT(RAID_L4_P3_TASK_UI_CLOSE)
EVENT(RAID_SYNC_VOICE_STATE_TO_HOT, int32_t, int32_t)  // session id, state
EVENT(REFRESH_RAID_ROOM_VOICE_DATA, int32_t, int32_t)  // room, its players

}  // namespace game::EVENT_DEFINE
