#pragma once

#include <cstdint>

#include "ui/gve/room_replay_ui.h"

namespace game {

// A hero of a battle that is over, with the stars that he had there.
class ReplayHeroItem : public RoomReplayHeroItem {
  public:
    void SetHeroData(int32_t skin_id, int32_t star) { SetData({.hero_id = skin_id, .star = star}); }
};

}  // namespace game
