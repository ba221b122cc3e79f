#pragma once

#include <string>
#include <unistd.h>

namespace game {

// Several servers can share the players, and what one has under way the others must leave alone until it
// ends. The name of a server is that of its process, and no later one gets it.
std::string ServerIn(pid_t process = getpid());
// Whether a server with this name still runs, and isn't this one.
bool IsOtherServer(const std::string& name);

}  // namespace game
