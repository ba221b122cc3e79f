#pragma once

#include <string>

#include "base/event.h"

namespace game::EVENT_DEFINE {

EVENT(OPEN_READ_MAIL, std::string)       // the id of the letter
EVENT(REFRESH_REWARD_MAIL, std::string)  // the server has changed this letter
EVENT(MAIL_JUMP_SETTING)

}  // namespace game::EVENT_DEFINE
