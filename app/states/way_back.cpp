#include "app/states/way_back.h"

#include <algorithm>
#include <iterator>

#include "app/states/game_state_main.h"
#include "base/state_machine.h"
#include "config/constants/mode_type.h"

namespace game {

namespace {

// Rooms are entered with their record, which a page doesn't have.
struct Room {
    std::string_view state, entry;
    EModType mode = EModType::None;  // whose screen the hall opens, as its entry
};
constexpr Room rooms[] = {
    {"GAME_STATE_GVE_PREPAER", "GAME_STATE_GVE_CREATROOM"},
    {"GAME_STATE_MGVE_PREPAER", "GAME_STATE_GVE_CREATROOM"},
    {"GAME_STATE_ENDLESS_PREPARE", "GAME_STATE_ENDLESS_MAIN"},
    {"GAME_STATE_TOWER_PREPARE", "GAME_STATE_TOWER_MAIN"},
    {"GAME_STATE_PVP_PREPAER", "GAME_STATE_RANK_PVP_PREPAER"},
    {"GAME_STATE_PVP_2V2_PREPAER", "GAME_STATE_MAIN", EModType::PVP2V2},
    {"GAME_STATE_BSYZ_PREPARE", "GAME_STATE_BSYZ"},
    {"GAME_STATE_YLQY_PREPARE", "GAME_STATE_YLQY"},
};

}  // namespace

void WayBack::To(tolvi::StateMachine& game, std::string_view state) {
    const auto room = std::find_if(std::begin(rooms), std::end(rooms),
                                   [&](const Room& room) { return room.state == state; });
    if (room != std::end(rooms) && room->mode != EModType::None)
        return game.SetState(room->entry, {GameStateMain::back_to_mode, room->mode});
    if (room != std::end(rooms)) state = room->entry;
    game.SetState(game.GetState<tolvi::BasicState>(state) ? state : "GAME_STATE_MAIN");
}

}  // namespace game
