#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "base/draw_guard.h"
#include "battle/loop/battle_start.h"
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
    // Given one, the battle has a thread of its own, on which this hears how many seconds of the processor
    // each tick has taken. Then a step hands out the next frame, and doesn't wait for it.
    std::function<void(double seconds)> ticked = {};
    // Hears of each new frame before it's played, and may add commands that were not recorded.
    std::function<void(D2D_SyncFrameAction& frame)> joined = {};
    // What had been played before this client joined, with all that players said meanwhile. Without it,
    // that's what was recorded.
    const std::vector<D2D_SyncFrameAction>* played = nullptr;
};

// The files of levels, by path: "map/m1.bytes", "battle_spawns/t1.bytes".
using ContentFiles = std::function<engine::Bytes(std::string_view path)>;

// A recorded battle that is fought a frame at a time, in the world of the caller and on this thread: for who
// wants to watch it, or to look at it in between. One at a time in a world; the tables are loaded already.
class ReplayRun {
  public:
    // Throws when there is no such level.
    static std::unique_ptr<ReplayRun> Begin(const RecordedBattle& battle, const ContentFiles& content,
                                            const ReplayOptions& options = {});
    virtual ~ReplayRun() = default;

    // Plays the next frame, and tells the main thread's listeners. False when all that was recorded is over.
    virtual bool Step() = 0;
    // Plays the next frame also when that was not recorded, with what the own player does meanwhile.
    virtual void PlayOn() = 0;
    virtual const BattleStart& Start() const = 0;
    // Once it is over.
    virtual BattleOutcome Outcome() = 0;
};

// Fights all of it, as fast as it goes.
BattleOutcome Replay(const RecordedBattle& battle, const ContentFiles& content,
                     const ReplayOptions& options = {});

// Why a battle has ended in another way than it was recorded: the first managers whose state differs, and the
// first draw that does. A line each.
std::string WhereParted(const RecordedBattle& battle, const BattleOutcome& now,
                        const std::vector<BattleDraw>& draws);

}  // namespace game
