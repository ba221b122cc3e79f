#pragma once

#include <cstdint>

#include "base/cell.h"
#include "base/concurrent_list.h"
#include "battle/loop/state_digest.h"
#include "battle/players/player_items.h"
#include "config/constants/game_mode.h"

namespace game {

// Equipment that all players of a battle may buy. Once it is open, the offers change from time to time.
class BlackStore {
  public:
    tolvi::ConcurrentList<Equipment> items;  // null where one was sold

    bool IsOpen() const { return is_open_; }
    int32_t NextOffers() const { return is_open_ ? next_refresh_shop_index_.Get() : 0; }  // frame; 0: never
    void Open(GameMode game_mode);
    // New offers, also before it opens.
    void Refresh(GameMode game_mode);
    void FrameUpdate(GameMode game_mode);
    void Clear();
    void AddTo(StateDigest& digest) const;

  private:
    int32_t Cooldown() const;

    tolvi::Cell<bool> is_open_ = false;
    tolvi::Cell<int32_t> next_refresh_shop_index_ = -1;  // frame
};

}  // namespace game
