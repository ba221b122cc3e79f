#pragma once

#include "base/event.h"

// Events between the screens before a duel and their state.
namespace game::EVENT_DEFINE {

// Opens the leaderboards from the ranked screen.
EVENT(PVP_TO_RANKING)
// Scripts tell whether a season has a reward for the player.
EVENT(YVK_UPDATE_SEASON_REDDOT, bool)

// ---- duels in teams: the page of the week's run opens and closes
EVENT(PVP_2V2_OPEN_UI)
EVENT(PVP_2V2_CLOSE_UI)
// The player looks for any partner and opponents, stops looking, or wants to choose his partner.
EVENT(PVP_2V2_START_MATCHING)
EVENT(PVP_2V2_CANCEL_ROOM_UI)
EVENT(PVP_2V2_OPEN_ROOM_UI)
EVENT(PVP_2V2_BACK_MAIN_UI)
// The room looks for opponents, has found them, or was refused.
EVENT(PVP_2V2_START_MATCHING_SUCCESS)
EVENT(PVP_2V2_MATCHING_SUCCESS)
EVENT(PVP_2V2_MATCHING_ERROR)

}  // namespace game::EVENT_DEFINE
