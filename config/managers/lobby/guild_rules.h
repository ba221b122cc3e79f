#pragma once

#include <algorithm>
#include <cstdint>

#include "config/constants/privileges.h"
#include "config/managers/lookup.h"
#include "config/records/guild.h"
#include "config/records/shop.h"

namespace game {

// What the tables say of guilds, for the client and the server.
struct GuildRules {
    // How many members a guild may have that has bought room so many times.
    static int32_t Places(const GuildConfigVO& table, int32_t level, int32_t expanded_times) {
        const int32_t own = FieldOf(RowAt(table.guild_info, level - 1), &GuildInfo::guild_pop);
        if (expanded_times < 1) return own;
        return own + FieldOf(NearestRow(table.guild_add, expanded_times - 1), &GuildAdd::add_pop);
    }

    // The lowest noble level that may found one: 0 when everybody may.
    static int32_t NobleLevelOfFounders(const tolvi::Rows<MoneyRewardVO>& levels) {
        for (const MoneyRewardVO& level : levels) {
            const bool may = std::ranges::any_of(level.privileges, [](const auto& privilege) {
                return privilege.size() >= 2 && privilege[0] == ForNobles::founding_guilds &&
                       privilege[1] == 1;
            });
            if (may && level.level != 0) return level.level;
        }
        return 0;
    }
};

}  // namespace game
