#pragma once

#include <cstdint>

#include "base/event.h"
#include "battle/modes/angels/angels_events.h"
#include "engine/math/vector.h"

// What screens ask of the eye of a battle (CameraMove), and what it tells them. Vectors are metres of the
// view. Tutorials and the dialogues of stories have events of their own for it.
namespace game::EVENT_DEFINE {

EVENT(CAMERA_INIT_FINISH)                    // the eye has arrived above the player's own pads
EVENT(CAMER_SCALE, float)                    // one of CAMERA_FAR_VALUE, CAMERA_MID_VALUE, CAMERA_NEAR_VALUE
EVENT(CHOOSE_SHOW_ICON, int32_t)             // the player whose pads are to be seen
EVENT(CLICK_HERO_MOVE_CAMERA, engine::Vec3)  // glides there: a hero,
EVENT(FORCE_MOVE_CAMERA, engine::Vec3)       // is there at once: what a skill points at
EVENT(FORCE_SET_CAMERA, engine::Vec3)        // moves the eye itself, within its limits
EVENT(MAP_CAMERA_MOVE, engine::Vec3)         // and without its distance

// Moves the eye to something that falls. CAMERA_MOVE_TO_CRYSTAL_DESTROY_POS is an event of the battle itself.
EVENT(RAID_CAMERA_MOVE_TO_CRYSTAL_DESTROY_POS, engine::Vec3)
EVENT(RAID_DRAGON_ATTACK_CAMERA_MOVE, bool, engine::Vec3)  // true: there at once, and the player may move on

EVENT(CHANGE_PLAYER_INDEX, int32_t)  // the seat from which a scene is looked at before a battle

// The eye above a map of chapters.
EVENT(CHAPTER_CAN_TOUCH, bool)  // false while the map is pulled
EVENT(CHAPTER_CAMERA_MOVE_FINISH, int32_t)

}  // namespace game::EVENT_DEFINE
