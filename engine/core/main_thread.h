#pragma once

#include <functional>

namespace engine {

// Everything that touches a scene or a screen runs on the main thread. Other threads hand work over here;
// the frame loop runs it in order, each item in the world of whoever posted it.
class MainThread {
  public:
    // The calling thread is the main thread from now on.
    static void Claim();
    static bool IsCurrent();

    // From any thread. Runs in a later pump, never inside this call.
    static void Post(std::function<void()> work);

    // Runs what was posted before the call. An item that throws is logged.
    static void Pump();
    // Drops everything that waits, without running it.
    static void Clear();
};

}  // namespace engine
