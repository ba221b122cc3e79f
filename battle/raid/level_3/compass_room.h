#pragma once

#include <cstdint>
#include <set>

#include "base/published.h"
#include "battle/raid/raid_vo.h"

namespace game {

// A room's part in the phase of the compass: clones in its round, and then a boss for each player, who
// decides whether what he does to it turns the pointer.
class RaidLevel3Phase2VO : public RaidBasicVO {
  public:
    void Construct(const RaidRoom& room) {
        RaidBasicVO::Construct(room);
        PlaceCrystals(Crystals::Owners);
    }
    void AddTo(StateDigest& digest) const override {
        RaidBasicVO::AddTo(digest);
        digest.AddList(*holding_back.Get());
    }

    tolvi::Published<std::set<int32_t>> holding_back;  // session ids: their damage turns nothing

  private:
    void OnRegister() override;
};

// A flag for each seat of the room: whether somebody sits there and hasn't left.
std::vector<int32_t> TakenSeats();

}  // namespace game
