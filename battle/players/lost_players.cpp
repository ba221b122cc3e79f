#include "battle/players/lost_players.h"

INSTANCE(game::LostPlayers)
