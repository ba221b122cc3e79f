#pragma once

#include <array>

#include "net/messages/profile_records.h"
#include "ui/heroes/attribute_panel.h"
#include "ui/heroes/growth/quality_effect_row.h"

namespace game {

// The level and the attributes of a hero on somebody's shelves.
class HomeHeroInfoAttr : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void Open(const S2C_HomeHeroInfo& info);
    void UpdateInfo(const S2C_HomeHeroInfo& info);

    Widget<Text> hero_level, lv_limit;
    std::array<Widget<Picture>, 4> hero_styles;
    Widget<AttributePanel> infoAttr;
    Widget<Text> next_text;  // above what the next level adds
};

// What the hero's qualities have opened.
class HomeHeroLevelUpUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void Open(const S2C_HomeHeroInfo& info);

    Widget<QualityEffectAdapter> effectListAdapter;
};

}  // namespace game
