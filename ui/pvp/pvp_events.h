#pragma once

#include "base/event.h"

// What the screens before a duel ask of the state that they stand in, and what it tells them.
namespace game::EVENT_DEFINE {

// From the ranked screen to the leaderboards.
EVENT(PVP_TO_RANKING)
// Scripts tell whether a season has something for the player.
EVENT(YVK_UPDATE_SEASON_REDDOT, bool)

// Duels in teams: the page of the week's run opens and closes.
EVENT(PVP_2V2_OPEN_UI)
EVENT(PVP_2V2_CLOSE_UI)
// The player wants to fight with whoever comes, and doesn't any more; he wants to choose his partner.
EVENT(PVP_2V2_START_MATCHING)
EVENT(PVP_2V2_CANCEL_ROOM_UI)
EVENT(PVP_2V2_OPEN_ROOM_UI)
EVENT(PVP_2V2_BACK_MAIN_UI)
// His room looks for opponents, has found them, or was refused.
EVENT(PVP_2V2_START_MATCHING_SUCCESS)
EVENT(PVP_2V2_MATCHING_SUCCESS)
EVENT(PVP_2V2_MATCHING_ERROR)

}  // namespace game::EVENT_DEFINE
