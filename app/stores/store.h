#pragma once

namespace game {

// A family of what the client knows of the player: Store<Backpack>().GetItemCount(id). Who needs one includes
// its header alone, and is compiled again only with that. What holds them all is UserDBManager.
template <class Family>
Family& Store();

}  // namespace game
