#pragma once

#include <cstddef>

namespace test {

// How often the calling thread has asked for memory. Not with the address sanitizer, which checks more with
// an operator new of its own.
#if defined(__SANITIZE_ADDRESS__)
inline constexpr bool counts_allocations = false;
#else
inline constexpr bool counts_allocations = true;
#endif
int Allocations();
// Bytes that all threads together have asked for and not given back.
size_t HeldMemory();

}  // namespace test
