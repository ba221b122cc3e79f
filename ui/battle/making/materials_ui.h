#pragma once

#include <vector>

#include "battle/players/smelting.h"
#include "ui/battle/equipment/equipment_cell.h"
#include "ui/battle/hud/own_player_view.h"
#include "ui/lists/list_adapter.h"

// Raised while the player chooses items to make something of: ACTIVE when that can be done now, CLICK_ITEM
// for the item that he has touched, CHOOSE_ITEM when the choice has changed.
namespace game::EVENT_DEFINE {

EVENT(EQUIP_SYNTHESIS_ACTIVE)
EVENT(EQUIP_SYNTHESIS_CLICK_ITEM)
EVENT(EQUIP_SYNTHESIS_CHOOSE_ITEM)

}  // namespace game::EVENT_DEFINE

namespace game {

// A page on which the player chooses the items that something is made of.
class MaterialsUI : public OwnPlayerView {
  public:
    // Chooses an item; one that is chosen already is dropped.
    void ChooseItem(const Equipment& item);
    bool IsSynthesisChoose(const Equipment& item) const;
    // Whether the player has locked this kind of item: then it can't be chosen.
    virtual bool IsLocked(const Equipment& /*item*/) const { return false; }
    // Whether the button that locks a kind is for that of this item.
    virtual bool MayLock(const Equipment& /*item*/) const { return false; }
    // Whether the item, with those that are chosen, is worth too much.
    virtual bool IsTooMuch(const Equipment& /*item*/) const { return false; }
    // Whether items can also be pulled from here onto heroes.
    virtual bool LetsPull() const { return false; }

  protected:
    // Drops chosen items that aren't in this list: they were merged, sold or given away.
    void ForgetAllBut(const std::vector<SynthesisEquipInfo>& there);
    virtual void TellChoice() const { EVENT_DEFINE::EQUIP_SYNTHESIS_CHOOSE_ITEM.Raise(); }

    std::vector<Equipment> chosen_;
    Equipment clicked_;  // was touched last
};

// An item that can be chosen, and who wears it.
class EquipSynthesisItem : public EquipmentCell {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const SynthesisEquipInfo& info);

    Widget<MaterialsUI> synthesisUI;  // around it
    Widget<Picture> click_gob;        // seen on whose kind can be locked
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
