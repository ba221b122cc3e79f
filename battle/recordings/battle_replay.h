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

// Fights it in the world of the caller, on this thread, as fast as it goes. The tables are loaded; `content`
// has the files of its level, as "map/m1.bytes" and "battle_spawns/t1.bytes".
BattleOutcome Replay(const RecordedBattle& battle,
                     const std::function<engine::Bytes(std::string_view path)>& content,
                     const ReplayOptions& options = {});

}  // namespace game
