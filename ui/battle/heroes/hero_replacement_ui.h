#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "battle/commands/command_code.h"
#include "ui/battle/equipment/equipment_desc_ui.h"
#include "ui/battle/heroes/battle_hero_face.h"
#include "ui/battle/hud/own_player_view.h"

namespace game {

class HeroReplacementUI;

// One of the two heroes, or of the two items, that the player may have.
class HeroReplacementItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void ShowHero(int32_t skin_id);
    void ShowItem(const Equipment& item);
    void Mark(bool is_chosen) const;
    int32_t Id() const { return id_; }

    Widget<HeroReplacementUI> replacementUI;  // around it
    Widget<BattleHeroFace> face;
    Widget<EquipmentFace> equipment;
    Widget<Button> btn_desc;  // tells more of the hero or the item

  private:
    void Choose();
    void OnOpenDesc();

    int32_t id_ = -1;  // the skin, or the item's id
    Equipment item_;
};
using EquipReplacementItem = HeroReplacementItem;

// The player's own skill offers two heroes for a card, or two items for another. He takes one of them.
class HeroReplacementUI : public OwnPlayerView {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetHeroData(int32_t bench_slot, const std::vector<int32_t>& skins);
    // Shows what is offered for this item; the offer is part of the player's data in the battle.
    void SetEquipData(int32_t equipment_smid);
    void Choose(int32_t id);
    void Close() { Object().SetActive(false); }

    Widget<Text> title_text;
    std::array<Widget<HeroReplacementItem>, 2> items;
    Widget<Button> btn_ok;

  protected:
    // The offer is over when what it replaces is gone.
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void Open(CommandCode<void(int32_t, int32_t)> command, int32_t replaced, int32_t card = -1);
    void OkBtnClick();

    CommandCode<void(int32_t replaced, int32_t chosen)> command_{};
    int32_t replaced_ = -1;  // a place on the bench, or an item
    int32_t card_ = -1;      // of the hero there; -1 for an item
    int32_t chosen_ = -1;
};

}  // namespace game
