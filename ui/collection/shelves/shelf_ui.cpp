#include "ui/collection/shelves/shelf_ui.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/states/state_events.h"
#include "app/text/text_of.h"
#include "base/string_data.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "engine/templates/fields.h"
#include "engine/ui/drop_down.h"
#include "net/messages/gve.h"
#include "net/messages/heroes.h"
#include "net/messages/items.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(ShelfUI, page, noteUI, Hidden(nothing_text), count_text, count_bar, about_text, slot_text,
       quality_text, dropdown);

void ShelfUI::OnShow() {
    BasicUIScreen::OnShow();
    page->pressed = Bind<&ShelfUI::Choose>(this);
    std::vector<std::string> types;
    constexpr int32_t kinds = 5;
    for (int32_t type = 0; type < kinds; ++type)
        types.push_back(tolvi::StringData::Instance().GetStringOffset("SHELF_FORMULA_TYPES", type));
    dropdown->SetOptions(types);
    Listen(dropdown, Callback<void(int)>([this](int option) { SetTypeChange(option); }));
}

void ShelfUI::Open(const Shelf& shelf, int32_t player) {
    if (std::exchange(player_, player) != player) collected_ = {};
    shelf_ = &shelf;
    chosen_ = 0;
    formula_type_ = -1;
    Object().SetActive(true);
    dropdown->SetValueSilently(0);
    dropdown.SetActive(HasFormulas());
    slot_text->SetValue("");
    quality_text->SetValue("");
    Fill(Then::ToStart);
    shelf.ask(*this, player);
}

bool ShelfUI::HasFormulas() const {
    return shelf_ && shelf_->cards == CollectionEquipFormulaUI::Cards;
}

// ---- what the server tells

void ShelfUI::TakeEquipment(const S2C_GetTargetEquipPokedex& told) {
    collected_.equipment = told.equip_id_list;
    Fill(Then::Stay);
}
void ShelfUI::TakeFormulas(const S2C_GetTargetEquipCombine& told) {
    collected_.formulas.emplace();
    for (const S2C_EquipCombineInfo& formula : told.equip_combine_info)
        (*collected_.formulas)[formula.id] = formula.level;
    Fill(Then::Stay);
}
void ShelfUI::TakeHeroes(const S2C_GveHeroesInfo& told) {
    int32_t& quality = collected_.quality.emplace(0);
    for (const S2C_GveHeroInfo& hero : told.heroes.gve_card_package.Values()) quality += hero.quality;
    Fill(Then::Stay);
}
void ShelfUI::TakePieces(const S2C_PetEquipIllustrated& told) {
    constexpr int32_t no_suit = -1;
    collected_.pieces = told.equips;
    std::erase_if(*collected_.pieces, [](int32_t piece) {
        return FieldOr(PetConfigManager::Instance().GetNewEquipVO(piece), &GveNewEquipVO::suit_id, no_suit) ==
               no_suit;
    });
    Fill(Then::Stay);
}
void ShelfUI::TakeEnemies(const S2C_StringArrayHolder& told) {
    collected_.enemies = told.strs;
    Fill(Then::Stay);
}

// ---- what is seen

void ShelfUI::SetTypeChange(int32_t option) {
    formula_type_ = option - 1;
    Fill(Then::ToStart);
}

void ShelfUI::Fill(Then then) {
    if (!shelf_) return;
    const bool is_known = shelf_->is_known(collected_);
    cards_ = is_known ? shelf_->cards(collected_) : std::vector<BookEntry>();
    if (HasFormulas() && formula_type_ != -1) {
        std::erase_if(cards_, [this](const BookEntry& card) {
            return CollectionEquipFormulaUI::TypeOf(card.id) != formula_type_;
        });
    }
    if (HasFormulas() && collected_.quality) {
        const int32_t slots = ShopConfigManager::Instance().GetFormulaSlotNum(*collected_.quality);
        slot_text->SetValue(TextOf("SYSTEM_TIPS_605", {std::to_string(slots)}));
        quality_text->SetValue(TextOf("SYSTEM_TIPS_606", {std::to_string(*collected_.quality)}));
    }
    // One card is always chosen: at first one that the player has.
    if (std::ranges::find(cards_, chosen_, &BookEntry::id) == cards_.end()) {
        const auto own = std::ranges::find(cards_, true, &BookEntry::is_owned);
        chosen_ = own == cards_.end() ? 0 : own->id;
    }
    const auto owned = std::ranges::count(cards_, true, &BookEntry::is_owned);
    const std::string count = TextOf("BOOK_COUNT", {std::to_string(owned), std::to_string(cards_.size())});
    count_text->SetValue(is_known ? count : "");
    count_bar->SetValue(cards_.empty() ? 0 : static_cast<float>(owned) / static_cast<float>(cards_.size()));
    about_text->SetValue(TextOf(shelf_->about));
    BookPage::Content content{.title = TextOf(shelf_->name), .entries = cards_};
    for (BookEntry& card : content.entries) card.is_chosen = card.id == chosen_;
    page->Show(content, then);
    noteUI.SetActive(chosen_ != 0);
    nothing_text.SetActive(is_known && chosen_ == 0);
    if (chosen_ != 0) noteUI->Show(shelf_->tell(chosen_, collected_));
}

void ShelfUI::Choose(int32_t id) {
    const auto card = std::ranges::find(cards_, id, &BookEntry::id);
    if (card == cards_.end()) return;
    if (!card->is_owned && !shelf_->why_not.empty()) return UIUtils::ShowTip(shelf_->why_not);
    chosen_ = id;
    if (shelf_->pressed) shelf_->pressed(id, collected_);
    Fill(Then::Stay);
}

}  // namespace game
