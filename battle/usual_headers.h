// Precompiled for battles: what most batches of their sources include anyway, since a change here rebuilds
// all of them.
#pragma once

#include "battle/combat/heroes/basic_hero.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/show.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/units/unit_records.h"
#include "config/managers/battles/battle_config.h"
#include "config/managers/lookup.h"
#include "config/records/enemies.h"
