#pragma once

#include <cstdint>

namespace engine {

// At the start of a process: threads share the memory that nobody uses any more.
void KeepLittleMemory();
// At a moment when much has just been freed. Takes some milliseconds, on any thread.
void GiveBackMemory();
// Bytes that the process holds, without those that only repeat a file.
int64_t HeldMemory();
// Bytes that somebody has asked for and not yet given back.
int64_t UsedMemory();

}  // namespace engine
