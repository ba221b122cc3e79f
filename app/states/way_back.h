#pragma once

#include <string_view>

namespace tolvi {
class StateMachine;
}

namespace game {

// From a page back to where the player has opened it. A room that he no longer holds is its mode's entry,
// unless it opens anew, and what no family has is the hall.
struct WayBack {
    static void To(tolvi::StateMachine& game, std::string_view state);
    // For a state that is asked for (its Init): the player comes back to it, and goes on where he was. So who
    // has opened it is still the same, or two pages would lead back to each other for ever.
    static bool IsTaken();
    // A page is there. Answers whether he has come back to it.
    static bool Arrive(std::string_view page);
};

}  // namespace game
