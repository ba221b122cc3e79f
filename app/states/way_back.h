#pragma once

#include <string_view>

namespace tolvi {
class StateMachine;
}

namespace game {

// From a page back to where the player has opened it. A room that he no longer holds is its mode's entry, and
// what no family has is the hall.
struct WayBack {
    static void To(tolvi::StateMachine& game, std::string_view state);
};

}  // namespace game
