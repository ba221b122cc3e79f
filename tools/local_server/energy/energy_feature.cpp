#include <algorithm>

#include "base/utils.h"
#include "config/constants/system_config_id.h"
#include "config/records/shared.h"
#include "config/records/system.h"
#include "net/messages/gve.h"
#include "tools/local_server/energy/energy.h"
#include "tools/local_server/game_service.h"

namespace game {

namespace {

struct Energy {
    int32_t bought = 0;     // in all
    int32_t purchases = 0;  // on this day
    int64_t day = 0;

    static const tolvi::RecordType Type;
};
const tolvi::RecordType Energy::Type = [] {
    static constexpr tolvi::Field fields[] = {
        {"bought", offsetof(Energy, bought), tolvi::value_type<int32_t>},
        {"purchases", offsetof(Energy, purchases), tolvi::value_type<int32_t>},
        {"day", offsetof(Energy, day), tolvi::value_type<int64_t>},
    };
    return tolvi::MakeRecordType<Energy>("Energy", fields);
}();
constexpr Kept<Energy> energy{"energy"};

int64_t Today() {
    constexpr int64_t day = 24 * 60 * 60 * 1000;  // ms
    return tolvi::Utils::GetCurrentMillisecond() / day;
}

Said Tell(const Energy& has) {
    constexpr int32_t full = 180;
    return Say(S2C_MESSAGE_TYPE::GVE_INFO, {.guide_level_open = true,
                                            .energy = full + has.bought,
                                            .buy_energy_times = has.day == Today() ? has.purchases : 0});
}

}  // namespace

Messages TellEnergy(const Asked& asked) {
    return {Tell(asked.players.Find(asked.player, energy))};
}

namespace {

// Null where the table has none.
const SystemVO* Setting(const Asked& asked, SYSTEMCONFIG_ID id) {
    for (const SystemVO& row : asked.service.tables.Get<SystemConfigVO>().system) {
        if (row.index == static_cast<int32_t>(id)) return &row;
    }
    return nullptr;
}

Messages SellEnergy(const Asked& asked) {
    constexpr int32_t refused = 1;
    const SystemVO* const pack = Setting(asked, SYSTEMCONFIG_ID::ENERGY_BUY_INFO);
    const SystemVO* const times = Setting(asked, SYSTEMCONFIG_ID::ENERGY_COUNT);
    Messages messages;
    if (pack && times && !pack->resource.Empty()) {
        const ResourceCountVO& price = *pack->resource.begin();
        asked.players.Change(asked.player, energy, [&](Energy& has, Player& player) {
            if (std::exchange(has.day, Today()) != has.day) has.purchases = 0;
            int64_t& money = player.character.resources.at(static_cast<size_t>(price.type));
            if (money < price.count || has.purchases >= times->intvalue) return;
            money -= price.count;
            ++has.purchases;
            has.bought += pack->intvalue;
            messages = {Say(S2C_MESSAGE_TYPE::UPDATE_USER_DATA, player.character), Tell(has),
                        Say(S2C_MESSAGE_TYPE::BUY_ENERGY_HOT)};
        });
    }
    if (messages.empty()) return {Say(S2C_MESSAGE_TYPE::BUY_ENERGY_HOT_ERROR, {.error_code = refused})};
    return messages;
}

constexpr ServerAnswer answers[] = {
    On<C2S_MESSAGE_TYPE::GVE_INFO, TellEnergy>(),
    On<C2S_MESSAGE_TYPE::BUY_ENERGY_HOT, SellEnergy>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature energy{.answers = answers};
}

}  // namespace game
