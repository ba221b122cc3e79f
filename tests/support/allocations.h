#pragma once

#include <cstddef>

namespace test {

// How often the calling thread has asked for memory. Not with sanitizers, which check more with an operator
// new of their own.
#if defined(__SANITIZE_ADDRESS__) || defined(__SANITIZE_THREAD__)
inline constexpr bool counts_allocations = false;
#else
inline constexpr bool counts_allocations = true;
#endif
int Allocations();
// Bytes that all threads together have asked for and not given back.
size_t HeldMemory();

}  // namespace test
