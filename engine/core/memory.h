#pragma once

#include <cstdint>

namespace engine {

// How the process keeps memory that nobody uses any more. At its start: whatever is large goes back to the
// system as soon as it's free, and threads share what's left of the rest.
void KeepLittleMemory();
// At a moment when much has just been freed. Takes some milliseconds, on any thread.
void GiveBackMemory();
// Bytes that the process holds, without those that only repeat a file.
int64_t HeldMemory();
// Bytes that somebody has asked for and not yet given back.
int64_t UsedMemory();

}  // namespace engine
