#include "tools/local_server/alchemy/alchemy.h"

#include <algorithm>

#include "config/managers/lookup.h"
#include "config/records/endless.h"
#include "tools/local_server/game_service.h"

namespace game {

namespace {

constexpr Kept<S2C_EGVEAlchemyInfo> alchemy{"alchemy"};

// The highest one that the player's experience is enough for.
int32_t LevelOf(const Asked& asked, int32_t experience) {
    int32_t level = 1;
    for (const AlchemyLevelConfigVo& row :
         asked.service.tables.Get<EndlessLevelCampaignConfigVO>().alchemy_level) {
        if (experience >= row.exp) level = std::max(level, row.level);
    }
    return level;
}

}  // namespace

S2C_EGVEAlchemyInfo AlchemyOf(const Asked& asked) {
    S2C_EGVEAlchemyInfo own = asked.players.Find(asked.player, alchemy);
    own.alchemy_level = LevelOf(asked, own.alchemy_exp);
    return own;
}

void LearnAlchemy(const Asked& asked, const tolvi::OrderedMap<int32_t, int32_t>& pieces) {
    const auto& known = asked.service.tables.Get<EndlessLevelCampaignConfigVO>().alchemy_equip_config;
    asked.players.Change(asked.player, alchemy, [&](S2C_EGVEAlchemyInfo& own, Player&) {
        for (const auto& [id, count] : pieces) {
            const AlchemyEquipConfigVo* piece = known.Find(id);
            if (!piece || count <= 0) continue;
            own.alchemy_map[id] += count;
            own.alchemy_exp += piece->value * count;
        }
    });
}

}  // namespace game
