#pragma once

#include <cstdint>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"
#include "ui/heroes/hero_labels.h"
#include "ui/heroes/hero_quality_item.h"

namespace game {

// A hero as large as possible, with his name and his growth. Some skins have several forms, which a button
// goes through.
class HeroChangeUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    // Shows the first form of a skin. The callback is called for each form from now on.
    void SetHero(int32_t skin, const Callback<void(int32_t form)>& callback = {});
    // Shows the same form again, with what has changed.
    void UpdatePreview();
    bool IsHasChange() const { return Forms().size() > 1; }

    int32_t current_hero_id = 0;  // the form that is shown
    bool greets = true;           // Whether a hero is heard as soon as he's shown; each further form is.

    Widget<SceneObject> hero_preview_parent;
    Widget<SceneObject> shade_gob;  // behind the texts
    Widget<SceneObject> text_gob;   // all that is told of him
    Widget<SceneObject> tag_gob;
    Widget<Text> hero_name, colour_text, title_text;
    Widget<HeroQualityItem> quality_item;
    Widget<Picture> wing_icon;  // paintings have no shoulders for what he wears there
    Widget<Button> btn_change;
    Widget<Button> video_shoot_button;  // plays the film of his attack, if there is one
    engine::Template<DotItem> page_point;

  private:
    std::vector<int32_t> Forms() const;
    void BtnClickChange();
    void Strike();
    void UpdateModel();
    void Speak() const;
    void ShowWing();

    int32_t skin_ = 0;
    size_t current_index_ = 0;
    Callback<void(int32_t form)> change_callback_;
    RowPool<DotItem> page_points_;
};

}  // namespace game
