#pragma once

#include <cstdint>

#include "engine/core/callback.h"

namespace game {

// Reminds the leader of a room once of its empty seats: he can invite players, or, some time after he has
// done that, wait for them.
class RoomReminder {
  public:
    enum class CALLTIPS_TYPE { Nothing, Call, EmptySeats };

    // Called when the player comes into the room.
    void Begin();
    // Begins to count the time anew.
    void SetCallTime(CALLTIPS_TYPE about);
    // Called once a frame.
    void Update();

  private:
    CALLTIPS_TYPE about_ = CALLTIPS_TYPE::Nothing;
    int64_t due_ = -1;  // ms of the server's clock
    bool is_told_ = false;
};

}  // namespace game
