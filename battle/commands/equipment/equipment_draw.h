#pragma once

#include <cstdint>
#include <set>
#include <vector>

#include "battle/loop/mode_family.h"
#include "battle/players/player_items.h"

namespace game {

class PlayerInGameVO;

// Which items may come out. Their levels count from 0 here; the highest ones are each for one hero.
struct EquipmentDraw {
    static constexpr int32_t exclusive_level = 5;
    static constexpr uint32_t usual_modes = ModeFamily::with_cards & ~ModeFamily::versus;

    GameMode game_mode = GameMode::no_in_game;
    int32_t item_level = 0;
    std::set<int32_t> without_kinds = {};
    // Where items for a hero come only when the battle has its card.
    uint32_t modes_with_cards = usual_modes;
};

// An id from the list, or -1 when none is left. It counts as one draw in any case.
int32_t DrawEquipment(const std::vector<int32_t>& candidates, const EquipmentDraw& draw);

// The player who got an item for one hero shows it. Levels of items count from 1.
void CelebrateExclusive(int32_t session_id, int32_t level);

namespace InGameShopManager {

// Equipment by chance, of a level from 0 and none of these kinds. -1, or null, when nothing is left; that is
// a draw too. The black store does not ask what the player's own items are.
int32_t CreateBattleEquipmentConfigId(int32_t session_id, int32_t item_level,
                                      const std::set<int32_t>& has_equip_index = {});
Equipment CreateBattleEquipmentVO(int32_t session_id, int32_t item_level,
                                  const std::set<int32_t>& has_equip_index = {});
Equipment BlackShopCreateBattleEquipmentVO(GameMode game_mode, int32_t item_level,
                                           const std::set<int32_t>& has_equip_index = {});
// Whether the player can draw one of that level.
bool HasEquipment(const PlayerInGameVO& player, int32_t item_level);

}  // namespace InGameShopManager

}  // namespace game
