// Precompiled for the server: what most batches of its sources include anyway, since a change here rebuilds
// all of them.
#pragma once

#include "config/managers/lookup.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/refusals.h"
