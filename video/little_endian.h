#pragma once

#include <cstddef>
#include <cstring>
#include <type_traits>

#include "engine/core/bytes.h"

namespace game {

// A number out of a file, as it lies there: this machine's order. The bytes are there.
template <class Number>
requires std::is_arithmetic_v<Number> Number Little(engine::ByteView file, size_t at) {
    Number number;
    std::memcpy(&number, &file[at], sizeof number);
    return number;
}

}  // namespace game
