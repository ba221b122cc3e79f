#pragma once

#include <cstdint>

#include "ui/heroes/detail/hero_page.h"
#include "ui/heroes/growth/growth_cost.h"
#include "ui/heroes/growth/quality_effect_row.h"
#include "ui/heroes/hero_quality_item.h"

namespace game {

// The page for a hero's next quality: its price, what it adds and what it opens.
class HeroLevelUpUI : public HeroPage {
  public:
    void ListFields(engine::FieldList& list) override;

    void OnShow() override;
    void UpdateInfo(int32_t skin) override;

    Widget<HeroQualityItem> current_quality_item, next_quality_item;
    Widget<Text> current_quality_text, next_quality_text;
    Widget<SceneObject> next_gob, full_gob;
    Widget<QualityEffectAdapter> propertyListAdapter, effectListAdapter;
    Widget<GrowthCost> growthCost;
    Widget<Button> quick_quality_up_button;  // for a single thing, without cards

  private:
    void FillProperties(int32_t skin, int32_t colour);
    void UpdataLvUpEffect(int32_t skin);

    int32_t skin_ = 0;
};

}  // namespace game
