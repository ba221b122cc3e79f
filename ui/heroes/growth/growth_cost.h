#pragma once

#include <array>
#include <cstddef>
#include <cstdint>

#include "ui/heroes/growth/growth_button.h"
#include "ui/rewards/currency_item.h"

namespace game {

// The price of a hero's next step, along the lower edge of each page with a GrowthButton.
//
//     growthCost->Show(HeroStep::ToQuality(skin));
class GrowthCost : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Show(const HeroStep& step);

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

    HeroStep step_;
    size_t choice_ = 0;  // of the items
};

}  // namespace game
