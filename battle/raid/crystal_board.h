#pragma once

#include <cstdint>
#include <map>

#include "battle/loop/state_digest.h"
#include "battle/raid/raid_vo.h"

namespace game {

// What each room has left of what its phase is about: its crystal, or its dragon. Reports only ever lower it,
// so that copies of them change nothing.
class CrystalBoard {
  public:
    // Full, in every room that takes part: the health of its level.
    explicit CrystalBoard(const RaidRoom& room);

    void Lower(int32_t room_index, int32_t hp);
    // Tells the screens once a tick, when something has changed.
    void Update();
    void Show() const;
    void AddTo(StateDigest& digest) const;

  private:
    std::map<int32_t, int32_t> current_hp_;  // by room
    bool need_update_hp_ = false;
};

// The health that the level of a room gives to it; 0 for a room that there is not.
int32_t HpOfRoom(const RaidRoom& room, int32_t room_index);

}  // namespace game
