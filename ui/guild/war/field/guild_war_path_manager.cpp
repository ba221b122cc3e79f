#include "ui/guild/war/field/guild_war_path_manager.h"

#include <algorithm>
#include <limits>

#include "app/stores/people/guild.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"

namespace game {

namespace {

constexpr int64_t never = std::numeric_limits<int64_t>::max();
constexpr float move_speed = 10;         // a second
constexpr int64_t arrow_interval = 500;  // ms

float WayIn(int64_t ms) {
    return move_speed * static_cast<float>(ms) / 1000;
}

}  // namespace

GuildWarPathManager::Look GuildWarPathManager::GetPathState(int32_t guild_id, int32_t session_id) {
    if (guild_id != Store<Guild>().guild_info.guild_id) return Look::Other;
    return session_id == Store<UserCurrentDBVO>().session_id ? Look::Own : Look::Mate;
}

void GuildWarPathManager::Clear() {
    for (std::vector<int64_t>& legs : flows_since_) legs.assign(ways_.Legs().size(), never);
}

void GuildWarPathManager::ShowPathEffect(Look look, std::span<const int32_t> route, int64_t left_at) {
    std::vector<int64_t>& legs = flows_since_[static_cast<size_t>(look)];
    int64_t begin = left_at;
    for (size_t city = 1; city < route.size(); ++city) {
        const int leg = ways_.Find(route[city - 1], route[city]);
        if (leg < 0) continue;
        int64_t& since = legs[static_cast<size_t>(leg)];
        since = std::min(since, begin);
        begin += static_cast<int64_t>(ways_.Legs()[static_cast<size_t>(leg)].Length() / move_speed * 1000);
    }
}

const std::vector<GuildWarPathManager::GuildWarPathArrow>& GuildWarPathManager::ArrowsAt(int64_t now) {
    arrows_.clear();
    for (size_t look = 0; look < looks; ++look) {
        // All arrows move in step, so that they don't jump when a team joins or leaves a leg. Those of each
        // look run between the others.
        const int64_t shift = arrow_interval * static_cast<int64_t>(look) / static_cast<int64_t>(looks);
        const float first = WayIn((now + shift) % arrow_interval);
        for (size_t leg = 0; leg < flows_since_[look].size(); ++leg) {
            const int64_t since = flows_since_[look][leg];
            if (since >= now) continue;
            const float length = ways_.Legs()[leg].Length();
            const float end = std::min(length, WayIn(now - since));
            for (float way = first; way < end; way += WayIn(arrow_interval)) {
                arrows_.push_back({static_cast<Look>(look), ways_.At(static_cast<int>(leg), way),
                                   std::clamp(std::min(way, length - way) / 2, 0.0f, 1.0f)});
            }
        }
    }
    return arrows_;
}

}  // namespace game
