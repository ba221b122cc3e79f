#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "config/constants/tutorial_type.h"
#include "engine/core/ref.h"
#include "engine/math/vector.h"
#include "net/messages/account_records.h"

namespace engine {
class SceneObject;
}

namespace game {

struct StepMainVO;
struct StepVO;
struct TutorialStepVO;

// What an overlay is told beside its commands.
enum class TeachUIDoType : int32_t {
    Init = 0,
    Show = 1,
    Hide = 2,
    Show_Skip = 3,
    Hide_Skip = 4,
    Clear_UI = 5,  // the step is over
    No_Click = 6,
    Add_Click_Event = 7,  // a touch anywhere ends the step
    Check_Finish_Step = 8,
};

}  // namespace game

// What tutorials and guides wait for, and what they say. Objects are named by their path, states by their
// name, commands and talks by their ids. What battles tell them stands in
// battle/tutorials/tutorial_reports.h.
namespace game::EVENT_DEFINE {

// ---- what happens

EVENT(MAINTUTORIAL_FINISH)
EVENT(ON_MAINTUTORIAL_ITEM_EVENT)
EVENT(ON_MAINTUTORIAL_HERO_EVENT)
EVENT(ON_MAINTUTORIAL_LEVEL_EVENT)
EVENT(ON_MAINTUTORIAL_UI_EVENT, std::string)
EVENT(ON_MAINTUTORIAL_LISTREFRESH_EVENT, std::string)  // the row that has been filled
EVENT(ON_TUTORIAL_BUTTON_EVENT, std::string)
EVENT(ON_TUTORIAL_GAME_UI_CHANGE_SHOW, std::string)
EVENT(ON_TUTORIAL_GAME_UI_CHANGE_HIDE, std::string)
EVENT(ON_TUTORIAL_GAME_STATE_CHANGE, std::string)

EVENT(TUTORIAL_STARTRUN)                   // the player sees the field
EVENT(TUTORIAL_ANY_FINISH)                 // he has touched all there was to read
EVENT(TUTORIAL_PANEL_SHOW_FINISH)          // what the step waits for is seen
EVENT(TUTORIAL_TOUCH_SKIP)                 // he wants to hear no more
EVENT(TUTORIAL_ARROWFINISH, std::string)   // the pad on which he has let go a hero
EVENT(TUTORIAL_BATTLEHERO_TOUCH, int32_t)  // skin
EVENT(TUTORIAL_CLEAR_ENEMYLIST)            // an enemy has been pointed at

// ---- what is shown of a step

EVENT(TUTORIAL_TEACH_UI_SHOW, std::string)  // a command,
EVENT(TUTORIAL_UI_SHOW, std::string)        // of a level of the prologue
EVENT(TUTORIAL_TEACH_UI_DO, TeachUIDoType)
EVENT(TUTORIAL_UI_CLEAR)
// After its commands.
EVENT(TUTORIAL_STEP_START, tolvi::In<StepVO>)
EVENT(TUTORIAL_STEP_FINISH, tolvi::In<StepVO>)
EVENT(TUTORIAL_BATTLE_STEP_START, tolvi::In<TutorialStepVO>)
EVENT(TUTORIAL_BATTLE_STEP_FINISH, tolvi::In<TutorialStepVO>)
EVENT(TUTORIAL_STEP_START_MAIN, tolvi::In<StepMainVO>)
EVENT(TUTORIAL_STEP_FINISH_MAIN, tolvi::In<StepMainVO>)
EVENT(TUTORIAL_MASK_SETSHOWSTATE, bool)
EVENT(TUTORIAL_SET_ARROW_MOVEPOS, engine::Vec3, bool)  // where something is pulled to; whether it's dark

// ---- what is asked of the HUD

EVENT(TUTORIAL_SET_IS_CAN_TOUCH, std::string, bool)  // a button
EVENT(TUTORIAL_SET_GOB_ACTIVE, std::string, bool)
EVENT(TUTORIAL_SETLEFTBUTTON, int32_t)  // 0 bonds, 1 challenges, 2 damage
EVENT(TUTORIAL_SHOWWAVENUM, int32_t)
EVENT(TUTORIAL_SET_WAVE, int32_t)
EVENT(TUTORIAL_SET_CAMERADISTANCE, std::string)  // "near", "mid" or "far"
EVENT(TUTORIAL_CLOSE_ATTACK_RANGE)

// An arrow in the world, to the pad that a hero is meant for.
EVENT(ARROWGUIDE_START_POS, engine::Vec3, engine::Vec3)                                // from, to
EVENT(ARROWGUIDE_START_RECTTRANSFORM, engine::Ref<engine::SceneObject>, engine::Vec3)  // from a widget
EVENT(ARROWGUIDE_SET_START_POS, engine::Vec3)
EVENT(ARROWGUIDE_SET_END_POS, engine::Vec3)
EVENT(ARROWGUIDE_STOP)

// ---- what is asked of the eye of a battle. Lengths are those of the battle, times are seconds.

EVENT(TUTORIAL_CAMERA_MOVE, std::vector<float>, float)                        // place, time
EVENT(TUTORIAL_CAMERA_ROTATE, std::vector<float>, std::vector<float>, float)  // place, degrees, time
EVENT(TUTORIAL_SET_CAMERA_CAN_MOVE, bool)                                     // by the player
EVENT(TUTORIAL_CAMERA_MOVE_FINISH)                                            // its answer

// ---- what is asked of the battle: commands,

EVENT(TUTORIAL_MAKE_ENEMY, std::string)
EVENT(TUTORIAL_MAKE_HERO, std::string)
EVENT(TUTORIAL_MAKE_SHOP, std::string)
EVENT(TUTORIAL_KILL_ALL_ENEMY, std::string)
EVENT(TUTORIAL_LOAD_EQUIPMENT, std::string)
EVENT(TUTORIAL_DELETE_HERO_FROM_BATTLE, std::string)
EVENT(TUTORIAL_MAKE_SHARE_HERO, std::string)
EVENT(TUTORIAL_MAKE_SHARE_EQUIP, std::string)
EVENT(TUTORIAL_MAKE_NEED_HERO, std::string)
EVENT(TUTORIAL_RECEIVE_SHARE, std::string)
EVENT(TUTORIAL_SET_PLAYER_POS, std::string)
EVENT(TUTORIAL_POPULATION_UP, std::string)
EVENT(TUTORIAL_EMOTION_ICON, std::string)
EVENT(TUTORIAL_PLAYSOUND, std::string)
// and what is no command.
EVENT(TUTORIAL_CHANGE_HERO, std::vector<std::string>)  // heroes whom the player may have
EVENT(TUTORIAL_PAUSE, bool)
EVENT(SINGLE_PROLOGUE_ENMEY_PATH_EFFECT, int32_t)  // 1: the way that enemies will take is shown
EVENT(PVE_ENEMY_PATH_EFFECT_SHOW, bool)            // whether what is shown of it goes on
EVENT(TUTORIAL_SKIP)
EVENT(TUTORIAL_RESET)                                        // what it has kept the player from is his again
EVENT(TUTORIAL_SAVE, int32_t)                                // the TutorialType that is finished
EVENT(TUTORIAL_RECORD, std::vector<C2S_TutorialStep>, bool)  // whether the server hears of all of them now
// The level of the tutorial is over.
EVENT(TUTORIAL_STOP)

// ---- guides

EVENT(GUIDE_STARTRUN)  // the player sees the field
EVENT(GUIDE_CHANGE_PLAYER)
EVENT(GUIDE_CHANGE_LUCKYBOX)
EVENT(GUIDE_CHANGE_UI_SHOW, std::string)
EVENT(GUIDE_CHANGE_UI_HIDE, std::string)
EVENT(GUIDE_CHANGE_STATE, std::string)
EVENT(GUIDE_CLEAR_ENEMYLIST)            // an enemy has been pointed at
EVENT(GUIDE_TIPS_JUMP_RETURN, int32_t)  // a step, whose talk has been read

EVENT(GUIDE_UI_SHOW, GuideGameMode, int32_t, std::string)  // of a step, a command
EVENT(GUIDE_UI_CLEAR, int32_t)                             // what is shown of a step
EVENT(GUIDE_UICLEAR, GuideGameMode)                        // all of it
EVENT(GUIDE_SHOW_HIDE, int32_t, bool)                      // a step, for a while
EVENT(GUIDE_SHOW_STATE, bool)                              // all of them
EVENT(GUIDE_SHOW_TIPS, std::string, int32_t)               // a talk, and its step

// By the ids of their commands.
EVENT(GUIDE_SET_HERO_SHOP, std::string)
EVENT(GUIDE_SET_TASK, std::string)
EVENT(GUIDE_ADD_TASK_HERO, std::string)
EVENT(GUIDE_MAKE_HERO, std::string)
EVENT(GUIDE_MAKE_HYKES, std::string)

}  // namespace game::EVENT_DEFINE
