#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/core/bytes.h"
#include "tools/pack_content/source.h"

namespace game {

// The scripts in a folder, by their paths on the content host: their code, the files that they read, and a
// list of all that is signed with the key of this build.
std::map<std::string, engine::Bytes> SignScripts(std::map<std::string, engine::Bytes> sources,
                                                 std::string_view folder, Problems& problems);

}  // namespace game
