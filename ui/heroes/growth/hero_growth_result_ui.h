#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"
#include "ui/heroes/hero_quality_item.h"

namespace game {

// An attribute that has grown.
class GrowthResultRow : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    struct Shown {
        std::string_view row;  // name of the attribute
        std::string name, before, after;
    };
    void SetData(const Shown& shown);

    Widget<Text> name_text, before_text, after_text;
};

// Shows a hero large after a break or with a better quality, and what that has brought.
class HeroGrowthResultUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void OpenBreak(int32_t skin);
    void OpenQuality(int32_t skin);
    void Close() { Object().SetActive(false); }

    Widget<SceneObject> hero_preview_parent;
    Widget<Text> title_text, hero_name;
    Widget<SceneObject> quality_gob;
    Widget<HeroQualityItem> current_quality_item, next_quality_item;
    engine::Template<GrowthResultRow> row_template;
    Widget<SceneObject> unlock_gob;
    Widget<Text> level_up_effect_text;
    Widget<Button> btn_close;

  private:
    void Open(int32_t skin, const char* title, const std::vector<GrowthResultRow::Shown>& rows);

    RowPool<GrowthResultRow> rows_;
};
using HeroLevelBreakResultUI = HeroGrowthResultUI;
using HeroLevelUpResultUI = HeroGrowthResultUI;

}  // namespace game
