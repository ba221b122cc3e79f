#pragma once

#include <cstdint>
#include <vector>

#include "base/ordered_map.h"
#include "net/messages/profile_records.h"
#include "tools/local_server/players.h"
#include "tools/local_server/server_feature.h"

namespace game {

// Who has liked a player this week, and how often. The likes of all time are in Ties.
struct WeekOfLikes {
    int64_t week = 0;  // of the Calendar
    tolvi::OrderedMap<int32_t, int32_t> likers;

    void Add(int32_t player);
    bool IsNow() const;

    static const tolvi::RecordType Type;
};
inline constexpr Kept<WeekOfLikes> week_of_likes{"likes"};

// All that a sample player has, apart from those of the player who looks.
int32_t SampleLikes(const Player& sample);

enum class LikesOf : int32_t { ThisWeek = 0, All = 1 };
// The players who have liked this one, most often first. Sample players are liked by each other.
std::vector<S2C_LikeUserInfo> LikersOf(const Asked& asked, int32_t player, LikesOf time);

}  // namespace game
