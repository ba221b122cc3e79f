#pragma once

#include <string>

namespace game {

// A recorded battle to be fought again, without a display.
struct ReplayRequest {
    enum class Then { Compare, Record };  // Record: as it goes now is how it has to go

    std::string name;        // "all" for each of them
    std::string recordings;  // folder
    std::string tables;      // folder of packed tables
    Then then = Then::Compare;
};

// Prints how each has gone. Answers whether all went as recorded.
bool RunReplay(const ReplayRequest& request);

}  // namespace game
