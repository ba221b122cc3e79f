#pragma once

namespace game {

// Gives their templates to "test/login" and "test/hall", which are laid out by their files, and to
// "test/mail", which is made from its fields.
void DefineTestScreens();

}  // namespace game
