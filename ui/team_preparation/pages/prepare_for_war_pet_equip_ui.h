#pragma once

#include <cstdint>

#include "engine/ui/drop_down.h"
#include "ui/lists/list_adapter.h"
#include "ui/team_preparation/pages/preset_page.h"
#include "ui/team_preparation/pets/pet_prepare_equip_suit_ui.h"

namespace game {

struct PrepareForWarPetEquipListAdapter : GridOf<ItemAnyInfo, PrePareForWarPetEquipItem> {};

// Shows which set of accessories the pet wears.
class PrepareForWarPetEquipUI final : public PresetPage {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<engine::DropDown> dropdown;
    Widget<PrepareForWarPetEquipListAdapter> petEquipListAdapter;
    Widget<SceneObject> no_gob;              // the pet wears no set
    Widget<Button> suit_button;              // to its equipment
    ScriptButton edit_button{"GoWithArgs"};  // to its accessories
    Widget<Button> buff_button;              // tells all bonuses of the set

    int32_t equip_suit_index = 0;  // from 1; 0 until a preset has said it

  private:
    void UpdateInfo() override;
};

}  // namespace game
