#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

// The place for a model of a hero, which turns when it's pulled. Other screens put the model there, and take
// it away with Clear.
class HeroPreviewUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    void Clear();

    Widget<SceneObject> preview_parent;
    engine::Ref<SceneObject> hero_model;

  private:
    void Turn(float moved);
};

}  // namespace game
