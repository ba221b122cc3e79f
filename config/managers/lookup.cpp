/*
 * Logs what the tables lack, each message once, by remembering the logged texts for the life of
 * the process.
 */
#include "config/managers/lookup.h"

#include <mutex>
#include <string>
#include <unordered_set>

#include "engine/core/log.h"
#include "engine/core/type_name.h"

namespace game {

void ReportMissing(std::string_view message) {
    constexpr size_t remembered = 10000;
    static std::mutex mutex;
    static std::unordered_set<std::string> reported;
    {
        const std::lock_guard lock(mutex);
        // With 10000 texts remembered, further new ones are dropped unlogged, which bounds the
        // set.
        if (reported.size() >= remembered || !reported.emplace(message).second) return;
    }
    // The lock is already released here, so logging doesn't hold up other threads.
    engine::LogError(message);
}

void ReportMissingRow(const std::type_info& type, const engine::TextPiece& key) {
    ReportMissing(engine::Concat("no ", engine::ShortTypeName(type), " ", key.Text()));
}

}  // namespace game
