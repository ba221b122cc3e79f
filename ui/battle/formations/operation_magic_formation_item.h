#pragma once

#include "ui/battle/equipment/equipment_face.h"

namespace game {

// The formation that a hero wears. A touch tells what it does.
class OperationMagicFormationItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Shows a formation; null if the hero wears none.
    void SetData(const MagicFormation& formation);

    Widget<EquipmentFace> face;
    Widget<Text> name_text;

  private:
    void ShowTips();

    EquipmentLook look_;
};

}  // namespace game
