#pragma once

#include <cstdint>
#include <string_view>

#include "engine/math/fixed_vector.h"
#include "ui/base/main_tip_ui.h"

namespace game {

// Lines and little pictures that pass over a battle: what is refused, what goes on, and the place that a hero
// takes, which flies to the counter of the population.
class TipsLabelLayer : public MainTipUI {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    engine::Template<Picture> population_icon;

  private:
    void ShowTip(std::string_view text);
    void ShowTipLabelByTime(std::string_view text, float seconds);
    void PvpHpTip(std::string_view key, int32_t state);
    void HeroPopulationTip(int32_t population, engine::FixedVec3 hero);
};

}  // namespace game
