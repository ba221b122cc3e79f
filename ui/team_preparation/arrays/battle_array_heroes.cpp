#include "ui/team_preparation/arrays/battle_array_heroes.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "config/managers/heroes/hero_utils.h"
#include "ui/base/drag_item.h"
#include "ui/team_preparation/arrays/battle_array_edit_ui.h"

namespace game {

FIELDS(BattleArrayPoolUI, colour_buttons, card_pool_sv, close_button, editUI);

// ---- all of them

void BattleArrayPoolUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&BattleArrayPoolUI::Close>(this));
    for (size_t colour = 0; colour < colour_buttons.size(); ++colour)
        Listen(colour_buttons[colour], [this, colour] { SetColour(static_cast<int32_t>(colour)); });
}

void BattleArrayPoolUI::Open() {
    Object().SetActive(true);
    choose_color_ = -1;
    UpdateCardPoolList(true);
}

void BattleArrayPoolUI::SetColour(int32_t colour) {
    choose_color_ = choose_color_ == colour ? -1 : colour;
    UpdateCardPoolList(true);
}

void BattleArrayPoolUI::UpdateCardPoolList(bool is_sort) {
    if (!Visible()) return;
    if (is_sort) {
        const HeroCollection& own = Store<HeroCollection>();
        const auto colour_of = [](int32_t hero) { return HeroUtils::ColourOf(hero); };
        card_list.clear();
        std::ranges::copy_if(own.all_hero_list, std::back_inserter(card_list), [&](int32_t hero) {
            return choose_color_ == -1 || colour_of(hero) == choose_color_;
        });
        std::ranges::stable_sort(card_list, std::greater(), [&](int32_t hero) {
            return 1000 * int64_t{colour_of(hero)} + (hero - 600'000) / 100 +
                   (editUI->IsInBanPool(hero) ? 100'000 : 0) + (own.HasGveHero(hero) ? 10'000 : 0) +
                   (editUI->IsBanCard(hero) ? 0 : 100);
        });
    }
    for (size_t colour = 0; colour < colour_buttons.size(); ++colour) {
        const bool is_chosen = static_cast<int32_t>(colour) == choose_color_;
        colour_buttons[colour]->SetStyle(is_chosen ? Button::Style::Chosen : Button::Style::Row);
    }
    FillLater(
        card_pool_sv, [this] { card_pool_sv->SetItems(card_list); }, is_sort ? Then::ToStart : Then::Stay);
}

// ---- somebody without a pad

void BattleArrayEditItem::OnShow() {
    HeroFace::OnShow();
    const Widget<BattleArrayEditUI> editUI = Object().GetAbove<BattleArrayEditUI>();
    const auto drag = DragItem::On(hero_item_button);
    drag->OnTap = [this, editUI] { editUI->CancelBanPool(choose_id_); };
    drag->OnOver = [this, editUI](engine::Vec2 point) { editUI->HoldHero(choose_id_, point); };
    drag->OnDrop = [this, editUI](engine::Vec2 point) { editUI->DropHero(choose_id_, point); };
    drag->OnEnd = [editUI] { editUI->LetGo(); };
}

void BattleArrayEditItem::SetData(int32_t hero) {
    // The drop would place another one.
    if (std::exchange(choose_id_, hero) != hero) DragItem::On(hero_item_button)->Cancel();
    Show(hero);
}

}  // namespace game
