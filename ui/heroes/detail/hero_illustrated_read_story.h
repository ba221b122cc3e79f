#pragma once

#include <cstdint>

#include "engine/ui/scroll_view.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// The story of a hero.
class HeroIllustratedReadStory : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // The action follows when the player has read the story.
    void Open(int32_t skin_id, const Callback<void()>& action = {});
    void Close();

    Widget<SceneObject> hero_preview_parent;
    Widget<Text> name_text;
    Widget<engine::ScrollView> scrollRect;
    Widget<Text> desc;
    Widget<Button> reward_button;  // for whoever reads it for the first time
    Widget<Button> close_button;

  private:
    void Lingqu() { reward_button.SetActive(false); }

    Callback<void()> action_;
};

}  // namespace game
