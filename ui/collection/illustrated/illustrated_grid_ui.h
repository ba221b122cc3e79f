#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "net/messages/heroes_records.h"
#include "ui/collection/illustrated/illustrated_kinds.h"

namespace game {

// All that the book lists of one kind: a page for each colour, two of them at a time. A touch describes a
// thing; one on what it brings enters it.
class IllustratedGridUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Sorts the entries when `is_first`; later calls keep the order, so that nothing moves under the player's
    // finger.
    void Open(const IllustratedKind& kind, const S2C_Illustrated& state, bool is_first);
    void Refresh(const S2C_Illustrated& state);
    void Close() { Object().SetActive(false); }

    // The entries that can be drawn now, each as often as it can, and the experience that this brings.
    std::vector<int32_t> Drawable() const;
    int32_t Gain() const;
    void Draw(int32_t id);
    // Tells which cards on the open pages can be drawn.
    void TellDrawable() const;
    // Ignores touches until the server has answered, but for three seconds at most.
    void AddMask();
    bool IsMasked() const;
    // Whether the entry's card is on an open page, so that a badge can fly from it.
    bool IsAddFly(int32_t id) const { return CardOf(id) != nullptr; }

    std::vector<IllustratedEntry> alllist;

    std::array<Widget<BookPage>, 2> pages;
    Widget<Button> back_button, next_button;

  private:
    bool CanBeDrawn(const IllustratedEntry& entry) const {
        return entry.is_has && kind_->can_be_drawn(entry.id, entry.valueNum);
    }
    SceneObject* CardOf(int32_t id) const;
    void Enter(int32_t id);
    void Turn(int way);
    BookPage::Content PageOf(int32_t first_colour, int32_t end_colour) const;
    void ShowPages(Then then);

    const IllustratedKind* kind_ = &illustrated_heroes;
    std::vector<BookPage::Content> contents_;
    int first_ = 0;  // of the two pages
    double masked_until_ = 0;
};
using IllustratedHeroPageUI = IllustratedGridUI;
using IllustratedPetAccessoryPageUI = IllustratedGridUI;

}  // namespace game
