#pragma once

#include "ui/battle/equipment/equipment_face.h"

namespace game {

// Something was made; true when it's better than what it was made of.
EVENT(EQUIPMENT_MADE, EquipmentLook, bool)

// Shows what has just been made, beside the panel that makes it, until the player closes it.
class SynthesisResultShowUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const EquipmentLook& made, bool is_success);
    void Close() { Object().SetActive(false); }

    Widget<Button> btn_close;
    Widget<EquipmentFace> face;
    Widget<Text> obj_is_success, obj_is_fail, equip_name, effect_text;
    Widget<SceneObject> points_gob;  // how many of a hero's points for smelted items it takes
    Widget<Text> points_text;
};

}  // namespace game
