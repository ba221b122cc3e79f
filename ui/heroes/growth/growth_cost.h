#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

#include "ui/heroes/growth/growth_button.h"
#include "ui/rewards/currency_item.h"

namespace game {

// What a step of a hero costs, beside the button that takes it: along the lower edge of each page on which
// heroes grow.
//
//     growthCost->Show(HeroStep::ToQuality(skin));
class GrowthCost : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // `later` tells the price of a step that is still to come while the next one costs only experience.
    void Show(const HeroStep& step, const HeroStep& later = {});

    Widget<Text> title_text, note_text;
    Widget<SceneObject> cards_gob;
    Widget<Text> txt_progress;
    Widget<ProgressBar> progress;
    std::array<Widget<Button>, 2> item_checks;  // of two kinds of things, he pays one
    std::array<Widget<CurrencyItem>, 2> cost_items;
    Widget<CurrencyItem> cost_res;
    Widget<GrowthButton> growthButton;

  private:
    void Choose(size_t choice);
    void ShowPrice();

    HeroStep step_, priced_;
    size_t choice_ = 0;
};

}  // namespace game
