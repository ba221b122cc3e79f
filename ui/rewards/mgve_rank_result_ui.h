#pragma once

namespace game {

struct S2C_MGVEAllServerRewards;

// The place of the player's team in the week's ranking of all servers, and what it brings: a page of
// ResourcesTipUI.
struct MGVERankResultUI {
    // Nothing is shown of what he can no longer wear.
    static void Open(const S2C_MGVEAllServerRewards& data);
    // What came while he wasn't in the hall.
    static void OpenSaved();
};

}  // namespace game
