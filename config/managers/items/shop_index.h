#pragma once

#include <cstdint>
#include <vector>

#include "config/managers/lookup.h"
#include "config/records/shop.h"

namespace game {

struct EquipmentIndex {
    RowIndex<int32_t, EquipmentConfigVO> equipment_config_index_dict;         // by KeyOf(index, level)
    tolvi::OrderedMap<int32_t, int32_t> exclusive_equipment_dict;             // equipment ids by hero
    RowGroups<int32_t, EquipmentConfigVO> special_equip_list_dic;             // by index
    RowGroups<int32_t, EquipmentConfigVO> myEquipList_Dic;                    // the equipment book, by index
    tolvi::OrderedMap<int32_t, std::vector<int32_t>> equipment_formula_dict;  // formula ids by what they take

    static int32_t KeyOf(int32_t index, int32_t level) { return index * 100000 + level; }
    void InitData(const ShopConfigVO& table);
};

struct PurchaseIndex {
    RowIndex<int32_t, MoneyMessageVO> by_error_message;
    RowGroups<int32_t, VipPrivilegeVO> vip_dict;  // by index
    RowGroups<int32_t, LuckyGiftsOptionalPoolVO> lucky_gifts_pools;
    RowGroups<int32_t, LuckyOptionalPoolVO> lucky_pools;
    RowIndex<int32_t, HeroPrivilegesVO> hero_privileges;           // by level
    tolvi::OrderedMap<int32_t, int32_t> hero_privileges_need_exp;  // from the first level up to this one
    RowIndex<int32_t, HeroPrivilegesRightsVO> hero_rights;
    RowIndex<int32_t, HeroPrivilegesShopVO> hero_privileges_shop;
    int32_t hero_shop_num = 0;  // slots that a VIP gets in the hero shop

    void InitData(const ShopConfigVO& table);
};

struct ShopIndex {
    EquipmentIndex equipment;
    PurchaseIndex purchases;

    void InitData(const ShopConfigVO& table) {
        equipment.InitData(table);
        purchases.InitData(table);
    }
};

}  // namespace game
