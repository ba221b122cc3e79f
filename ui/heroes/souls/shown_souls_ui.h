#pragma once

#include <array>
#include <cstdint>

#include "engine/templates/fields.h"
#include "ui/heroes/soul_rows.h"
#include "ui/lists/list_adapter.h"

namespace game {

// Describes all that a soul does.
class ShownSoulUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(int32_t soul, const std::vector<SoulBuffRow::Shown>& places, const SoulState& state);

    Widget<Text> score_text, base_buff_text;
    struct PlaceListAdapter : ListOf<SoulBuffRow::Shown, SoulBuffRow> {};
    Widget<PlaceListAdapter> buffListAdapter;
};

// Shows the souls of a hero, without buttons to change them. Derived classes know whose record it is.
class ShownSoulsUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Begins with the first soul, unless the player has closed the list of what it does.
    void Open(int32_t hero);
    void ChooseSoul(int32_t slot);
    int32_t GetCurrentSoulIndex() const { return current_soul_index_; }
    void OpenBuffUI();
    void CloseBuffUI();

    std::array<Widget<SoulRow>, 4> items;
    Widget<Text> none_text;  // this hero has no souls
    Widget<SceneObject> buff_list_gob;
    Widget<ShownSoulUI> soulInfoUI;
    Widget<Button> open_buff_button, close_buff_button;

  protected:
    virtual SoulRow::Shown SoulAt(int32_t soul, int32_t slot) const = 0;
    virtual void ShowSoul(const SoulRow::Shown& soul);
    int32_t Hero() const { return hero_; }

  private:
    static constexpr int32_t none = -1;

    void Mark();

    int32_t hero_ = none;
    int32_t current_soul_index_ = none;
    bool is_hand_close_ = false;  // the player wants to see no buffs
};

}  // namespace game
