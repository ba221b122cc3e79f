#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/ordered_map.h"
#include "battle/loop/battle_events.h"
#include "config/constants/game_mode.h"
#include "net/messages/endless.h"
#include "net/messages/raid.h"
#include "net/messages/story.h"
#include "net/messages/tower.h"
#include "net/messages/win_or_die.h"

namespace game {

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
    S2C_TowerReadyFinishData start;
    S2C_ReadyFinishData room;                    // the start of other modes than a tower and stones,
    S2C_EndlessGVEReadyFinishData endless;       // that of the endless mode,
    S2C_WinOrDieReadyFinishData siege;           // that of who wins or dies,
    S2C_ZombieReadyFinishData assault;           // that of who leads monsters,
    S2C_RaidReadyFinish raid;                    // and that of one room of a raid
    int32_t frames = 0;                          // so many are played
    std::vector<std::vector<int32_t>> commands;  // each: frame, session id, code, arguments
    BattleOutcome expected;

    static const tolvi::RecordType Type;

    // Throws when the text is none.
    static RecordedBattle Read(std::string_view text);
    // The mode of such a text, without reading the rest.
    static int32_t ModeOf(std::string_view text);
    bool IsInRoom() const;
    bool IsEndless() const;
    bool IsSiege() const;
    bool IsAssault() const;
    bool IsRaid() const;
    int32_t BattleLevel() const;
    const std::vector<int32_t>& SeasonHeroes() const;
    // The same text with another outcome at its end.
    static std::string WithOutcome(std::string_view text, const BattleOutcome& outcome);
    // As the server counts them: the frames that had commands, in their order.
    std::vector<D2D_SyncFrameAction> FramesWithCommands() const;
};

}  // namespace game
