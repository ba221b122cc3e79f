#pragma once

#include <string>

#include "base/event.h"

// What is shown while the client starts.
namespace game::EVENT_DEFINE {

EVENT(DOWNLOAD_ERROR_TIP, std::string, std::string)  // title, text
EVENT(CHECK_ERROR_TIP_RETRY)                         // the player wants to try again
EVENT(SHOW_MEMORY_SIZEUI)
EVENT(SHOW_VERSION, bool)
EVENT(LOAD_LOGO_VIDEO)
EVENT(UPDATE_LOGO_VIDEO)

}  // namespace game::EVENT_DEFINE
