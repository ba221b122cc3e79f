#pragma once

#include <vector>

#include "battle/players/smelting.h"
#include "ui/battle/equipment/equipment_face.h"
#include "ui/battle/hud/own_player_view.h"
#include "ui/lists/list_adapter.h"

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
    virtual void Drop(const SynthesisEquipInfo& /*info*/, engine::Vec2 /*point*/) {}

  protected:
    // What was merged, sold or given away meanwhile is chosen no more.
    void ForgetAllBut(const std::vector<SynthesisEquipInfo>& there);

    std::vector<Equipment> chosen_;
};

// One of them, and who wears it.
class EquipSynthesisItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Without an item: an empty place of a hero.
    void SetData(const SynthesisEquipInfo& info);
    const SynthesisEquipInfo& Info() const { return info_; }

    Widget<MaterialsUI> synthesisUI;  // around it
    Widget<EquipmentFace> face;
    Widget<Picture> hero_icon;

  private:
    void Choose();
    void Drop(engine::Vec2 point);

    SynthesisEquipInfo info_;
};

struct EquipSynthesisGridAdapter : GridOf<SynthesisEquipInfo, EquipSynthesisItem> {};

}  // namespace game
