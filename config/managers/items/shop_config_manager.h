/*
 * Gives read access to equipment, formulas and battle shops. Plain lookups go straight to the
 * loaded table through Data(), while those by index, hero or ingredient use the maps that
 * EquipmentIndex::InitData derives from it. Pointers and references that come back lead into that
 * shared data, so callers must not keep them beyond its life. Some tables count from 0 and others
 * from 1, and the getters do the shift, so callers pass the level or id as the game knows it.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "config/managers/items/shop_purchases.h"

namespace game {

// The shop table: equipment and the shops of a battle; purchases are below, in ShopPurchases.
class ShopConfigManager : public ShopPurchases {
  public:
    // Null for an unknown id, which IsSmeltEquip relies on.
    const EquipmentConfigVO* TryGetEquipmentVOByID(int32_t id) const {
        return Data().equipment_config.Find(id);
    }
    // Both parts go into one number by KeyOf, the same function that InitData uses to store the
    // rows; a change to it must serve both sides.
    const EquipmentConfigVO* TryGetEquipmentVOByIndex(int32_t index, int32_t level) const {
        return Find(Equipment().equipment_config_index_dict, EquipmentIndex::KeyOf(index, level));
    }
    // 0 for a hero that has none.
    int32_t GetExclusiveEquipmentByHeroID(int32_t hero_config_id) const {
        const int32_t* id = Equipment().exclusive_equipment_dict.Find(hero_config_id);
        return id ? *id : 0;
    }
    // The whole table by equipment id, including rows that the equipment book leaves out.
    const tolvi::RowMap<int32_t, EquipmentConfigVO>& GetEquipmentDict() const {
        return Data().equipment_config;
    }
    // The equipment book, by index.
    const RowGroups<int32_t, EquipmentConfigVO>& GetMyEquipmentDict() const {
        return Equipment().myEquipList_Dic;
    }
    // Holds just the rows with is_special 1, in the order of the table.
    const std::vector<const EquipmentConfigVO*>& SpecialEquipList(int32_t index) const {
        return FindAll(Equipment().special_equip_list_dic, index);
    }

    // Chances, in percent. Equipment levels count from 1.
    int32_t GetEquipmentSynthesisProbability(int32_t equip_level) const {
        // Level 1 reads item 0.
        return ItemAt(Data().equipment_synthesis_probability, equip_level - 1);
    }
    // The index counts from 0 and is used unshifted, unlike the equipment level above.
    const std::vector<int32_t>& GetEquipmentBossPercent(int32_t index) const {
        return ItemAt(Data().equipment_boss_percent, index);
    }
    const std::vector<int32_t>& GetSmeltEquipmentBossPercent(int32_t index) const {
        return ItemAt(Data().smelt_equipment_boss_percent, index);
    }
    // Here the level is the position itself, so level 1 reads the second list.
    const std::vector<int32_t>& GetSmeltGachaItemList(int32_t level) const {
        return ItemAt(Data().smelt_equipment_gacha_list, level);
    }

    const EquipmentFormulaVO* GetEquipFormulaVO(int32_t id) const {
        return Required(Data().equipment_formula, id);
    }
    // Ids of the formulas, which GetEquipFormulaVO takes.
    const std::vector<int32_t>& GetEquipmentFormulaList() const { return Data().equipment_formula.Keys(); }
    // The formulas that take equipment of this index.
    const std::vector<int32_t>& GetSmeltFormula(int32_t equip_index) const {
        return FindAll(Equipment().equipment_formula_dict, equip_index);
    }
    // Whether a formula makes it.
    bool IsSmeltEquip(int32_t equipment_id) const;
    const FormulaLevelUpVO* GetFormulaLvUpVO(int32_t level) const {
        return Required(Data().formula_level_up, level);
    }
    // Depends on the order of the rows: the last one whose quality the hero reaches decides.
    int32_t GetFormulaSlotNum(int32_t hero_quality) const;
    // Takes the last row for the largest, so a row with fewer slots must not be added at the end.
    int32_t GetFormulaSlotLimit() const {
        return FieldOf(LastRow(Data().formula_slot), &FormulaSlotVO::slot_num);
    }

    // The last row serves higher levels.
    const HeroShop* GetHeroShop(int32_t level) const { return NearestRow(Data().hero_shop, level); }
    const std::vector<std::vector<int32_t>>& GetHeroIDs() const { return Data().hero_shop_list; }
    // Row 0 is for 1v1 and row 1 for the other PVP battles; their order in the table matters.
    const HeroShopPoolSetting* GetPVPHeroShopPoolSetting(bool is_1v1) const {
        return Required(Data().hero_shop_pool_setting, is_1v1 ? 0 : 1);
    }
    // Soul levels count from 0, so the level is the row. Null outside of the table.
    const SoulShop* GetSoulShopDataByLevel(int32_t level) const { return RowAt(Data().soul_shop, level); }
    // With 5 rows the levels are 0 to 4: 4 + 1 >= 5 holds, 3 + 1 >= 5 does not. Levels past the
    // end count as highest too, and so does level 0 of an empty table. The cast keeps the
    // comparison signed.
    bool SoulIsHighestLevel(int32_t level) const {
        return level + 1 >= static_cast<int32_t>(Data().soul_shop.Count());
    }
    // Level 0 is the first row; GetTowerLength is the first level that gives null.
    const GoldTowerVO* GetGoldTowerVOByLevel(int32_t level) const { return RowAt(Data().gold_tower, level); }
    int32_t GetTowerLength() const { return static_cast<int32_t>(Data().gold_tower.Count()); }
    const tolvi::Rows<BuffShopVO>& GetBuffShopVOS() const { return Data().buff_shop; }
    const BuffShopVO* GetBuffShopVOByID(int32_t index) const { return RowAt(Data().buff_shop, index); }
    // The same table as in GetEquipmentShopByLevel, but from 0: index 2 is the shop of level 3.
    const BlackStoreVO* GetEquipmentShopByIndex(int32_t index) const {
        return Required(Data().equipment_shop, index);
    }
    // From level 1. Null outside of the table, since players name levels.
    const BlackStoreVO* GetEquipmentShopByLevel(int32_t level) const {
        return RowAt(Data().equipment_shop, level - 1);
    }
    const std::vector<int32_t>& GetBlackStroeGachaPercent() const { return Data().black_stroe_gacha_percent; }
    // This getter and the three after it read fixed rows, 0 to 3, of shop_refresh_time. Moving a
    // row there would swap the waiting times without any error.
    int32_t GetGetWoodCD() const { return RefreshTime(0); }
    int32_t GetDoPayTimeCD() const { return RefreshTime(1); }
    int32_t GetRefreshEquipShopCD() const { return RefreshTime(2); }
    int32_t GetRefreshSoulShopCD() const { return RefreshTime(3); }

    // The last reward of a PVP battle, from id 1.
    int32_t GetFinalRewardWave() const { return Data().final_wave; }
    // Id 1 is row 0.
    const FinalShopVO* GetFinalShopVO(int32_t id) const { return Required(Data().final_shop, id - 1); }
    // Builds a new list at each call; the rows it points to still belong to the table.
    std::vector<const FinalShopVO*> GetFinalShopListByType(int32_t type) const {
        return AllWhere(Data().final_shop, &FinalShopVO::type, type);
    }
    // The luck of players with at least so many rank points; that of the first row below all of them.
    const LuckyVO* GetLuckyVO(int32_t rank_point) const;
    const std::vector<int32_t>& GetLuckyOrange(int32_t hero_config_id) const {
        return FieldOf(Data().lucky_hero_shop.Find(hero_config_id), &LuckyHeroShopVO::orange);
    }
    const std::vector<int32_t>& GetLuckyPurple(int32_t hero_config_id) const {
        return FieldOf(Data().lucky_hero_shop.Find(hero_config_id), &LuckyHeroShopVO::purple);
    }

  private:
    // The equipment half of ShopIndex; the purchases half is read in ShopPurchases.
    const EquipmentIndex& Equipment() const { return Lookup().equipment; }
    int32_t RefreshTime(int32_t row) const {
        return FieldOf(Required(Data().shop_refresh_time, row), &ShopRefreshTimeVO::refresh_time);
    }
};

}  // namespace game
