#pragma once

#include <cstdint>

#include "engine/core/callback.h"

namespace game {

// Tells the leader of a room, once while he's there, what to do about empty seats: to call others, or, some
// time after he has, to wait for them.
class RoomReminder {
  public:
    enum class About { Nothing, Call, EmptySeats };

    // The player stands in the room.
    void Begin();
    // From now on it counts anew.
    void SetCallTime(About about);
    // Once a frame.
    void Update();

  private:
    About about_ = About::Nothing;
    int64_t due_ = -1;  // ms of the server's clock
    bool is_told_ = false;
};

}  // namespace game
