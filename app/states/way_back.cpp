#include "app/states/way_back.h"

#include <string>
#include <utility>

#include "app/rooms/rooms.h"
#include "base/state_machine.h"

namespace game {

namespace {

constexpr std::string_view hall = "GAME_STATE_MAIN";

bool is_taken = false;
std::string returns_to;  // until he is there; empty when he can only go to another page

std::string_view OfRoom(std::string_view state) {
    const RoomRules* rules = Rooms::PreparedIn(state);
    const RoomRules* current = Rooms::Current();
    const bool is_held = current && current->prepare == state;
    return rules && !is_held && !rules->opens_anew ? rules->entry : state;
}

}  // namespace

void WayBack::To(tolvi::StateMachine& game, std::string_view state) {
    const std::string_view there = OfRoom(state);
    is_taken = there == state;
    returns_to = is_taken ? there : "";
    game.SetState(game.GetState<tolvi::BasicState>(there) ? there : hall);
    is_taken = false;
}

bool WayBack::IsTaken() {
    return is_taken;
}

bool WayBack::Arrive(std::string_view page) {
    return std::exchange(returns_to, {}) == page;
}

}  // namespace game
