#pragma once

#include <cstdint>
#include <map>
#include <set>

#include "base/cell.h"
#include "base/published.h"
#include "battle/raid/raid_vo.h"

namespace game {

// A room's part in the phase of the black dragon: a boss in its turn, and what its players do with the
// victory; in the finale the dragon, or those who guard it. At any time they may vote to send a shield to
// another room.
class RaidLevel3Phase3VO : public RaidBasicVO {
  public:
    void Construct(const RaidRoom& room);
    void Update() override;
    void Clear() override;
    void AddTo(StateDigest& digest) const override;

    using Choices = std::map<int32_t, int32_t>;  // rooms by session id
    Choices change_shield_list() const { return *change_shield_list_.Get(); }
    // Frames: from when such a vote can be called, and in which it ends. -1: not now.
    int32_t can_change_shield_time_index() const { return can_change_shield_time_index_; }
    int32_t change_shield_over_time_index() const { return change_shield_over_time_index_; }
    void ShowShieldMove() const;

    // Whether the room can vote for a shield now, and who wants one. For robots, too.
    tolvi::Cell<bool> has_shield_vote = false;
    tolvi::Published<std::set<int32_t>> shield_player_list;

  private:
    void OnRegister() override;
    void StartChangeShield();
    void ChangeShield(int32_t session_id, int32_t room_index);
    void SendShield();

    tolvi::Published<Choices> change_shield_list_;
    tolvi::Cell<int32_t> can_change_shield_time_index_ = 0;
    tolvi::Cell<int32_t> change_shield_over_time_index_ = -1;
};

// The room to which most want to send a shield: a vote to keep it counts 3, any other 2. Of several with as
// many, the first.
int32_t RoomForShield(const RaidLevel3Phase3VO::Choices& choices, int32_t own_room);

}  // namespace game
