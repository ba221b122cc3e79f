#pragma once

#include <vector>

#include "battle/players/smelting.h"
#include "ui/battle/equipment/equipment_cell.h"
#include "ui/battle/hud/own_player_view.h"
#include "ui/lists/list_adapter.h"

// What is chosen to be made into something else: that this can be done now, the item that was touched, and
// that there are others than before.
namespace game::EVENT_DEFINE {

EVENT(EQUIP_SYNTHESIS_ACTIVE)
EVENT(EQUIP_SYNTHESIS_CLICK_ITEM)
EVENT(EQUIP_SYNTHESIS_CHOOSE_ITEM)

}  // namespace game::EVENT_DEFINE

namespace game {

// A page on which the player chooses the items that something is made of.
class MaterialsUI : public OwnPlayerView {
  public:
    // Once more: it's left out.
    void ChooseItem(const Equipment& item);
    bool IsSynthesisChoose(const Equipment& item) const;
    // The player keeps items of this kind: they can't be chosen.
    virtual bool IsLocked(const Equipment& /*item*/) const { return false; }
    // Where items are pulled onto heroes, too.
    virtual bool LetsPull() const { return false; }

  protected:
    // What was merged, sold or given away meanwhile is chosen no more.
    void ForgetAllBut(const std::vector<SynthesisEquipInfo>& there);
    virtual void TellChoice() const { EVENT_DEFINE::EQUIP_SYNTHESIS_CHOOSE_ITEM.Raise(); }

    std::vector<Equipment> chosen_;
};

// One of them, and who wears it.
class EquipSynthesisItem : public EquipmentCell {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const SynthesisEquipInfo& info);

    Widget<MaterialsUI> synthesisUI;  // around it
    Widget<Picture> hero_icon;

  protected:
    void Tap() override { synthesisUI->ChooseItem(Item()); }
    bool CanBePulled() const override { return synthesisUI->LetsPull(); }
};
using AlchemyEquipBackPackItem = EquipSynthesisItem;
using AlchemyEquipSynthesisItem = EquipSynthesisItem;
using AlchemyEquipSynthesisMaterialItem = EquipSynthesisItem;

struct EquipSynthesisGridAdapter : GridOf<SynthesisEquipInfo, EquipSynthesisItem> {};
using EndlessAlchemyEquipmentGridAdapter = EquipSynthesisGridAdapter;

}  // namespace game
