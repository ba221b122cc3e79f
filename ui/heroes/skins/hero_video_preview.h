#pragma once

#include <cstdint>

#include "ui/base/basic_ui_screen.h"

namespace game {

// Plays how a hero comes in.
class HeroVideoPreview : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    // `on_complete` is called once, when the hero stands there.
    void SetData(int32_t skin_id, const Callback<void()>& on_complete);

    Widget<SceneObject> characterAnim;

  private:
    void Complete();

    Callback<void()> on_complete_;
};

}  // namespace game
