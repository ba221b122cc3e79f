/*
 * Serves game settings from rows looked up by their index field. InitData builds that index and
 * unpacks three of its rows into maps from id to value; the getters then read both through
 * Lookup(). An absent row makes a getter answer 0 or false, but if one of the three unpacked rows
 * is absent, building the index throws.
 */
#include "config/managers/lobby/system_config_manager.h"

namespace game {

namespace {

constexpr int32_t show_vip_shop_items = 10030;
constexpr int32_t main_attribute_coefficient = 10100;
constexpr int32_t equip_need_points = 10101;
constexpr SYSTEMCONFIG_ID hero_extras[] = {SYSTEMCONFIG_ID::HERO_SOUL_EXTRA_0,
                                           SYSTEMCONFIG_ID::HERO_SOUL_EXTRA_1,
                                           SYSTEMCONFIG_ID::HERO_SOUL_EXTRA_2};

}  // namespace

void SystemIndex::InitData(const SystemConfigVO& table) {
    system_dict = LastBy(table.system, &SystemVO::index);
    for (size_t slot = 0; slot < hero_extra_values.size(); ++slot) {
        const SystemVO* row = Find(system_dict, static_cast<int32_t>(hero_extras[slot]));
        if (!row) {
            engine::Throw(engine::ErrorKind::Format, engine::Concat("there is no row ", hero_extras[slot]));
        }
        const std::vector<int32_t>& ids_and_values = row->param;
        // The pairs lie flat: {7, 20, 9, 35} gives 7 -> 20 and 9 -> 35. An odd item at the end is
        // left out.
        for (size_t at = 0; at + 1 < ids_and_values.size(); at += 2) {
            hero_extra_values[slot][ids_and_values[at]] = ids_and_values[at + 1];
        }
    }
}

bool SystemConfigManager::IsShowVipShopItem() const {
    return FieldOf(GetSystemVOByIndex(show_vip_shop_items), &SystemVO::intvalue) == 1;
}

int32_t SystemConfigManager::GetMainAttributeCoefficient() const {
    return FieldOf(GetSystemVOByIndex(main_attribute_coefficient), &SystemVO::intvalue);
}

int32_t SystemConfigManager::GetEquipNeedPoint(int32_t equip_lv) const {
    constexpr int32_t lowest_level = 3;
    if (equip_lv < lowest_level) return 0;
    // The list starts at level 3, so level 5 reads position 2. Past its end, or without the row,
    // the answer is 0.
    return ItemAt(FieldOf(GetSystemVOByIndex(equip_need_points), &SystemVO::param), equip_lv - lowest_level);
}

int32_t SystemConfigManager::GetHeroSoulExtraValue(int32_t index, int32_t id) const {
    const auto& slots = Lookup().hero_extra_values;
    // Checked before 1 is subtracted, since index 0 would wrap to a huge unsigned slot.
    if (index < 1 || static_cast<size_t>(index) > slots.size()) return 0;
    const int32_t* value = slots[static_cast<size_t>(index) - 1].Find(id);
    return value ? *value : 0;
}

}  // namespace game

INSTANCE(game::SystemConfigManager)
