#pragma once

#include <cstdint>

#include "tools/local_server/calendar.h"

namespace game {

// The day that players know of, for GameService::Remember. Who is there when the next one begins is told.
struct KnownDay {
    int64_t day = Calendar::Today();
};

}  // namespace game
