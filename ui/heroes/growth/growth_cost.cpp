#include "ui/heroes/growth/growth_cost.h"

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(GrowthCost, title_text, note_text, In(cards_gob, txt_progress, progress), item_checks, cost_items,
       cost_res, growthButton);

void GrowthCost::OnShow() {
    BasicUIScreen::OnShow();
    choice_ = 0;
    for (size_t i = 0; i < item_checks.size(); ++i)
        Listen(item_checks[i], Callback<void()>([this, i] { Choose(i); }));
}

void GrowthCost::Show(const HeroStep& step) {
    if (step.skin != step_.skin) choice_ = 0;
    step_ = step;
    ShowPrice();
}

void GrowthCost::Choose(size_t choice) {
    choice_ = choice;
    ShowPrice();
}

void GrowthCost::ShowPrice() {
    // In the order of HeroStep::To.
    constexpr const char* titles[] = {"SYSTEM_TIPS_596", "HERO_LEVEL_NEEDS", "HERO_BREAK_NEEDS",
                                      "HERO_QUALITY_NEEDS"};
    const bool is_quality = step_.to == HeroStep::To::Quality;
    title_text->SetValue(TextOf(step_.is_lent ? "HERO_LEVEL_LENT" : titles[static_cast<size_t>(step_.to)],
                                {std::to_string(step_.level + (is_quality ? 0 : 1))}));
    // While something else is in its way, nothing can be paid yet.
    const HeroStep paid = step_.IsOpen() ? step_ : HeroStep();
    std::vector<ItemAnyInfo> items = paid.items;
    if (paid.to == HeroStep::To::Level)
        items = {ItemAnyInfo::OfItem(HeroStep::experience_item, paid.experience)};
    note_text->SetValue(items.size() > 1 ? TextOf("HERO_ONE_OF_TWO") : "");
    cards_gob.SetActive(is_quality);
    const int32_t cards = !is_quality ? 0 : Store<HeroCollection>().GetGveHeroCardNum(step_.skin);
    txt_progress->SetValue(engine::Concat(cards, '/', step_.cards));
    progress->SetValue(step_.cards > 0 ? static_cast<float>(cards) / static_cast<float>(step_.cards) : 1);
    for (size_t i = 0; i < cost_items.size(); ++i) {
        const bool has_item = i < items.size();
        item_checks[i].SetActive(has_item);
        cost_items[i].SetActive(has_item);
        if (!has_item) continue;
        const bool is_chosen = items.size() > 1 && i == choice_;
        item_checks[i]->SetStyle(is_chosen ? Button::Style::Chosen : Button::Style::Row);
        cost_items[i]->SetCostItemData(items[i].item_id, items[i].item_count, false);
        // A touch on the other one chooses it, before it's explained.
        cost_items[i]->btn_click.SetActive(items.size() < 2 || is_chosen);
    }
    cost_res.SetActive(paid.resource.has_value());
    if (paid.resource) cost_res->SetCostDataWithOut(paid.resource->item_id, paid.resource->item_count, false);
    growthButton->Show(step_, choice_);
}

}  // namespace game
