#pragma once

namespace game {

// A family of what the client knows of the player. Who needs one includes its header and this one, and is
// compiled again only when that family changes:
//
//     if (!Store<HeroCollection>().HasGveHero(skin_id)) ...
//     name_text->SetText(Store<UserCurrentDBVO>().name);
//
// What holds them all is UserDBManager.
template <class Family>
Family& Store();

}  // namespace game
