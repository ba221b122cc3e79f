#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/event.h"
#include "net/messages/account.h"

// What tutorials and guides wait for. Objects are named by their path, states by their name.
namespace game::EVENT_DEFINE {

EVENT(MAINTUTORIAL_FINISH)
EVENT(ON_MAINTUTORIAL_ITEM_EVENT)
EVENT(ON_MAINTUTORIAL_HERO_EVENT)
EVENT(ON_MAINTUTORIAL_LEVEL_EVENT)
EVENT(ON_TUTORIAL_BUTTON_EVENT, std::string)
EVENT(ON_TUTORIAL_GAME_UI_CHANGE_SHOW, std::string)
EVENT(ON_TUTORIAL_GAME_UI_CHANGE_HIDE, std::string)
EVENT(ON_TUTORIAL_GAME_STATE_CHANGE, std::string)

// What the steps of a tutorial ask of its battle: commands, by their ids,
EVENT(TUTORIAL_MAKE_ENEMY, std::string)
EVENT(TUTORIAL_MAKE_HERO, std::string)
EVENT(TUTORIAL_MAKE_SHOP, std::string)
EVENT(TUTORIAL_KILL_ALL_ENEMY, std::string)
EVENT(TUTORIAL_LOAD_EQUIPMENT, std::string)
EVENT(TUTORIAL_DELETE_HERO_FROM_BATTLE, std::string)
EVENT(TUTORIAL_MAKE_SHARE_HERO, std::string)
EVENT(TUTORIAL_MAKE_SHARE_EQUIP, std::string)
EVENT(TUTORIAL_MAKE_NEED_HERO, std::string)
EVENT(TUTORIAL_SET_PLAYER_POS, std::string)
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
// Its level is over.
EVENT(TUTORIAL_STOP)

EVENT(GUIDE_CHANGE_PLAYER)
EVENT(GUIDE_SET_HERO_SHOP, std::string)  // by the id of its command
EVENT(GUIDE_CHANGE_LUCKYBOX)
EVENT(GUIDE_CHANGE_UI_SHOW, std::string)
EVENT(GUIDE_CHANGE_UI_HIDE, std::string)
EVENT(GUIDE_CHANGE_STATE, std::string)

}  // namespace game::EVENT_DEFINE
