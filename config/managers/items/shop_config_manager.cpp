/*
 * Builds the equipment lookups out of the loaded shop table and answers the questions that need a
 * search through its rows. InitData fills the maps, which the getters of the header then read. The
 * maps hold pointers to rows, so the table must outlive them and keep its rows in place.
 */
#include "config/managers/items/shop_config_manager.h"

#include <algorithm>

namespace game {
namespace {

// The equipment book lists what is shown by rising id. Rows of one index belong together as long as no other
// index comes between them; the last such group counts.
RowGroups<int32_t, EquipmentConfigVO> initEquipList(const ShopConfigVO& table) {
    std::vector<const EquipmentConfigVO*> shown =
        AllWhere(table.equipment_config, &EquipmentConfigVO::bookshow, 1);
    std::sort(shown.begin(), shown.end(), [](const auto* a, const auto* b) { return a->id < b->id; });
    RowGroups<int32_t, EquipmentConfigVO> book;
    int32_t index = -1;
    for (const EquipmentConfigVO* equipment : shown) {
        std::vector<const EquipmentConfigVO*>& group = book[equipment->index];
        // Rising ids with the indexes 5, 5, 7, 5 leave only the fourth row under 5, because the
        // return to 5 empties the group first.
        if (equipment->index != index) group.clear();
        index = equipment->index;
        group.push_back(equipment);
    }
    return book;
}

}  // namespace

void EquipmentIndex::InitData(const ShopConfigVO& table) {
    for (const auto& [id, row] : table.equipment_config) {
        // Index 12 at level 3 gets the key 1200003. Keys stay distinct while levels run from 0 to
        // 99999.
        AddOnce(equipment_config_index_dict, KeyOf(row.index, row.lv), &row);
        if (row.hero_config_id != -1) AddOnce(exclusive_equipment_dict, row.hero_config_id, row.id);
        if (row.is_special == 1) special_equip_list_dic[row.index].push_back(&row);
    }
    for (const auto& [id, formula] : table.equipment_formula) {
        for (const int32_t index : formula.equipment_index) {
            std::vector<int32_t>& formulas = equipment_formula_dict[index];
            // A formula that takes {7, 7, 9} is listed once under 7 and once under 9.
            if (!Has(formulas, formula.id)) formulas.push_back(formula.id);
        }
    }
    myEquipList_Dic = initEquipList(table);
}

bool ShopConfigManager::IsSmeltEquip(int32_t equipment_id) const {
    const EquipmentConfigVO* equipment = TryGetEquipmentVOByID(equipment_id);
    // An unknown id gives false. The match is on the formula's own index, not on equipment_index,
    // which holds what it takes.
    return equipment &&
           FirstWhere(Data().equipment_formula, &EquipmentFormulaVO::index, equipment->index) != nullptr;
}

int32_t ShopConfigManager::GetFormulaSlotNum(int32_t hero_quality) const {
    // The last fitting row wins, not the highest, so rows must rise by quality. With rows for 1
    // and 3, quality 2 gets the row of 1.
    const auto fits = [&](const FormulaSlotVO& row) { return row.hero_quality <= hero_quality; };
    return FieldOf(LastWhere(Data().formula_slot, fits), &FormulaSlotVO::slot_num);
}

const LuckyVO* ShopConfigManager::GetLuckyVO(int32_t rank_point) const {
    const auto reached = [&](const LuckyVO& row) { return row.rank_point <= rank_point; };
    // Rows must rise by rank points here too: with 100, 500 and 1000, a player with 700 gets the
    // row of 500, and one with 50 falls back to row 0.
    const LuckyVO* luck = LastWhere(Data().lucky, reached);
    return luck ? luck : RowAt(Data().lucky, 0);
}

}  // namespace game

INSTANCE(game::ShopConfigManager)
