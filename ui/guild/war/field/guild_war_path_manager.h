#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "ui/guild/war/field/war_ways.h"

namespace game {

// Arrows that flow along the ways of all who travel, from city to city; on a leg they begin when the first
// team has reached it. Teams of the same look share the arrows of a leg.
//
// The arrows follow from the time and from who travels now, so nothing has to be taken back when a route
// changes:
//
//     paths.Clear();
//     for (...) paths.ShowPathEffect(look, team.route_list, left_at);
//     for (const GuildWarPathArrow& arrow : paths.ArrowsAt(now)) ...
class GuildWarPathManager {
  public:
    enum class Look { Own, Mate, Other };  // of the player, of his guild
    static constexpr size_t looks = 3;
    struct GuildWarPathArrow {
        Look look;
        WarWays::Spot spot;
        float size;  // they grow out of a city, and shrink into the next one
    };

    explicit GuildWarPathManager(const WarWays& ways) : ways_(ways) {}

    static Look GetPathState(int32_t guild_id, int32_t session_id);

    void Clear();
    // `left_at` is in ms.
    void ShowPathEffect(Look look, std::span<const int32_t> route, int64_t left_at);
    // Valid until the next call.
    const std::vector<GuildWarPathArrow>& ArrowsAt(int64_t now);

  private:
    const WarWays& ways_;
    std::array<std::vector<int64_t>, looks> flows_since_;  // by leg; nobody travels on most of them
    std::vector<GuildWarPathArrow> arrows_;
};

}  // namespace game
