#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

#include "battle/local_server/battle_company.h"
#include "battle/local_server/prepared_battle.h"

namespace game {

class RaidRoomFight;
struct RaidPhase;

// The other rooms of a raid that somebody fights on this machine: each a battle in a world of its own, with
// robots. All rooms have the same frames, and what one tells the others comes to all in the same one, as on a
// server. It also gives the answers of the robots who sit beside the player.
class RaidRooms final : public BattleCompany {
  public:
    // Takes the files of all rooms from `battle`. Throws without them.
    explicit RaidRooms(const PreparedBattle& battle);
    ~RaidRooms() override;

    void Play() override;
    void Exchange(D2D_SyncFrameAction& frame) override;

    int32_t RoomCount() const;  // with the player's
    // For tests: all that decides it, of another room than the player's, 0.
    uint64_t Digest(int32_t room_index) const;

  private:
    void Answer(int32_t frame);

    const RaidPhase& phase_;
    std::vector<int32_t> mates_;  // robots in the player's room
    std::vector<std::unique_ptr<RaidRoomFight>> rooms_;
    std::vector<D2D_PlayerActionsVO> answers_;  // of the player's mates, for the next frame
};

}  // namespace game
