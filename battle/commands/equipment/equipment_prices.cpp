#include "battle/commands/equipment/equipment_prices.h"

#include <algorithm>

#include "battle/players/player_in_game_vo.h"
#include "config/managers/items/shop_config_manager.h"

namespace game {

namespace {

int32_t UsualSale(const PlayerInGameVO& player, const PlayerInBattleEquipmentVO& item) {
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

}  // namespace

int32_t EquipmentPrices::Sale(const PlayerInGameVO& player, const PlayerInBattleEquipmentVO& item) {
    const int32_t price = UsualSale(player, item);
    const PlayerSkillVO& skill = player.player_skill;
    if (skill.skill_type != static_cast<int32_t>(PlayerSkillVO::SKILL_TYPE::CAI_YUAN_GUN_GUN)) return price;
    return PlayerSkillVO::SHANG_YE_TOU_NAO_Utils(price, item.level, skill.is_wake).ToInt();
}

int32_t EquipmentPrices::Box(const PlayerInGameVO& player, const BlackStoreVO& box) {
    const engine::Fixed less = player.GetBuffValue(TriggerBuffType::reduce_random_equipment_box_cost);
    return (box.random_box_level_cost * (100 - less) / 100).ToInt();
}

int32_t EquipmentPrices::Item(const PlayerInGameVO& player, const BlackStoreVO& row) {
    const engine::Fixed more =
        player.GetBuffValue(TriggerBuffType::change_black_equip_shop_buy_equip_cost) / 100;
    return std::max(0, (row.equipment_cost * (1 + more)).ToInt());
}

}  // namespace game
