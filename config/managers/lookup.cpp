#include "config/managers/lookup.h"

#include <mutex>
#include <string>
#include <unordered_set>

#include "engine/core/log.h"

namespace game {

void ReportMissing(std::string_view message) {
    constexpr size_t remembered = 10000;
    static std::mutex mutex;
    static std::unordered_set<std::string> reported;
    {
        const std::lock_guard lock(mutex);
        if (reported.size() >= remembered || !reported.emplace(message).second) return;
    }
    engine::LogError(message);
}

}  // namespace game
