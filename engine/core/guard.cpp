#include "engine/core/guard.h"

#include <exception>

#include "engine/core/error.h"
#include "engine/core/log.h"

namespace engine {

void LogCaught(std::string_view place) noexcept {
    try {
        try {
            throw;
        } catch (const Error& error) {
            LogError(place, ": ", error.what(), " (", NameOf(error.Kind()), ")");
        } catch (const std::exception& error) {
            LogError(place, ": ", error.what());
        } catch (...) {
            LogError(place, ": unknown failure");
        }
    } catch (...) {
        // No memory left for the message: going on matters more.
    }
}

}  // namespace engine
