#pragma once

#include <cstdint>
#include <vector>

#include "app/stores/question.h"
#include "net/messages/gve_records.h"
#include "net/messages/heroes_records.h"
#include "net/messages/items_records.h"
#include "net/messages/shared_records.h"
#include "ui/collection/shelves/shelf.h"

namespace engine {
class DropDown;
}

namespace game {

// An open book: at the left the cards of a shelf, at the right the text about the chosen one.
class ShelfUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Opens a shelf of this player. The cards come as soon as the server has told what he has.
    void Open(const Shelf& shelf, int32_t player);
    void Close() { Object().SetActive(false); }
    // Only for formulas: shows those for one kind of heroes, from 1; 0 shows all.
    void SetTypeChange(int32_t option);
    void Choose(int32_t id);

    // To the server, and what becomes of its answers.
    Question things, heroes;
    void TakeEquipment(const S2C_GetTargetEquipPokedex& told);
    void TakeFormulas(const S2C_GetTargetEquipCombine& told);
    void TakeHeroes(const S2C_GveHeroesInfo& told);
    void TakePieces(const S2C_PetEquipIllustrated& told);
    void TakeEnemies(const S2C_StringArrayHolder& told);

    Widget<BookPage> page;
    Widget<BookNoteUI> noteUI;
    Widget<engine::DropDown> dropdown;
    Widget<Text> nothing_text, count_text, about_text, slot_text, quality_text;
    Widget<ProgressBar> count_bar;

  private:
    void Fill(Then then);
    bool HasFormulas() const;

    const Shelf* shelf_ = nullptr;
    int32_t player_ = -1;
    Collected collected_;
    std::vector<BookEntry> cards_;
    int32_t formula_type_ = -1;
    int32_t chosen_ = 0;
};

}  // namespace game
