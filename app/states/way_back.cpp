#include "app/states/way_back.h"

#include <algorithm>
#include <iterator>

#include "app/rooms/rooms.h"
#include "app/states/game_state_main.h"
#include "base/state_machine.h"
#include "config/constants/mode_type.h"

namespace game {

namespace {

// Where rooms of modes begin that have no screens yet.
struct Room {
    std::string_view state, entry;
    EModType mode = EModType::None;  // whose screen the hall opens, as its entry
};
constexpr Room rooms[] = {
    {"GAME_STATE_ENDLESS_PREPARE", "GAME_STATE_ENDLESS_MAIN"},
    {"GAME_STATE_PVP_PREPAER", "GAME_STATE_MAIN"},
    {"GAME_STATE_PVP_2V2_PREPAER", "GAME_STATE_MAIN", EModType::PVP2V2},
    {"GAME_STATE_BSYZ_PREPARE", "GAME_STATE_BSYZ_CREATEROOM"},
};

}  // namespace

void WayBack::To(tolvi::StateMachine& game, std::string_view state) {
    if (const RoomRules* rules = Rooms::PreparedIn(state)) {
        const RoomRules* current = Rooms::Current();
        if (!current || current->prepare != state) state = rules->entry;
    } else if (const auto room = std::ranges::find(rooms, state, &Room::state); room != std::end(rooms)) {
        if (room->mode != EModType::None)
            return game.SetState(room->entry, {GameStateMain::back_to_mode, room->mode});
        state = room->entry;
    }
    game.SetState(game.GetState<tolvi::BasicState>(state) ? state : "GAME_STATE_MAIN");
}

}  // namespace game
