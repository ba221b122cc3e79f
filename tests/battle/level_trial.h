#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "tests/battle/scripted_player.h"

namespace game {

// A level of content/ that a scripted player fights alone, with these heroes.
struct LevelTrial {
    GameMode mode;
    int32_t battle_level = 1;
    std::vector<int32_t> heroes;
    std::vector<int32_t> pads;  // in the order of their worth

    struct Result {
        bool won = false;
        int32_t seconds = 0;
        int32_t wave = 0;
        int32_t merges = 0;
        std::vector<std::vector<int32_t>> commands;  // frame, session id and command
    };
    Result Play(const ScriptedPlayer::Style& style, int32_t seed) const;
};

// A battle as content/battles/ has it, fought again for its outcome. Write it there once it is worth keeping:
//
//     RECORD_BATTLES=/tmp build/dev/test_battle --gtest_filter=GveLevel.*
std::string RecordingOf(const LevelTrial& level, std::string_view about, const LevelTrial::Result& result,
                        int32_t seed);

// So many battles, and how they may end.
struct ExpectedPlayer {
    const char* who;
    ScriptedPlayer::Style style;
    int32_t least_wins, most_wins;  // of 20
};
void ExpectPlayers(const LevelTrial& level, const std::vector<ExpectedPlayer>& players,
                   int32_t longest_seconds);

}  // namespace game
