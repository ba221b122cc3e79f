#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "ui/base/basic_ui_screen.h"

namespace game {

// A short message out of the SceneObjectPoolManager, to which it returns when its time is over.
class SceneAnimator : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    // `effect` is the address in the pool, `state` what its animation plays.
    void Init(std::string_view effect, std::string_view state, const std::string& caption,
              double seconds = 2);

    Widget<Text> text;

  private:
    std::string effect_name_;
    double seconds_left_ = 0;
};

// Tells of a new level of the population, with the chance of each colour of heroes in percent, and a mark at
// those that have risen.
class PopLevelUpSceneAnimator : public SceneAnimator {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetSteps(const std::vector<int32_t>& before, const std::vector<int32_t>& now);

    std::array<Widget<Text>, 4> txt_hero_step;
    std::array<Widget<Picture>, 4> is_up;
};

}  // namespace game
