#pragma once

#include <string>

#include "base/event.h"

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

EVENT(GUIDE_CHANGE_PLAYER)
EVENT(GUIDE_CHANGE_LUCKYBOX)
EVENT(GUIDE_CHANGE_UI_SHOW, std::string)
EVENT(GUIDE_CHANGE_UI_HIDE, std::string)
EVENT(GUIDE_CHANGE_STATE, std::string)

}  // namespace game::EVENT_DEFINE
