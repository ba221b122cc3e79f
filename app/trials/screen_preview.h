#pragma once

#include <string>

namespace game {

// A canvas with the screen of an address, which is made anew whenever a file of the assets has changed: for
// those at work on its layout file. Throws when no screen has the address.
void BuildScreenPreview(const std::string& address);
// The tables and texts that its things and names are in, and a new player who owns some of them, as packed in
// a folder.
void ReadContent(const std::string& folder);

}  // namespace game
