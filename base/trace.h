#pragma once

#include <atomic>
#include <string_view>

namespace tolvi {

// What --trace writes to the log: a line for each message, event or battle command. Off, each costs a branch.
struct Trace {
    static inline constinit std::atomic<bool> messages{false};
    static inline constinit std::atomic<bool> events{false};
    static inline constinit std::atomic<bool> commands{false};

    // "messages,events" and so on. False, and nothing changes, when that can't be understood.
    static bool Choose(std::string_view names);
};

}  // namespace tolvi
