#pragma once

#include <cstdint>
#include <map>
#include <set>

#include "base/cell.h"
#include "base/published.h"
#include "battle/raid/raid_vo.h"

namespace game {

// Arguments of the phase: frames, unless they say otherwise.
enum RaidLevel3Phase3Args : int32_t {
    phase_3_1_over_time_index = 0,
    phase_3_2_kill_boss_limit_time = 1,
    phase_3_2_choose_limit_time = 2,
    phase_3_2_charge_num = 3,                    // charges
    phase_3_2_black_drogan_hp = 4,               // hearts
    phase_3_2_blue_drogan_hp = 5,                // the same
    phase_3_2_black_drogan_attack_interval = 6,  // turns
    phase_3_2_black_drogan_max_attack = 7,       // hearts
    phase_3_2to3_interval_time_index = 8,
    phase_3_3_black_drogan_hp = 9,  // health
    phase_3_3_phase_time = 10,      // rounds
    phase_3_3_kill_boss_limit_time = 11,
    phase_3_3_rest_limit_time = 12,
    phase_3_3_false_add_black_drogan_hp = 13,  // health
    phase_3_3_change_shield_cd = 14,
    phase_3_3_change_shield_choose_time = 15
};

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
