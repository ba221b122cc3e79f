#pragma once

#include <string_view>
#include <utility>

#include "engine/core/code_place.h"

namespace engine {

// Inside a catch block: writes what was caught to the log, as an error of `place`.
void LogCaught(std::string_view place, CodePlace here = CodePlace::Here()) noexcept;

// Runs one callback so that its failure costs nobody else anything. Answers whether it came through.
template <class Body>
bool Guard(std::string_view place, Body&& body, CodePlace here = CodePlace::Here()) noexcept {
    try {
        std::forward<Body>(body)();
        return true;
    } catch (...) {
        LogCaught(place, here);
        return false;
    }
}

}  // namespace engine
