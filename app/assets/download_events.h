#pragma once

#include <string>

#include "base/event.h"

// Of what is fetched while the game goes on.
namespace game::EVENT_DEFINE {

EVENT(DOWNLOAD_FILE_FINISH, std::string, bool)    // its key, and whether it has come
EVENT(DOWNLOAD_IMAGE_FINISH)                      // the pictures
EVENT(DOWNLOAD_BUNDLE_FINISH, std::string, bool)  // either: then it's also booked
EVENT(DOWNLOAD_FILE_ALL_FINISH)
EVENT(DOWNLOAD_CENTER_UPDATE)  // what runs or waits has changed

// Of a look at what the device has.
EVENT(AUTO_CHECK_PERCENT, float)  // 0 to 1
EVENT(AUTO_CHECK_ERROR)           // some of it was damaged
EVENT(AUTO_CHECK_FINISH)          // or nothing

}  // namespace game::EVENT_DEFINE
