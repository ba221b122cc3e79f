#pragma once

#include <array>
#include <cstdint>

#include "engine/templates/fields.h"
#include "ui/heroes/bonuses/hero_soul_buff_detail_ui.h"
#include "ui/heroes/soul_rows.h"
#include "ui/lists/list_adapter.h"
#include "ui/tower/tower_screen.h"

namespace game {

using TowerHeroSoulItem = SoulRow;
using TowerHeroSoulBuffItem = SoulBuffRow;
struct TowerSoulBuffListAdapter : ListOf<SoulBuffRow::Shown, SoulBuffRow> {};

// All that a soul does.
class TowerHeroSoulInfoUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(int32_t soul, const SoulState& state);

    Widget<Text> score_text, base_buff_text;
    Widget<TowerSoulBuffListAdapter> buffListAdapter;
};

// All buffs of a hero's souls together. Nobody opens it yet.
using TowerHeroSoulBuffInfoVO = BonusLine;
using TowerHeroSoulBuffDetailItem = HeroSoulBuffDetailItem;
using TowerHeroSoulBuffDetailUI = HeroSoulBuffDetailUI;

// The souls of a hero, as they count in this climb.
class TowerHeroSoulUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t hero);
    void Close();
    void UpdateSoulList();
    void ChooseSoul(int32_t slot);
    // The first one again.
    void ForgetChosen() { current_soul_index_ = none; }
    int32_t GetCurrentSoulIndex() const { return current_soul_index_; }
    void OpenBuffUI();
    void CloseBuffUI();

    std::array<Widget<TowerHeroSoulItem>, 3> items;
    Widget<Text> none_text;  // this hero has no souls
    Widget<SceneObject> buff_list_gob;
    Widget<TowerHeroSoulInfoUI> soulInfoUI;
    Widget<Button> open_buff_button, close_buff_button;

  private:
    static constexpr int32_t none = -1;

    void Mark();

    int32_t hero_ = none;
    int32_t current_soul_index_ = none;
    bool is_hand_close_ = false;  // the player wants to see no buffs
};

}  // namespace game
