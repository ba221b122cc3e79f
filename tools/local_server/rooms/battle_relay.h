#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "net/messages/battle.h"
#include "tools/local_server/pace.h"
#include "tools/local_server/rooms/referee.h"
#include "tools/local_server/say.h"

namespace game {

// The frames of battles that people fight together: 30 a second, each with the commands that have come since
// the last one, and the same for all. A raid has several parts, whose frames have the same numbers: each has
// its own commands, and what they tell each other is the same in all.
class BattleRelay {
  public:
    using Clock = std::chrono::steady_clock;
    using Tell = std::function<void(int32_t player, const Said& frame)>;

    explicit BattleRelay(Tell tell) : tell_(std::move(tell)) {}

    // How many times as fast frames come. From any thread.
    std::atomic<int32_t> speed{1};

    // Makes the frames that are due by now.
    void Tick(Clock::time_point now);

    // Before the first one joins: a referee who fights the room's battle along, in so many parts.
    void Prepare(int32_t room, int32_t parts, std::shared_ptr<Referee> referee);
    // From now on the player hears of this part of the room's battle, which begins with the first one.
    void Join(int32_t room, int32_t player, int32_t part = 0);
    // The last one who leaves ends it. Others are told in the next frame if they have to go on without him.
    void Leave(int32_t player, bool tells_others = false);
    bool Plays(int32_t player) const { return BattleOf(player) != nullptr; }
    // He has lost his connection, and may come back. Who is there and plays no more leaves after a minute.
    void Expect(int32_t player);

    // They show that he still plays, and whether he sees the same battle: the first frame in which players
    // differ is logged.
    void TakeChecks(int32_t player, const C2S_FrameVerifys& checks);
    // For the next frame. What no client would send is dropped.
    void Take(int32_t player, D2D_CommondVO command);
    // What the server itself has to say of him.
    void TakeOwn(int32_t player, D2D_CommondVO command) { TakeFor(player, player, std::move(command)); }
    // The same of somebody without a client who fights beside him.
    void TakeFor(int32_t other, int32_t player, D2D_CommondVO command);
    // The latest frame that he has been told; 0 before the first.
    int32_t FrameOf(int32_t player) const;
    // The frames behind this one that had commands.
    S2C_FrameSupplement PlayedSince(int32_t player, int32_t frame) const;

  private:
    static constexpr int32_t most_numbers = 500;  // in all commands of a player in one frame

    struct Member {
        Clock::time_point heard;
        int32_t numbers = most_numbers;                 // that his commands may still have
        Pace talk{20, std::chrono::milliseconds(500)};  // emojis and phrases, which others see
        size_t part = 0;
    };
    struct Part {
        std::vector<D2D_SyncFrameAction> played;
        // Of the latest frames, as the first player has told them.
        std::map<int32_t, std::vector<int32_t>> checks;
        bool differs = false;
    };
    struct Battle {
        std::map<int32_t, Member> members;  // by player
        std::vector<Part> parts{1};
        std::vector<D2D_SyncFrameAction> next{{.frame_index = 1}};  // of each part
        std::vector<D2D_PlayerActionsVO> for_all;                   // parts, with the next frame
        Clock::time_point due;                                      // the next frame
        std::shared_ptr<Referee> referee;                           // null: nobody

        void Drop(int32_t player, bool tells_others);
    };

    void MakeFrame(Battle& battle);
    void EndEmptyOnes();
    // Null for who takes part in none.
    Battle* BattleOf(int32_t player);
    const Battle* BattleOf(int32_t player) const { return const_cast<BattleRelay*>(this)->BattleOf(player); }

    const Tell tell_;
    std::map<int32_t, Battle> battles_;  // by room
    Clock::time_point now_ = Clock::now();
};

}  // namespace game
