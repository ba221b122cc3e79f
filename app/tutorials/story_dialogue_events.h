#pragma once

#include <cstdint>
#include <string>

#include "base/event.h"

// Between the dialogue of a story battle (StoryDialogueManager), its screen and the battle's view. How the
// battle has ended is an ExitGameType.
namespace game::EVENT_DEFINE {

// What the dialogue hears.
EVENT(STORYDIALOGUE_STARTRUN)  // the player sees the field
EVENT(STORYDIALOGUE_PASSRUN)   // he wants to hear no more of it
EVENT(STORYDIALOGUE_DIALOGUE_FINISH)
EVENT(STORYDIALOGUE_ANIMATION_FINISH, int32_t)  // chapter
EVENT(STORYDIALOGUE_ADDSCENE_FINISH, std::string)
EVENT(STORYDIALOGUE_BATTLE_FINISH, int32_t)
EVENT(STORYDIALOGUE_CHANGE_RESOURCES)
EVENT(STORYDIALOGUE_CLEAR_ENEMYLIST)  // an enemy has been pointed at: later arrows look for newcomers

// What it says. Commands go by their ids.
EVENT(STORYDIALOGUE_UI_SHOW, std::string)
EVENT(STORYDIALOGUE_UI_CLEAR)
EVENT(STORYDIALOGUE_STEP_START, std::string)  // the step
EVENT(STORYDIALOGUE_STEP_FINISH, std::string)
EVENT(STORYDIALOGUE_PLAYSOUND, std::string)
EVENT(STORYDIALOGUE_PAUSE, bool)
EVENT(STORYDIALOGUE_BATTLERESULT, int32_t)  // now the settlement may begin

EVENT(STORYDIALOGUE_PLAY_ANIMATION, std::string, bool)  // of the landscape; false
EVENT(STORYDIALOGUE_ADDSCENE, std::string)              // a part of the landscape, by the name of its scene

// To the eye of the battle, and its answer.
EVENT(STORYDIALOGUE_CAMERA_MOVE, float, float, float, float)  // x, y, z in lengths of the battle, seconds
EVENT(STORYDIALOGUE_CAMERA_CANMOVE, bool)                     // by the player
EVENT(STORYDIALOGUE_CAMERA_MOVE_FINISH)

}  // namespace game::EVENT_DEFINE
