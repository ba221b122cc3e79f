#pragma once

#include <cstdint>

#include "ui/rewards/reward_icons.h"

namespace game {

// What a level gives: for the first victory, and for each one.
class DifficultyRewardUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetLevel(int32_t level);

    Widget<SceneObject> received_gob;  // the first ones
    Widget<RewardIcons> first_rewards, rewards;
};

}  // namespace game
