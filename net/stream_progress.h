#pragma once

#include <atomic>
#include <cstdint>

namespace tolvi {

// What a transport over TCP can tell besides: the system knows what has arrived at either end. So a slow line
// isn't taken for a dead one.
class StreamProgress {
  public:
    virtual ~StreamProgress() = default;

    void Follow(int socket) { socket_ = socket; }
    // Before it's closed.
    void Forget() { socket_ = -1; }

    // Whether the other end has said anything since the last call, or has taken some of much that waits for
    // it. For one thread.
    bool HasMoved();

  private:
    std::atomic<int> socket_ = -1;
    uint64_t received_ = 0;
    uint64_t taken_ = 0;
};

}  // namespace tolvi
