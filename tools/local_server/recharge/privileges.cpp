#include "tools/local_server/recharge/privileges.h"

#include <algorithm>
#include <vector>

#include "config/managers/lookup.h"
#include "config/records/shop.h"
#include "net/messages/items.h"
#include "tools/local_server/game_service.h"

namespace game {

int32_t Privilege(const Asked& asked, const Player& player, int32_t kind) {
    int32_t more = 0;
    for (const MoneyRewardVO& row : asked.service.tables.Get<ShopConfigVO>().money_reward) {
        if (row.level != player.character.peerage_info.peerage_level) continue;
        for (const std::vector<int32_t>& privilege : row.privileges) {
            if (ItemAt(privilege, 0) == kind) more += ItemAt(privilege, 1);
        }
    }
    return more;
}

namespace {

// The player's rank as a god; null below the first one.
const HeroPrivilegesVO* GodLevel(const Asked& asked, const Player& player) {
    const HeroPrivilegesVO* level = nullptr;
    int32_t needed = 0;
    for (const HeroPrivilegesVO& row : asked.service.tables.Get<ShopConfigVO>().hero_privileges) {
        needed += row.exp;
        if (needed <= player.character.peerage_info.peerage_exp) level = &row;
    }
    return level;
}

}  // namespace

int32_t GodPrivilege(const Asked& asked, const Player& player, int32_t kind) {
    const HeroPrivilegesVO* level = GodLevel(asked, player);
    if (!level) return 0;
    const auto found = std::ranges::find_if(
        level->privileges, [&](const std::vector<int32_t>& one) { return ItemAt(one, 0) == kind; });
    return found == level->privileges.end() ? 0 : ItemAt(*found, 1);
}

Said TellGodLevel(const Asked& asked) {
    const Player self = asked.Self();
    return Say(S2C_MESSAGE_TYPE::WEALTH_WARE_HOUSE_INFO,
               {.level = FieldOf(GodLevel(asked, self), &HeroPrivilegesVO::level),
                .house_all_exp = static_cast<int32_t>(self.character.peerage_info.peerage_exp)});
}

}  // namespace game
