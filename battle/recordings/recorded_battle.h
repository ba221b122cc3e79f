#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/ordered_map.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_start.h"
#include "config/constants/game_mode.h"
#include "net/messages/payload.h"

namespace game {

struct ModeRow;

// How a battle went.
struct BattleOutcome {
    static constexpr int32_t undecided = -1;

    int32_t result = undecided;  // ExitGameType
    int32_t hp = 0;              // what is left of the base
    int32_t frame = 0;           // when it was decided
    int32_t kills = 0;           // of all players, as their damage
    engine::BigInt damage;
    // After each 300 frames, one number for all random numbers and ids that were drawn so far: the first that
    // differs tells when two battles have parted.
    std::vector<int64_t> draws;
    int64_t digest = 0;  // of the whole state after the last frame

    // What WhereParted looks at: the digests of each manager after every 300 frames and after the last, and a
    // letter for each number and id that was drawn.
    static constexpr int32_t check_interval = 300;
    tolvi::OrderedMap<std::string, std::vector<int64_t>> managers;
    std::string drawn;

    bool operator==(const BattleOutcome&) const = default;
    static const tolvi::RecordType Type;
};

// A battle that can be fought again: how it started, what its players did, and how it has
// to go. content/README.md tells how to write one.
struct RecordedBattle {
    std::string about;
    int32_t mode = static_cast<int32_t>(GameMode::tower);
    Payload start;                               // the record that brings its players: ModeRow::recorded
    int32_t frames = 0;                          // so many are played
    std::vector<std::vector<int32_t>> commands;  // each: frame, session id, code, arguments
    BattleOutcome expected;

    static const tolvi::RecordType Type;

    // Throws when the text is none.
    static RecordedBattle Read(std::string_view text);
    // The mode of such a text, without reading the rest.
    static int32_t ModeOf(std::string_view text);
    // That of its mode. Throws when there is none.
    const ModeRow& Row() const;
    // What it begins with, but for its map.
    BattleStart Start() const;
    // The same text with another outcome at its end.
    static std::string WithOutcome(std::string_view text, const BattleOutcome& outcome);
    // As the server counts them: the frames that had commands, in their order.
    std::vector<D2D_SyncFrameAction> FramesWithCommands() const;
};

}  // namespace game
