#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "battle/combat/heroes/basic_hero.h"
#include "battle/players/player_in_game_vo.h"
#include "config/constants/frame_sync_action_type.h"
#include "engine/core/callback.h"

namespace game {

// Plays for one seat where two sides fight, by the commands that people give. At times it weighs all that it
// could do with its money and its cards, by the scores of `robot_config`, and does the best of it. It merges
// heroes and cares for their equipment all the while. Every client has its own, and all decide the same.
class PvpRobot {
  public:
    PvpRobot(const PlayerInGameVO& player, int32_t seat);
    ~PvpRobot();
    PvpRobot(const PvpRobot&) = delete;
    PvpRobot& operator=(const PvpRobot&) = delete;

    void Update();

  private:
    struct View;  // what it sees of its own side

    void Send(FrameSyncActionType type, std::vector<int32_t> arguments = {}) const;
    int32_t ThinkingTime() const;

    void DoBest(const View& view) const;
    std::optional<int32_t> FreePad(const View& view) const;
    void Merge(const View& view);
    void TakeOffer(const View& view) const;
    void Equip(const View& view) const;
    void EquipAll(const View& view) const;
    void OnHeroPlaced(engine::Ref<BasicHero> hero);

    const int32_t session_id_, robot_level_, seat_;
    const GameMode mode_;
    // Frames.
    int32_t next_deed_, next_merge_ = 0, next_care_, equips_all_at_ = -1;
};

}  // namespace game
