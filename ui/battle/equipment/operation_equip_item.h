#pragma once

#include <cstdint>

#include "battle/players/wearing.h"
#include "ui/battle/equipment/equipment_cell.h"

namespace game {

class BasicHero;

// A place for equipment of a hero whose panel is open. The player pulls the item off it, or touches it to
// read about it; of a mate's hero he can only read.
class OperationEquipItem : public EquipmentCell {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const BasicHero& hero, int32_t index, Wearing::Sort sort = Wearing::Sort::usual);

    Widget<Picture> usual_gob, alchemy_gob;  // pictures for an empty place of each kind
    Widget<Picture> lock_gob;                // opens with another star

  protected:
    void Tap() override;
    bool CanBePulled() const override;

    void ShowReach() const;
    bool CanChange() const;

  private:
    Wearing::Sort sort_ = Wearing::Sort::usual;
};
using OperationAlchemyEquipItem = OperationEquipItem;
using OtherOperationEquipItem = OperationEquipItem;

// One in the list of what all heroes wear. A touch tells what the item does, and a button takes it off.
class EquipmentLoadItem : public OperationEquipItem {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const BasicHero& hero, int32_t index, Wearing::Sort sort);

    Widget<Button> btn_unload;

  protected:
    void Tap() override;

  private:
    void Unload() const;
};
using AlchemyEquipmentLoadItem = EquipmentLoadItem;

}  // namespace game
