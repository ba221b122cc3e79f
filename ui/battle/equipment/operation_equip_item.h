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
    void OnShow() override;

    void SetData(const BasicHero& hero, int32_t index, Wearing::Sort sort = Wearing::Sort::usual);

    Widget<Picture> usual_gob, alchemy_gob;  // pictures for an empty place of each kind
    Widget<Button> empty_button;             // takes the item that is chosen in the backpack, or opens it
    Widget<Picture> lock_gob;                // opens with another star

  protected:
    void Tap() override;
    bool CanBePulled() const override;

  private:
    void Fill();
    bool CanChange() const;

    Wearing::Sort sort_ = Wearing::Sort::usual;
};
using OperationAlchemyEquipItem = OperationEquipItem;
using OtherOperationEquipItem = OperationEquipItem;
using EquipmentLoadItem = OperationEquipItem;
using AlchemyEquipmentLoadItem = OperationEquipItem;

}  // namespace game
