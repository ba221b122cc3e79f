#pragma once

namespace game {

struct S2C_MGVEAllServerRewards;

// The rank of the player's team among all servers this week, and the reward: a page of ResourcesTipUI.
struct MGVERankResultUI {
    // Leaves out ornaments whose time is over.
    static void Open(const S2C_MGVEAllServerRewards& data);
    // Opens the result that came while the player wasn't in the hall.
    static void OpenSaved();
};

}  // namespace game
