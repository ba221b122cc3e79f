#include "tools/local_server/running_servers.h"

#include <fstream>
#include <sstream>

#include "engine/core/text.h"

namespace game {

std::string ServerIn(pid_t process) {
    constexpr int before_start_time = 18;  // words behind the state
    std::ifstream file(engine::Concat("/proc/", process, "/stat"));
    std::string text;
    std::getline(file, text, '\0');
    std::istringstream words(text.substr(text.rfind(')') + 1));  // the program's name may hold anything
    std::string state, word;
    words >> state;
    for (int i = 0; i <= before_start_time; ++i) words >> word;
    // One that has ended stays there until its parent asks how.
    return words && state != "Z" ? engine::Concat(process, '-', word) : std::string();
}

bool IsOtherServer(const std::string& name) {
    pid_t process = 0;
    return engine::ParseNumber(std::string_view(name).substr(0, name.find('-')), process) &&
           process != getpid() && ServerIn(process) == name;
}

}  // namespace game
