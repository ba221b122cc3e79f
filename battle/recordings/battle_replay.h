#pragma once

#include <cstdint>
#include <functional>
#include <string_view>
#include <vector>

#include "base/draw_guard.h"
#include "battle/recordings/recorded_battle.h"
#include "engine/core/bytes.h"

namespace game {

// A random number or an id.
struct BattleDraw {
    int32_t frame;
    std::string_view who;  // the manager that was at work; empty before the first tick
    tolvi::DrawGuard::Source source;
    int64_t value;
};

// How to fight a recorded battle again. It ends the same way, whichever it is.
struct ReplayOptions {
    bool shows_effects = true;
    int32_t missed_frames = 0;                 // played before this client joined, so it has to catch up
    std::vector<BattleDraw>* draws = nullptr;  // gets all of them
};

// The files of levels, by path: "map/m1.bytes", "battle_spawns/t1.bytes".
using ContentFiles = std::function<engine::Bytes(std::string_view path)>;

// Fights it in the world of the caller, on this thread, as fast as it goes. The tables are loaded already.
BattleOutcome Replay(const RecordedBattle& battle, const ContentFiles& content,
                     const ReplayOptions& options = {});

// Why a battle has ended in another way than it was recorded: the first managers whose state differs, and the
// first draw that does. A line each.
std::string WhereParted(const RecordedBattle& battle, const BattleOutcome& now,
                        const std::vector<BattleDraw>& draws);

}  // namespace game
