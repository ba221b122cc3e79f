#pragma once

#include <string_view>

#include "app/stores/people/player_card.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// The title that a player wears: its picture and name, or an effect in their place. Hidden for players
// without one.
class TitleIconItem : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;

    void SetData(const Ornaments& ornaments, bool show_effect);
    float Width() const;  // points, of what is seen

    Widget<Picture> icon;
    Widget<Text> name_text;
    Widget<SceneObject> preview_gob;  // holds what moves

  private:
    void ShowEffect(std::string_view effect);
};

}  // namespace game
