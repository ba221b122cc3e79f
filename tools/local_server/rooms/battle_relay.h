#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "net/messages/battle_records.h"
#include "tools/local_server/pace.h"
#include "tools/local_server/rooms/referee.h"
#include "tools/local_server/say.h"

namespace game {

// Sends the frames of battles that several players fight: 30 a second, each with the commands that have come
// since the last one, and the same for all players. The parts of a raid have their own commands, but count
// their frames together, and what they tell each other comes to all in the same frame.
class BattleRelay {
  public:
    using Clock = std::chrono::steady_clock;
    using Tell = std::function<void(int32_t player, const Said& frame)>;

    explicit BattleRelay(Tell tell) : tell_(std::move(tell)) {}

    // How many times faster than usual frames are sent. Can be set on any thread.
    std::atomic<int32_t> speed{1};

    // Sends the frames that are due by now.
    void Tick(Clock::time_point now);
    // Until the next frame is due; without a battle, as long as other work may wait.
    std::chrono::milliseconds Pause() const;

    // Sets the referee of a room's battle and the number of its parts. Called before the first player joins.
    void Prepare(int32_t room, int32_t parts, std::shared_ptr<Referee> referee);
    // From now on the player gets the frames of this part, or as soon as he catches up. The battle begins
    // with the first player.
    void Join(int32_t room, int32_t player, int32_t part = 0, bool gets_frames = true);
    // Takes a player out. The battle ends with the last one. With `tells_others` the others learn in the next
    // frame that they go on without him.
    void Leave(int32_t player, bool tells_others = false);
    bool Plays(int32_t player) const { return BattleOf(player) != nullptr; }
    // Keeps the place of a player who is lost. One who is online but sends nothing is taken out after a
    // minute.
    void Expect(int32_t player);
    // The player has started his client anew: he is away until that follows the battle, too. It gets no
    // frames, as he may play something else, until it has asked for those that were played.
    void Miss(int32_t player);
    void CatchUp(int32_t player);
    // Empty if he isn't away.
    std::optional<Clock::time_point> AwaySince(int32_t player) const;
    // Whether he has long given no command. He may only be watching, or talking.
    bool Sleeps(int32_t player) const;

    // Takes the checksums that a client sends. They show that the player is still there, and whether his
    // battle is the same as the others': the first frame that differs is logged.
    void TakeChecks(int32_t player, const C2S_FrameVerifys& checks);
    // Adds a player's command to the next frame. Returns false for those that no real client sends: they are
    // dropped.
    bool Take(int32_t player, D2D_CommondVO command);
    // Adds a command of the server about this player.
    void TakeOwn(int32_t player, D2D_CommondVO command) { TakeFor(player, player, std::move(command)); }
    // Does the same for somebody without a client who fights at the player's side.
    void TakeFor(int32_t other, int32_t player, D2D_CommondVO command);
    // The latest frame that the player has got; 0 before the first one.
    int32_t FrameOf(int32_t player) const;
    // The latest frame in which nobody had left the player's battle yet.
    int32_t LastWithAll(int32_t player) const;
    // All frames after this one that have commands.
    S2C_FrameSupplement PlayedSince(int32_t player, int32_t frame) const;

  private:
    static constexpr int32_t most_numbers = 500;  // in all commands of a player in one frame

    struct Member {
        Clock::time_point heard;                        // latest checksums
        int32_t acted = 0;                              // frame of the latest command
        int32_t numbers = most_numbers;                 // that his commands may still contain
        Pace talk{20, std::chrono::milliseconds(500)};  // emojis and phrases, which others see
        size_t part = 0;
        std::optional<Clock::time_point> away_since = {};
        bool gets_frames = true;
    };
    struct Part {
        std::vector<D2D_SyncFrameAction> played;
        // Checksums of the latest frames, from the first player who has sent them.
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
        std::optional<int32_t> last_with_all;                       // once somebody has left it

        void Drop(int32_t player, bool tells_others);
    };

    void MakeFrame(Battle& battle);
    void EndEmptyOnes();
    // The battle of a player; null if he is in none.
    Battle* BattleOf(int32_t player);
    const Battle* BattleOf(int32_t player) const { return const_cast<BattleRelay*>(this)->BattleOf(player); }

    const Tell tell_;
    std::map<int32_t, Battle> battles_;  // by room
    Clock::time_point now_ = Clock::now();
};

}  // namespace game
