#include "app/states/way_back.h"

#include "app/rooms/rooms.h"
#include "base/state_machine.h"

namespace game {

void WayBack::To(tolvi::StateMachine& game, std::string_view state) {
    if (const RoomRules* rules = Rooms::PreparedIn(state)) {
        const RoomRules* current = Rooms::Current();
        if (!current || current->prepare != state) state = rules->entry;
    }
    game.SetState(game.GetState<tolvi::BasicState>(state) ? state : "GAME_STATE_MAIN");
}

}  // namespace game
