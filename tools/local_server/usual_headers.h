// Precompiled for the server. Only headers that most of its sources include anyway, as a change to one
// rebuilds them all.
#pragma once

#include "config/managers/lookup.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/refusals.h"
