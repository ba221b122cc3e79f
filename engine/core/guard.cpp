/*
 * Throws the current exception again to learn its type, then logs what that type can tell. Outside
 * a catch block the bare throw would end the process.
 */
#include "engine/core/guard.h"

#include <exception>

#include "engine/core/error.h"
#include "engine/core/log.h"

namespace engine {

void LogCaught(std::string_view place, CodePlace here) noexcept {
    try {
        // Two levels, because a handler doesn't catch what its neighbours throw while they log.
        try {
            throw;
        } catch (const Error& error) {
            LogError({place, here}, ": ", error.what(), " (", NameOf(error.Kind()), "), thrown in ",
                     error.Place().Text());
        } catch (const std::exception& error) {
            LogError({place, here}, ": ", error.what());
        } catch (...) {
            LogError({place, here}, ": unknown failure");
        }
    } catch (...) {
        // No memory left for the message: going on matters more.
    }
}

}  // namespace engine
