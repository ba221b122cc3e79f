#pragma once

#include <cstdint>

#include "ui/base/basic_ui_screen.h"

namespace game {

// After the last boss comes one who can't be beaten, and all damage to him counts: tells how long it is until
// then, and that he is there.
class FinalDamageUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void Open(int32_t frames);
    void Close();

    Widget<SceneObject> state_1, state_2;
    Widget<Text> state_text_1;

  private:
    float showtime_ = 0;  // seconds that the current one stays
    int32_t last_second_ = -1;
};

}  // namespace game
