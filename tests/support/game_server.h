#pragma once

#include "tools/far_end/game_server.h"

namespace test {
using far_end::GameServer;
}
