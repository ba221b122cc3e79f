#pragma once

#include <cstdint>
#include <deque>
#include <set>
#include <string>
#include <vector>

#include "base/fixed_array.h"

namespace game {

class PlayerInGameVO;
struct FettersDataVO;

// Some heroes are stronger while all of them stand on the field. Which bonds a player has is worked out at
// the end of each tick in which a hero came or left.
class PlayerBonds {
  public:
    explicit PlayerBonds(PlayerInGameVO& player) : player_(player) {}

    // After a hero with these bonds has come or left.
    void RefreshFetter(bool is_in_ground, const std::vector<std::string>& fetters_id, int32_t hero_id);
    void FrameUpdate();

  private:
    struct RefreshFetterVO {
        bool is_in_ground;
        std::vector<std::string> fetters_id;
        int32_t hero_id;
    };
    using Field = tolvi::FixedArray<int32_t>;  // heroes
    using Bonds = std::set<std::string>;       // by id, which decides whose triggers begin first

    bool Refresh(const RefreshFetterVO& change);
    Bonds PossibleBonds() const;
    bool IsReady(const FettersDataVO& bond) const;
    void Start(const FettersDataVO& bond, const Field& field);
    void End(const FettersDataVO& bond);
    void ShowBonds();

    PlayerInGameVO& player_;
    std::deque<RefreshFetterVO> refresh_fetter_vos_;
    Bonds play_effect_fetters_list_;
};

}  // namespace game
