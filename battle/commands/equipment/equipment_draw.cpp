#include "battle/commands/equipment/equipment_draw.h"

#include <algorithm>
#include <iterator>

#include "battle/commands/actor.h"
#include "battle/commands/equipment/equipment.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/draws.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/player_events.h"
#include "config/managers/items/shop_config_manager.h"

// Equipment by chance.
namespace game {

namespace {

std::vector<int32_t> LeftOf(const std::vector<int32_t>& candidates, const EquipmentDraw& draw) {
    const BaseGameDataInBattleManager* rules =
        draw.item_level == EquipmentDraw::exclusive_level && IsMode(draw.game_mode, draw.modes_with_cards)
            ? BaseGameDataInBattleManager::Of(draw.game_mode)
            : nullptr;
    std::vector<int32_t> left;
    std::copy_if(candidates.begin(), candidates.end(), std::back_inserter(left), [&](int32_t id) {
        const EquipmentConfigVO* item = ShopConfigManager::Instance().TryGetEquipmentVOByID(id);
        const int32_t kind = FieldOr(item, &EquipmentConfigVO::index, -1);
        const int32_t hero = FieldOr(item, &EquipmentConfigVO::hero_config_id, -1);
        return !draw.without_kinds.contains(kind) && (!rules || rules->Cards().HasHeroCard(hero));
    });
    return left;
}

}  // namespace

int32_t DrawEquipment(const std::vector<int32_t>& candidates, const EquipmentDraw& draw) {
    const std::vector<int32_t> left = LeftOf(candidates, draw);
    const int32_t* drawn = DrawOne(left);
    return drawn ? *drawn : -1;
}

void CelebrateExclusive(int32_t session_id, int32_t level) {
    constexpr int32_t lucky_emoji = 3;
    if (level != EquipmentDraw::exclusive_level + 1) return;
    ShowLive(EVENT_DEFINE::BATTLE_SEND_EMOJI_INDEX(session_id), lucky_emoji);
}

bool InGameShopManager::HasEquipment(const PlayerInGameVO& player, int32_t item_level) {
    return !LeftOf(player.GetEquipPool(item_level), {.game_mode = player.game_mode, .item_level = item_level})
                .empty();
}

int32_t InGameShopManager::CreateBattleEquipmentConfigId(int32_t session_id, int32_t item_level,
                                                         const std::set<int32_t>& has_equip_index) {
    const Actor actor(session_id);
    if (!actor) return -1;
    return DrawEquipment(
        actor.vo->GetEquipPool(item_level),
        {.game_mode = actor.vo->game_mode, .item_level = item_level, .without_kinds = has_equip_index});
}

Equipment InGameShopManager::CreateBattleEquipmentVO(int32_t session_id, int32_t item_level,
                                                     const std::set<int32_t>& has_equip_index) {
    return CreatEqipment(CreateBattleEquipmentConfigId(session_id, item_level, has_equip_index));
}

Equipment InGameShopManager::BlackShopCreateBattleEquipmentVO(GameMode game_mode, int32_t item_level,
                                                              const std::set<int32_t>& has_equip_index) {
    return CreatEqipment(
        DrawEquipment(BattleConfigManager::Instance().GetGachaItemList(item_level),
                      {.game_mode = game_mode, .item_level = item_level, .without_kinds = has_equip_index}));
}

}  // namespace game
