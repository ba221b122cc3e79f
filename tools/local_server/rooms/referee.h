#pragma once

#include <cstdint>
#include <vector>

#include "net/messages/battle_records.h"
#include "net/messages/payload.h"

namespace game {

// Fights a room's battle on the server, so that it knows what it can't believe clients. A room can have
// several battles at once, called parts, whose frames have the same numbers.
class Referee {
  public:
    virtual ~Referee() = default;

    // Whether a client of this part may send the command.
    virtual bool Allows(int32_t part, const D2D_CommondVO& command) const = 0;
    // Whether the referee can take another frame now. The players wait for it.
    virtual bool IsReady() = 0;
    // Takes the next frame of each part, and adds commands of its own.
    virtual void Judge(std::vector<D2D_SyncFrameAction>& frames) = 0;
    // It answers for players who have lost their connection, until they come back, and for those who sleep:
    // who is online, but has long given no command.
    virtual void StandInFor(std::vector<int32_t> lost, std::vector<int32_t> asleep) = 0;
    // Called when the last player of a part leaves, while others go on. Returns whether he keeps his place,
    // as nobody else is there, not even a robot: then it answers for him to the end.
    virtual bool KeepsPlaceOf(int32_t part, int32_t player) = 0;
    // Called when all players have left. The referee finishes the fight with the frames that it has.
    virtual void End() = 0;

    // Whether this part is over.
    virtual bool HasEnded(int32_t part) const = 0;
    // The result of a player who was there until this frame. If he left before the end, he has lost. Empty
    // while the referee hasn't reached the end yet.
    virtual Payload ResultOf(int32_t part, int32_t last_frame) const = 0;
};

}  // namespace game
