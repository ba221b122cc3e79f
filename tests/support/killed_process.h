#pragma once

#include <functional>

namespace test {

// Runs endless work in a process of its own, kills it at a random moment, and then asks here whether it got
// anywhere; until it did so many times. Tunes the moments so that about half of the rounds do, however slow
// the machine. The work must not rely on threads that this process has started.
void KillAtRandomMoments(int successes, const std::function<void()>& endless_work,
                         const std::function<bool()>& got_anywhere);

}  // namespace test
