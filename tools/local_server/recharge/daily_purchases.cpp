#include "tools/local_server/recharge/daily_purchases.h"

#include "base/serialization/own_records.h"
#include "config/records/shared.h"
#include "tools/local_server/calendar.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/recharge/privileges.h"
#include "tools/local_server/recharge/refusals.h"
#include "tools/local_server/system_settings.h"

namespace game {

int32_t Purchases::Today() const {
    return day == Calendar::Today() ? count : 0;
}
void Purchases::Count() {
    *this = {.count = Today() + 1, .day = Calendar::Today()};
}
RECORD(Purchases, count, day);

SoldPack SellPack(const Asked& asked, Player& player, Purchases& purchases, SYSTEMCONFIG_ID pack,
                  SYSTEMCONFIG_ID most, int32_t more_purchases) {
    const SystemVO* const sold = Setting(asked.service.tables, pack);
    const SystemVO* const times = Setting(asked.service.tables, most);
    if (!sold || !times || sold->resource.Empty()) return {};
    if (purchases.Today() >= times->intvalue + Privilege(asked, player, more_purchases))
        return {.why_not = refused::EnoughToday};
    const ResourceCountVO& price = *sold->resource.begin();
    int64_t& money = player.character.resources.at(static_cast<size_t>(price.type));
    if (money < price.count) return {.why_not = refused::TooDear};
    money -= price.count;
    purchases.Count();
    return {.count = sold->intvalue};
}

}  // namespace game
