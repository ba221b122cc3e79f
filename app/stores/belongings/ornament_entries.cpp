#include "app/stores/belongings/ornament_entries.h"

#include <algorithm>

#include "app/services/red_dot_manager.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/lookups.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/text/list_orders.h"
#include "app/text/unlock_conditions.h"
#include "config/managers/lobby/playwith_config_manager.h"

namespace game {

namespace {

constexpr int64_t not_owned = -2;  // in place of a time

// Some are only for noble players, but everybody sees all boards.
bool HidesSome(ADORN_TYPE kind) {
    return kind != ADORN_TYPE::MESSAGE_BOARD && kind != ADORN_TYPE::DECORATION &&
           !UnlockConditions::IsShowHighVip();
}

int32_t GetDefualtID(ADORN_TYPE kind) {
    for (const int32_t id : SettingList(SYSTEMCONFIG_ID::USER_DEFAULT_VISITING_CARD)) {
        const PlayWithOrnament* ornament = PlaywithConfigManager::Instance().GetPlayWithOrnament(id);
        if (ornament && ornament->ornament_type == static_cast<int32_t>(kind)) return id;
    }
    return 0;
}

// When a name has lost its colour, it has the usual one.
int32_t WornOf(ADORN_TYPE kind) {
    const Backpack& backpack = Store<Backpack>();
    const auto type = static_cast<int32_t>(kind);
    const S2C_AccompanyOrnament* worn = backpack.GetUseOrnament().Find(type);
    if (!worn) return 0;
    const int32_t id = backpack.GetOrnament(type, worn->id).id;
    return id == 0 && kind == ADORN_TYPE::NAME ? GetDefualtID(kind) : id;
}

}  // namespace

std::vector<PlayWithAdornVO> GetInfoVoList(ADORN_TYPE kind) {
    const bool hides_some = HidesSome(kind);
    const int32_t worn = WornOf(kind);
    std::vector<PlayWithAdornVO> entries;
    for (const PlayWithOrnament* row :
         PlaywithConfigManager::Instance().GetPlayWithOrnamentListByType(kind)) {
        if (hides_some && Has(UserDBManager::Instance().NoblePrivilegeShowIocnAry, row->id)) continue;
        const S2C_AccompanyOrnament owned =
            Store<Backpack>().GetOrnament(static_cast<int32_t>(kind), row->id);
        const bool is_worn = worn != 0 && worn == row->id;
        PlayWithAdornVO& entry = entries.emplace_back();
        entry.id = row->id;
        entry.type = static_cast<int32_t>(kind);
        entry.name = row->card_name;
        entry.icon = row->icon;
        entry.isuseing = is_worn;
        entry.ishave = owned.id != 0 || is_worn;
        entry.time = owned.id != 0 ? owned.expire_time : is_worn ? -1 : not_owned;
        entry.get_avenue = row->get_avenue;
        entry.effect = row->effect;
        entry.maxtime = row->card_effectivetime;
        entry.item_icon = row->item_icon;
        entry.effect_type = row->effect_type;
        entry.buff_type = row->buff_type;
        entry.buff_desc = row->buff_desc;
        entry.is_new = entry.ishave && RedDotManager::Instance().CheckRedDotBySubId(RedDotOf(kind), row->id);
    }
    std::ranges::sort(entries, ListOrders::OrnamentSortUse);
    return entries;
}

}  // namespace game
