#pragma once

namespace game {

// Gives the screens that states load by address their templates.
void DefineLoginScreens();

}  // namespace game
