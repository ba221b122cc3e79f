#pragma once

#include <cstddef>

#include "ui/base/basic_ui_screen.h"

namespace game {

// Explains what is new in the prologue's second level: a line beside each thing when the player first sees
// it, one at a time and once in his life.
class FirstSightUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    Widget<SceneObject> note_gob;  // goes after a while, or when it's touched
    Widget<Text> note_text;
    Widget<Button> note_button;

  private:
    void TellNext();
    void EndNote();

    static constexpr size_t none = static_cast<size_t>(-1);
    size_t told_ = none;   // the thing that is being explained
    double until_ = 0;     // seconds of the runtime
    bool is_over_ = true;  // nothing is new any more
};

}  // namespace game
