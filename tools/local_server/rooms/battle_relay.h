#pragma once

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <cstdint>
#include <functional>
#include <map>
#include <mutex>
#include <thread>
#include <vector>

#include "net/messages/battle.h"
#include "tools/local_server/say.h"

namespace game {

// The frames of battles that people fight side by side: 30 a second, each with the commands that have come
// since the last one, and the same for all. From any thread.
class BattleRelay {
  public:
    using Push = std::function<void(int connection, const Said& message)>;

    explicit BattleRelay(Push push);
    ~BattleRelay() { Stop(); }
    BattleRelay(const BattleRelay&) = delete;
    BattleRelay& operator=(const BattleRelay&) = delete;

    // Nobody hears anything any more.
    void Stop();

    // How many times as fast frames come.
    std::atomic<int32_t> speed{1};

    // From now on the player hears of this room's battle, which begins with the first one. Answers what was
    // played without him.
    S2C_FrameSupplement Join(int32_t room, int32_t player, int connection);
    // The last one who leaves ends it.
    void Leave(int32_t player);
    bool Plays(int32_t player) const;

    // Whatever he says shows where he is; his checks, that he still plays.
    void Follow(int32_t player, int connection);
    void TakeChecks(int32_t player);
    // For the next frame. What no client would send is dropped.
    void Take(int32_t player, D2D_CommondVO command);
    // What the server itself has to say of him.
    void TakeOwn(int32_t player, D2D_CommondVO command);
    // The frames behind this one that had commands.
    S2C_FrameSupplement PlayedSince(int32_t player, int32_t frame) const;

  private:
    using Clock = std::chrono::steady_clock;
    struct Member {
        int connection = 0;
        Clock::time_point heard;
        int commands = 0;  // in the next frame
    };
    struct Battle {
        std::map<int32_t, Member> members;  // by player
        std::vector<D2D_SyncFrameAction> played;
        D2D_SyncFrameAction next{.frame_index = 1};

        S2C_FrameSupplement PlayedSince(int32_t frame) const;
    };

    struct Letter {
        int connection;
        Said message;
    };

    void Run();
    // With the mutex held.
    std::vector<Letter> MakeFrames();
    // Null for who takes part in none. With the mutex held.
    Battle* BattleOf(int32_t player);
    const Battle* BattleOf(int32_t player) const { return const_cast<BattleRelay*>(this)->BattleOf(player); }

    const Push push_;
    mutable std::mutex mutex_;
    std::condition_variable changed_;
    std::map<int32_t, Battle> battles_;  // by room
    bool is_over_ = false;
    std::thread thread_;
};

}  // namespace game
