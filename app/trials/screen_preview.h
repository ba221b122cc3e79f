#pragma once

#include <string>

namespace game {

// A canvas with the screen of an address, which is made anew whenever a file of the assets has changed: for
// those at work on its layout file. Throws when no screen has the address.
void BuildScreenPreview(const std::string& address);

}  // namespace game
