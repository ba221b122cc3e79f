#pragma once

#include <cstdint>
#include <vector>

#include "battle/players/player_items.h"
#include "engine/core/callback.h"
#include "engine/ui/widget.h"

namespace game {

class MainConfirmUI;
class PlayerInGameVO;

// The result of merging these items.
struct SynthesisOutcome {
    static SynthesisOutcome Of(const PlayerInGameVO& me, const std::vector<Equipment>& items);
    // Whether the battle has what items of this level may become.
    static bool IsThereAbove(const PlayerInGameVO& me, int32_t level);

    int32_t merged = 0;     // of them; three become one
    int32_t equip_id = -1;  // of three that are the same; others become any item of their level
    int32_t level = 0;      // of the first ones that are merged
    int32_t chance = 0;     // percent that they become one level higher
    bool are_same = false;
};

// Merges items for a panel, and tells what has come of them.
class EquipmentMerge {
  public:
    // Asks first, as items that heroes wear may be among them. `forget` drops the panel's choice, as what is
    // left over would be merged with the next ones.
    void Ask(const engine::Widget<MainConfirmUI>& question, const std::vector<Equipment>& items,
             const engine::Callback<void()>& forget);
    // After each change of the backpack.
    void ShowMade(const PlayerInGameVO& me);
    // The battle has refused it, or nobody looks any more.
    void Forget() { merged_level_ = 0; }

  private:
    void Merge(const std::vector<Equipment>& items);

    int32_t merged_level_ = 0;  // of those that are being merged; 0: none
    int32_t latest_smid_ = 0;   // when they were
};

}  // namespace game
