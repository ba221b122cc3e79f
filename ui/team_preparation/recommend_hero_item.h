#pragma once

#include <cstdint>

#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/heroes/hero_face.h"
#include "ui/rewards/reward_item.h"

namespace game {

using RecommendEquipItem = RewardItem;

// A hero with the equipment that suits him. Editors of teams use TeamHeroCard instead.
class RecommendHeroItem : public HeroFace {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetCoreHeroData(int32_t hero);

    engine::Template<RecommendEquipItem> equip_item;

  private:
    RowPool<RecommendEquipItem> equip_item_list_;
};

}  // namespace game
