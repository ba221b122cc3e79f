#pragma once

namespace game {

// Gives "test/login" and "test/mail" their templates: the one laid out by its file, the other by its fields.
void DefineTestScreens();

}  // namespace game
