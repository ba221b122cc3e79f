#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <vector>

#include "base/fixed_array.h"
#include "base/published.h"
#include "battle/loop/state_digest.h"
#include "battle/modes/red_card_unlock_in_battle_manager.h"
#include "battle/players/player_items.h"
#include "engine/core/ref.h"

namespace game {

// The hero cards that each player can draw in a battle: what the player owns and has not banned. Only the
// battle changes them; queries work on any thread.
class CardPools {
  public:
    // Skins by colour: blue, purple, orange, red.
    using Tiers = std::vector<std::vector<int32_t>>;
    enum class RedCards { ByTask, AtOnce };
    // What the players' lists of heroes are good for: they ban them, or don't, or these are all that they
    // bring.
    enum class Bans { Hold, Lifted, AreChoice };

    // Some modes leave base heroes out.
    void Init(const tolvi::FixedArray<engine::Shared<const PlayerRoomInfoVO>>& players, RedCards red_cards,
              const std::vector<int32_t>& without = {}, Bans bans = Bans::Hold);
    // For training: all heroes that there are, for this player alone.
    void InitWithAll(int32_t session_id);
    // Red cards whose tasks are done join the others.
    void FrameUpdate(int32_t current_wave);
    void Clear();

    // In rising order; empty for an unknown player.
    Tiers GetCardPool(int32_t session_id) const;
    bool IsCardInPlayerPool(int32_t session_id, int32_t skin_id) const;
    // Whether any player brings this hero. Red heroes do not count.
    bool HasHeroCard(int32_t skin_id) const;
    // The player's card of this hero, whatever its skin; -1 without one.
    int32_t GetCardConfigID(int32_t session_id, int32_t skin_id) const;
    // For a hero that the player has got meanwhile.
    void AddHeroToCardPool(int32_t session_id, int32_t new_skin_id);
    // Nothing is added unless the other card was there.
    void ChangeCardPool(int32_t session_id, int32_t remove_skin_id, int32_t new_skin_id);

    // The others are gone for everybody. Each style is a bit.
    void KeepStyles(int32_t styles);

    void AddTo(StateDigest& digest) const;

    const RedCardUnlockInBattleManager& RedTasks() const { return red_tasks_; }

  private:
    tolvi::Published<std::map<int32_t, Tiers>> pools_;  // by session id; as they were added
    tolvi::Published<std::set<int32_t>> heroes_;        // original ids
    RedCardUnlockInBattleManager red_tasks_;
};

}  // namespace game
