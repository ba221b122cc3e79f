#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "battle/players/player_in_game_vo.h"
#include "battle/robots/robot.h"
#include "engine/core/callback.h"

namespace game {

// Plays where two sides fight. At times it weighs all that it could do with its money and its cards, by the
// scores of `robot_config`, and does the best of it. It merges heroes and cares for their equipment all the
// while.
class PvpBasicRobot final : public Robot {
  public:
    PvpBasicRobot(const PlayerInGameVO& player, int32_t seat);
    ~PvpBasicRobot();

    void Update();

  private:
    struct View;  // what it sees of its own side

    int32_t ThinkingTime() const;

    void DoBest(const View& view) const;
    std::optional<int32_t> FreePad(const View& view) const;
    void Vote() const;
    void Merge(const View& view);
    void TakeOffer(const View& view) const;
    void Equip(const View& view) const;
    void EquipAll(PlayerInGameVO& player) const;
    void OnHeroPlaced(engine::Ref<BasicHero> hero);

    const int32_t robot_level_, seat_;
    const GameMode mode_;
    // Frames.
    int32_t next_deed_, next_merge_ = 0, next_care_, equips_all_at_ = -1, votes_at_ = -1;
};

}  // namespace game
