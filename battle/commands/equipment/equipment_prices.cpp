#include "battle/commands/equipment/equipment_prices.h"

#include "battle/players/player_in_game_vo.h"
#include "config/managers/items/shop_config_manager.h"

namespace game {

int32_t EquipmentPrices::Sale(const PlayerInGameVO& player, const PlayerInBattleEquipmentVO& item) {
    // All clients agree that traders get nothing.
    if (player.player_skill.skill_type == static_cast<int32_t>(PlayerSkillVO::Kind::CAI_YUAN_GUN_GUN)) {
        return 0;
    }
    const int32_t price = FieldOf(ShopConfigManager::Instance().GetEquipmentShopByLevel(item.level),
                                  &BlackStoreVO::equipment_sell);
    constexpr struct {
        int32_t level;
        TriggerBuffType buff;
    } raised[] = {{2, TriggerBuffType::add_blue_equipment_sell_price},
                  {3, TriggerBuffType::add_purple_equipment_sell_price},
                  {4, TriggerBuffType::add_orange_equipment_sell_price},
                  {6, TriggerBuffType::add_exclusive_equipment_sell_price}};
    for (const auto& [level, buff] : raised) {
        if (level == item.level) return price + player.GetBuffValue(buff).ToInt();
    }
    return price;
}

}  // namespace game
