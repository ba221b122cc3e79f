#pragma once

#include <cstddef>

namespace test {

// Bytes that all threads together have asked for and not given back. 0 with a sanitizer, which keeps its own
// books.
size_t HeldMemory();

}  // namespace test
