#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <vector>

#include "battle/raid/raid_message.h"
#include "battle/raid/raid_vo.h"
#include "config/constants/battle_define.h"
#include "net/messages/raid_records.h"
#include "tests/battle/test_battle.h"

namespace game {

// In frames. Tests give up on a phase that takes longer.
inline constexpr int32_t second = BATTLE_DEFINE::FRAME_RATE;
inline constexpr int32_t longest_phase = 300 * second;

// All rooms of a phase as content/ has it, each a battle of its own, in the same frames. What a room tells
// the others comes to all with the next frame.
//
//     TestRaid raid({.level = 2, .phase = 1, .players = 4});
//     raid.Play(300);
//     raid.Room(2).Do([] { ... });
//     EXPECT_FALSE(raid.Result(0));
class TestRaid {
  public:
    struct Options {
        int32_t level = 1;
        int32_t phase = 0;  // from 0
        int32_t difficulty = 1;
        int32_t players = 1;  // of each room: session ids 1 and 2 in the first, then 3 and 4...
        int32_t clients = 1;  // how many of them tell what their room does: everybody, or only some
        int32_t seed = 7;
        std::vector<int32_t> heroes = {600100, 600200, 600300};
    };
    explicit TestRaid(const Options& options);

    static TestBattle::Options RoomOf(const Options& options, int32_t room_index);

    int32_t RoomCount() const { return static_cast<int32_t>(rooms_.size()); }
    TestBattle& Room(int32_t index) { return *rooms_[static_cast<size_t>(index)]->battle; }
    // What a player chooses, with the next frame.
    void Command(int32_t session_id, std::vector<int32_t> numbers);
    // What somebody says to all rooms, with the next frame: in the name of any room.
    void Say(int32_t session_id, SyncMeaasgeType type, int32_t room_index, std::vector<int32_t> values);
    void Play(int32_t frames);

    int32_t Frame() const { return rooms_[0]->battle->Frame(); }
    // How the raid has ended for a room; nothing while it goes on.
    std::optional<C2S_RaidBattleResult> Result(int32_t room_index) const {
        return rooms_[static_cast<size_t>(room_index)]->result;
    }

  private:
    struct OneRoom {
        std::optional<C2S_RaidBattleResult> result;
        std::unique_ptr<TestBattle> battle;  // still tells of its end
    };
    void Tell(int32_t room_index);

    const Options options_;
    std::vector<std::unique_ptr<OneRoom>> rooms_;
};

}  // namespace game
