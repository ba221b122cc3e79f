#pragma once

#include <cstdint>

#include "ui/base/row_pool.h"
#include "ui/rewards/reward_item.h"
#include "ui/team_preparation/team_editor.h"

namespace game {

using RecommendEquipItem = RewardItem;

// A hero of a team, with the equipment that suits him.
class RecommendHeroItem : public TeamHeroCard {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetCoreHeroData(int32_t hero);

    engine::Template<RecommendEquipItem> equip_item;

  private:
    RowPool<RecommendEquipItem> equip_item_list_;
};

}  // namespace game
