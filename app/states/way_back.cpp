#include "app/states/way_back.h"

#include "app/rooms/rooms.h"
#include "base/state_machine.h"

namespace game {

namespace {

bool is_taken = false;

}  // namespace

void WayBack::To(tolvi::StateMachine& game, std::string_view state) {
    const std::string_view left = state;
    if (const RoomRules* rules = Rooms::PreparedIn(state)) {
        const RoomRules* current = Rooms::Current();
        if (!current || current->prepare != state) state = rules->entry;
    }
    is_taken = state == left;
    game.SetState(game.GetState<tolvi::BasicState>(state) ? state : "GAME_STATE_MAIN");
    is_taken = false;
}

bool WayBack::IsTaken() {
    return is_taken;
}

}  // namespace game
