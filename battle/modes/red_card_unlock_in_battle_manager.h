#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "base/cell.h"
#include "base/published.h"
#include "battle/loop/state_digest.h"

namespace game {

struct UnlockTaskVO;

// Red heroes have to be earned: each card that a player brings has a task, and joins the player's cards when
// it is done.
class RedCardUnlockInBattleManager {
  public:
    struct UnlockedRedCardInfo {
        int32_t session_id;
        int32_t skin_id;
    };

    // A card without a task in the tables stays locked.
    void InitRedCard(int32_t session_id, int32_t skin_id);
    // Measures how far the players are. Answers the cards that were earned in this frame: by player, and then
    // by skin.
    std::vector<UnlockedRedCardInfo> FrameUpdate(int32_t current_wave);
    void Clear() { tasks_.Set({}); }
    void AddTo(StateDigest& digest) const;

    // For the screens, from any thread.
    bool CanUnlockRedCard(int32_t session_id, int32_t skin_id) const;
    std::string GetUnlockProgressDescription(int32_t session_id, int32_t skin_id) const;
    // All of the player's red cards that have a task, done or not.
    std::vector<int32_t> GetPlayerUnlockedRedCardSkinIds(int32_t session_id) const;

  private:
    struct RedCardUnlockTaskBase {
        explicit RedCardUnlockTaskBase(const UnlockTaskVO* config) : config(config) {}

        const UnlockTaskVO* const config;
        tolvi::Cell<int32_t> progress = 0;
        tolvi::Cell<bool> is_completed = false;
    };
    using OfPlayer = std::map<int32_t, std::shared_ptr<RedCardUnlockTaskBase>>;  // by skin

    std::shared_ptr<const RedCardUnlockTaskBase> Find(int32_t session_id, int32_t skin_id) const;

    tolvi::Published<std::map<int32_t, OfPlayer>> tasks_;  // by session id
};

}  // namespace game
