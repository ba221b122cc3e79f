#pragma once

#include <cstdint>

#include "config/constants/guild_war.h"

namespace game {

// The present phase of the guild war, which never stops. It takes half an hour and has four phases; all
// cities are fought for anew in each, and the result is shown for a while. Times are in ms since 1970.
struct WarMoment {
    static WarMoment At(int64_t time);

    GuildWarPhaseType phase = GuildWarPhaseType::qualifying;
    GuildWarfarePhaseStatus status = GuildWarfarePhaseStatus::show;
    int64_t begins = 0, ends = 0;              // the status
    int64_t fight_begins = 0, fight_ends = 0;  // in this phase, or the last one
};

}  // namespace game
