#pragma once

#include <cstdint>
#include <vector>

#include "net/messages/honours_records.h"
#include "net/messages/profile_records.h"
#include "tools/local_server/players.h"
#include "tools/local_server/server_feature.h"

namespace game {

// A player's trophies, and which trophy and badge he wears on his page.
struct Honours {
    std::vector<S2C_HonorInfo> trophies;
    std::vector<D2D_Decoration> worn;

    static const tolvi::RecordType Type;
};
inline constexpr Kept<Honours> kept_honours{"honours"};

// A player's honours, worked out from what he has done so far.
Honours HonoursOf(const Asked& asked, int32_t player);
// The achievement points of his trophies.
int64_t PointsOf(const Asked& asked, const Honours& honours);
// The same for lists of players. For sample players it's only worked out once.
int64_t AchievementOf(const Asked& asked, int32_t player);

}  // namespace game
