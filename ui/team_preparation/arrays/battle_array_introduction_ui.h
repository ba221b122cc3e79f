#pragma once

#include <array>
#include <cstdint>

#include "ui/base/basic_ui_screen.h"
#include "ui/heroes/hero_labels.h"

namespace game {

// Explains in several pages how to make a line-up.
class BattleArrayIntroductionUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close();
    void SetPage(int32_t page);  // the nearest one that there is
    int32_t Page() const { return curIdx_; }

    std::array<Widget<SceneObject>, 3> itemList;
    std::array<Widget<DotItem>, 3> pagePoint;
    Widget<Button> left_button, right_button, close_button;

  private:
    int32_t curIdx_ = 0;
};

}  // namespace game
