#pragma once

#include <cstdint>

// The guild war, as its messages and tables number it.
namespace game {

enum class GuildWarPhaseType : int32_t { qualifying = 1, group = 2, knockout = 3, final = 4, rank = 5 };
// Within a phase: teams are prepared, fight, and then it's shown how that has ended.
enum class GuildWarfarePhaseStatus : int32_t { show = 1, prepare = 2, fight = 3 };

enum class GuildWarCityType : int32_t {
    big = 1,
    middle = 2,
    small = 3,
    extre = 4,  // the one in the middle, which all want
    main = 5,   // where a guild's teams start from
};

// Who guards, waits or rests may be sent.
enum class GuildWarTeamStatus : int32_t {
    Fighting = 1,
    Guarding = 2,   // a city of its guild
    Waiting = 3,    // before somebody else's city, until it's its turn or the protection ends
    Resting = 4,    // in the main city
    Reviving = 5,   // there, too, until revive_time
    Travelling = 6  // arrives at revive_time
};

enum class GuildWarTeamOperationType : int32_t { speed = 1, reborn = 2 };

}  // namespace game
