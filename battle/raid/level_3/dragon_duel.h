#pragma once

#include <array>
#include <cstdint>

#include "base/cell.h"
#include "battle/loop/state_digest.h"

namespace game {

// The black dragon against the white one, who fights for all rooms. Each boss that a room beats is a shield
// for it, or a charge for the white dragon's next blow. Screens and robots may look from any thread.
class DragonDuel {
  public:
    static constexpr int32_t rooms = 3, most_shields = 3;

    void Start(int32_t black_hp, int32_t blue_hp, int32_t charge_num);

    // False when all shields are taken, or there is no such room.
    bool AddShield(int32_t room);
    bool MoveShield(int32_t from, int32_t to);
    // Whether it was the last one for a blow.
    bool Charge();
    // The black dragon strikes a room: what its shields don't hold, the white one loses. Whether they held.
    bool Strike(int32_t room, int32_t strength);

    int32_t ShieldsOf(int32_t room) const;
    int32_t Shields() const;  // of all rooms
    int32_t black_current_hp() const { return black_current_hp_; }
    int32_t blue_current_hp() const { return blue_current_hp_; }
    int32_t current_charge() const { return current_charge_; }

    void AddTo(StateDigest& digest) const;

  private:
    static bool IsRoom(int32_t room) { return room >= 0 && room < rooms; }

    std::array<tolvi::Cell<int32_t>, rooms> shields_;
    tolvi::Cell<int32_t> black_current_hp_ = 0, blue_current_hp_ = 0;
    tolvi::Cell<int32_t> current_charge_ = 0;
    int32_t charge_num_ = 1;
};

// The black dragon's next strike, and who fights whom in a round of the finale: the frame decides, so that
// all rooms come to the same.
struct DragonStrike {
    int32_t room = -1;
    int32_t strength = 0;

    static DragonStrike At(int32_t frame, int32_t min_player_id, int32_t most);
};
// Rooms: of the dragon, of the summoner, of the brewer.
std::array<int32_t, DragonDuel::rooms> RolesAt(int32_t frame);

}  // namespace game
