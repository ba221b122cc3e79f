#pragma once

#include <cstdint>
#include <vector>

#include "net/messages/honours.h"
#include "net/messages/profile.h"
#include "tools/local_server/players.h"
#include "tools/local_server/server_feature.h"

namespace game {

// What a player has achieved, and what of it he wears on his page.
struct Honours {
    std::vector<S2C_HonorInfo> trophies;
    std::vector<D2D_Decoration> worn;

    static const tolvi::RecordType Type;
};
inline constexpr Kept<Honours> kept_honours{"honours"};

// As it is now.
Honours HonoursOf(const Asked& asked, int32_t player);
// What his trophies are worth.
int64_t PointsOf(const Asked& asked, const Honours& honours);
// The same for lists of players: that of sample players is worked out once.
int64_t AchievementOf(const Asked& asked, int32_t player);

}  // namespace game
