#pragma once

#include <cstdint>
#include <string>

#include "engine/ui/area.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// The description of a hero's skill in a battle.
class ShopSkillItem : public BasicUIScreen, public engine::Measured {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Pass all_stars where stars don't matter. Skills get better with the hero's stars, from 0; what he lacks
    // is grey. Hides when the hero has no such skill.
    static constexpr int32_t all_stars = 10'000;
    virtual void SetSkillData(const std::string& skill_id, int32_t skin_id, int32_t hero_quality,
                              int32_t star = all_stars);

    engine::Vec2 NaturalSize(float width) override;

    Widget<Picture> icon;
    Widget<Text> skill_name, desc_text;
};

// A skill that also says whether it works by itself.
class TitleSkillShowItem : public ShopSkillItem {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetSkillData(const std::string& skill_id, int32_t skin_id, int32_t hero_quality,
                      int32_t star = all_stars) override;

    Widget<Text> title_txt;
};
using SkillTipsUI = ShopSkillItem;

}  // namespace game
