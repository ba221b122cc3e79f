#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "battle/robots/scripted_player.h"
#include "tests/battle/test_battle.h"

namespace game {

// For whom levels are made, beside the good ones: beginners should win, who is slow as often as not, the last
// two must not.
namespace players {

inline constexpr ScriptedPlayer::Style beginner{.slowness = 1.6,
                                                .sees_merge = 0.7,
                                                .sees_pad = 0.4,
                                                .sees_strength = 0.5,
                                                .pause_after = 8,
                                                .pause = 12,
                                                .first_action = 10,
                                                .sold_heroes = 1};
// A beginner who takes his time.
inline constexpr ScriptedPlayer::Style slow = [] {
    ScriptedPlayer::Style style = beginner;
    style.slowness = 2;
    return style;
}();
inline constexpr ScriptedPlayer::Style clumsy{.slowness = 2,
                                              .sees_merge = 0.5,
                                              .sees_pad = 0.2,
                                              .sees_strength = 0.3,
                                              .pause_after = 6,
                                              .pause = 15,
                                              .first_action = 15,
                                              .sold_heroes = 2};
inline constexpr ScriptedPlayer::Style never_merges{
    .slowness = 1.2, .sees_strength = 0.7, .first_action = 8, .merges = false};
inline constexpr ScriptedPlayer::Style only_watches{.most_actions = 6};  // two heroes

}  // namespace players

// A level of content/ that a scripted player fights with these heroes: alone, with others like him, or with
// robots.
struct LevelTrial {
    GameMode mode;
    int32_t battle_level = 1;
    std::vector<int32_t> heroes;
    std::vector<int32_t> pads;  // in the order of their worth; or the lanes for monsters
    int32_t players = 1;        // session ids 1, 2, 3...
    size_t own_pads =
        0;  // so many of the pads are each player's own, one after the other; 0: all are for all
    std::vector<int32_t> robots = {};  // their levels; in a duel half of all seats are on the other side
    std::vector<std::string> monsters = {};  // of who leads them against cities
    std::vector<int32_t> talents = {};       // of the star map
    int32_t hero_level = 0, hero_quality = 0;
    int32_t health = 100;  // of all enemies, in percent of what they have
    // Called twice a second, within the battle; it ends early when this answers false.
    std::function<bool()> watch = {};
    // Called the same way: once this answers true, the last player has lost his connection for good, and as
    // long after it as the server keeps it, his place.
    std::function<bool()> loses_last = {};

    struct Result {
        bool won = false;
        int32_t seconds = 0;
        int32_t wave = 0;
        int32_t merges = 0;
        double idle_seconds = 0;
        std::vector<std::vector<int32_t>> commands;  // frame, session id and command
    };
    Result Play(const ScriptedPlayer::Style& style, int32_t seed) const;
    S2C_RoomPlayerState Player(int32_t session_id) const;
    std::vector<S2C_RoomPlayerState> TeamMates() const;
    // Of all players.
    std::vector<int32_t> SeasonHeroes() const;
};

// A battle as content/battles/ has it, fought again for its outcome. Write it there once it is worth keeping:
//
//     RECORD_BATTLES=/tmp build/dev/test_battle --gtest_filter=*Levels.*gve
std::string RecordingOf(const LevelTrial& level, std::string_view about, const LevelTrial::Result& result,
                        int32_t seed);

// How many battles it may win, of five or as many as ExpectPlayers is told.
struct ExpectedPlayer {
    const char* who;
    ScriptedPlayer::Style style;
    int32_t least_wins, most_wins;
};
void ExpectPlayers(const LevelTrial& level, const std::vector<ExpectedPlayer>& players,
                   int32_t longest_seconds, int32_t battles = 5);

}  // namespace game
