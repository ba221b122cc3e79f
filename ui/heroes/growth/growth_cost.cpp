#include "ui/heroes/growth/growth_cost.h"

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "base/string_data.h"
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

void GrowthCost::Show(const HeroStep& step, const HeroStep& later) {
    if (step.skin != step_.skin) choice_ = 0;
    step_ = step;
    priced_ = step.to == HeroStep::To::Level && later.to != HeroStep::To::Nothing ? later : step;
    ShowPrice();
}

void GrowthCost::Choose(size_t choice) {
    choice_ = choice;
    ShowPrice();
}

void GrowthCost::ShowPrice() {
    const tolvi::StringData& texts = tolvi::StringData::Instance();
    const bool is_quality = priced_.to == HeroStep::To::Quality;
    const bool is_there = priced_.to != HeroStep::To::Nothing;
    title_text->SetValue(!is_there ? texts.GetString("SYSTEM_TIPS_596")
                                   : texts.GetString(is_quality ? "HERO_QUALITY_NEEDS" : "HERO_BREAK_NEEDS",
                                                     {std::to_string(priced_.level + (is_quality ? 0 : 1))}));
    note_text->SetValue(priced_.items.size() > 1 ? texts.GetString("HERO_ONE_OF_TWO") : "");
    cards_gob.SetActive(is_quality);
    const int32_t cards = !is_quality ? 0 : Store<HeroCollection>().GetGveHeroCardNum(priced_.skin);
    txt_progress->SetValue(engine::Concat(cards, '/', priced_.cards));
    progress->SetValue(priced_.cards > 0 ? static_cast<float>(cards) / static_cast<float>(priced_.cards) : 1);
    for (size_t i = 0; i < cost_items.size(); ++i) {
        const bool has_item = i < priced_.items.size();
        item_checks[i].SetActive(has_item);
        cost_items[i].SetActive(has_item);
        if (!has_item) continue;
        item_checks[i]->SetStyle(i == choice_ ? Button::Style::Chosen : Button::Style::Row);
        cost_items[i]->SetCostItemData(priced_.items[i].item_id, priced_.items[i].item_count, true);
    }
    cost_res.SetActive(priced_.resource.has_value());
    if (priced_.resource)
        cost_res->SetCostDataWithOut(priced_.resource->item_id, priced_.resource->item_count, false);
    growthButton->Show(step_, choice_);
}

}  // namespace game
