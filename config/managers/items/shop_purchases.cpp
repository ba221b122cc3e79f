/*
 * Fills the purchase lookups and works out what noble and hero levels bring. Privileges are stored
 * as lists of type and value, and the two helpers at the top search them for both kinds of level.
 * Noble levels are found by row position, hero levels by their level field. Loading also hands the
 * types of failed purchases to the message decoder, which needs the lookups to be built first.
 */
#include "config/managers/items/shop_purchases.h"

#include <algorithm>

#include "net/messages/s2c_message_type_class.h"

namespace game {

namespace {

constexpr int32_t hero_shop_slots = 4;  // a vip_type

// Each holds a type and a value. The first of a type counts. Null when there is none.
const std::vector<int32_t>* FindPrivilege(const std::vector<std::vector<int32_t>>& privileges, int32_t type) {
    // The size check guards the reads of both [0] here and [1] in PrivilegeValue.
    const auto found = std::find_if(privileges.begin(), privileges.end(), [&](const auto& privilege) {
        return privilege.size() > 1 && privilege[0] == type;
    });
    return found == privileges.end() ? nullptr : &*found;
}

// An absent privilege and one stored with value 0 both give 0. In {{3, 10}, {5, 2}, {3, 20}} type
// 3 gives 10 and type 4 gives 0.
int32_t PrivilegeValue(const std::vector<std::vector<int32_t>>& privileges, int32_t type) {
    const std::vector<int32_t>* privilege = FindPrivilege(privileges, type);
    return privilege ? (*privilege)[1] : 0;
}

}  // namespace

void PurchaseIndex::InitData(const ShopConfigVO& table) {
    by_error_message = UniqueBy(table.money_message, &MoneyMessageVO::error_message_id);
    vip_dict = GroupBy(table.vip_privilege, &VipPrivilegeVO::index);
    for (const VipPrivilegeVO& privilege : table.vip_privilege) {
        // Later rows of this type overwrite earlier ones. Without such a row the number stays 0.
        if (privilege.vip_type == hero_shop_slots) hero_shop_num = ItemAt(privilege.num, 0).ToInt();
    }
    lucky_gifts_pools = GroupBy(table.lucky_gifts_optional_pool, &LuckyGiftsOptionalPoolVO::pool_id);
    lucky_pools = GroupBy(table.lucky_optional_pool, &LuckyOptionalPoolVO::pool_id);
    hero_privileges = UniqueBy(table.hero_privileges, &HeroPrivilegesVO::level);
    int32_t need_exp = 0;
    for (const auto& [level, row] : hero_privileges) {
        // The sum includes the level's own exp: 100, 200 and 300 are stored as 100, 300 and 600.
        // This needs the levels to come in rising order.
        need_exp += row->exp;
        hero_privileges_need_exp.Add(level, need_exp);
    }
    hero_rights = UniqueBy(table.hero_privileges_rights, &HeroPrivilegesRightsVO::id);
    hero_privileges_shop = UniqueBy(table.hero_privileges_shop, &HeroPrivilegesShopVO::id);
}

void ShopPurchases::Load(tolvi::ByteBuf& file) {
    // Must come first, since the error list below is read from the index that loading builds.
    ManifestData::Load(file);
    S2C_MESSAGE_TYPE_CLASS::SetErrorTypes(GetMoneyMessageErrorList());
}

int32_t ShopPurchases::GetNoblePrivilege(int32_t noble_level, int32_t type) const {
    // Level 0 would ask for row -1 in GetMoneyRewardByNobleLvl.
    if (noble_level == 0) return 0;
    const MoneyRewardVO* level = GetMoneyRewardByNobleLvl(noble_level);
    return level ? PrivilegeValue(level->privileges, type) : 0;
}

int32_t ShopPurchases::GetNobleLevelWithMore(int32_t noble_level, int32_t type) const {
    const int32_t present = GetNoblePrivilege(noble_level, type);
    // The bound is the level field of the last row, while lookups go by position, so the two must
    // agree. A player at the top level skips the loop and gets -1. With values 5, 5, 8 for levels
    // 1 to 3, level 1 gets 3.
    for (int32_t level = noble_level + 1; level <= GetNoblePrivilegeMax(); ++level) {
        if (GetNoblePrivilege(level, type) > present) return level;
    }
    return -1;
}

std::vector<const MoneyRewardVO*> ShopPurchases::GetMoneyRewardList(int32_t start_level,
                                                                    int32_t end_level) const {
    const tolvi::Rows<MoneyRewardVO>& levels = Data().money_reward;
    std::vector<const MoneyRewardVO*> list;
    // Both ends count and are cut to the table: with 3 rows, 0 to 9 gives levels 1 to 3. A start
    // above the end gives an empty list.
    const int32_t last = std::min(end_level, static_cast<int32_t>(levels.Count()));
    for (int32_t level = std::max(start_level, 1); level <= last; ++level) {
        if (const MoneyRewardVO* row = RowAt(levels, level - 1)) list.push_back(row);
    }
    return list;
}

int32_t ShopPurchases::GetHeroPrivilege(int32_t god_level, int32_t type) const {
    const HeroPrivilegesVO* level = GetHeroPrivilegeByLevel(god_level);
    return level ? PrivilegeValue(level->privileges, type) : 0;
}

int32_t ShopPurchases::GetGodLevelByPrivilegeType(int32_t type) const {
    // Looks for presence, not value, so a privilege with value 0 counts. First means first in the
    // table, whatever the level field says.
    const HeroPrivilegesVO* level = FirstWhere(Data().hero_privileges, [&](const HeroPrivilegesVO& row) {
        return FindPrivilege(row.privileges, type) != nullptr;
    });
    return level ? level->level : -1;
}

int32_t ShopPurchases::GetHeroPrivilegesLevelNeedExp(int32_t level) const {
    const int32_t* need_exp = Purchases().hero_privileges_need_exp.Find(level);
    // A level that the table lacks gives 0, even one above the highest.
    return need_exp ? *need_exp : 0;
}

}  // namespace game
