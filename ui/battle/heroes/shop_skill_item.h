#pragma once

#include <cstdint>
#include <string>

#include "engine/ui/area.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// What a hero does in a battle.
class ShopSkillItem : public BasicUIScreen, public engine::Measured {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Hidden without such a skill.
    void SetSkillData(const std::string& skill_id, int32_t skin_id, int32_t hero_quality);
    engine::Vec2 NaturalSize(float width) override;

    Widget<Picture> icon;
    Widget<Text> skill_name, desc_text;
};

}  // namespace game
