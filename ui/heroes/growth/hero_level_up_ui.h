#pragma once

#include <cstdint>
#include <string>

#include "ui/heroes/detail/hero_page.h"
#include "ui/heroes/growth/growth_cost.h"
#include "ui/heroes/hero_quality_item.h"
#include "ui/lists/list_adapter.h"

namespace game {

// Something that a quality opens, or that grows with it.
class QualityEffectRow : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    struct Shown {
        std::string name;
        std::string before, after;  // of what grows
        int32_t quality = 0;        // that opens it
        bool is_reached = false;
        int32_t hero = 0;  // who gets what it opens
    };
    void SetData(const Shown& shown);

    Widget<Picture> reached_icon;
    Widget<Text> name_text, before_text, after_text;
    Widget<Button> btn_click;  // tells all that it opens

  private:
    Shown shown_;
};
struct QualityEffectAdapter : ListOf<QualityEffectRow::Shown, QualityEffectRow> {};

// A better quality of a hero: what it takes, what it adds and what it opens.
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
