#pragma once

#include <array>
#include <cstdint>

#include "engine/templates/fields.h"
#include "ui/base/light.h"
#include "ui/base/row_pool.h"
#include "ui/heroes/attribute_panel.h"
#include "ui/heroes/detail/hero_page.h"
#include "ui/heroes/growth/growth_cost.h"
#include "ui/heroes/hero_traits.h"

namespace game {

// A mark for a break on the bar of a hero's levels.
class HeroBreakMark : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<SceneObject> passed_gob, next_gob;
    Widget<Text> level_text;
};

// The page about a hero's level: his attributes, and the next step.
class HeroInfoAttr : public HeroPage {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void UpdateInfo(int32_t skin) override;
    // Whether heroes raise each other's levels: that begins when the player has enough rare ones.
    static bool HasResonance();

    Widget<Glow> hero_lv_animation;  // lights up with each new level
    Widget<Text> hero_level, lv_limit;
    Widget<Text> hero_exp_text;  // what he has learned for the next level, of what it takes
    Widget<Text> lvup_exp_text;  // what all heroes share, of what he lacks
    ScriptButton resonance_button{"OpenHeroResonanceUI"};
    Widget<ProgressBar> exp_bar;
    engine::Template<HeroBreakMark> break_template;
    std::array<Widget<Picture>, 4> hero_styles;
    Widget<AttributePanel> infoAttr;
    Widget<Text> next_text;       // above what the next level adds
    Widget<Button> btn_attr_tip;  // explains the attributes
    Widget<HeroTraitsAdapter> infoSkill;
    Widget<GrowthCost> growthCost;

  private:
    void ShowWay(int32_t colour, int32_t level);
    void ShowRise();

    int32_t level_ = -1;
    RowPool<HeroBreakMark> breaks_;
    float learned_ = 0, before_rise_ = 0;  // of the next level, and of the one before that he has reached
    float filled_ = 1;                     // how much of the bar's run after a new level is over
};

}  // namespace game
