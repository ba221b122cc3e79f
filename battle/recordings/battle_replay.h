#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "battle/recordings/recorded_battle.h"
#include "engine/core/bytes.h"

namespace game {

// How to fight a recorded battle again. It ends the same way, whichever it is.
struct ReplayOptions {
    bool shows_effects = true;
    int32_t missed_frames = 0;  // played before this client joined, so it has to catch up
};

// The files of levels, by path: "map/m1.bytes", "battle_spawns/t1.bytes".
using ContentFiles = std::function<engine::Bytes(std::string_view path)>;

// Fights it in the world of the caller, on this thread, as fast as it goes. The tables are loaded already.
BattleOutcome Replay(const RecordedBattle& battle, const ContentFiles& content,
                     const ReplayOptions& options = {});

}  // namespace game
