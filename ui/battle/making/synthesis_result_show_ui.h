#pragma once

#include "ui/battle/equipment/equipment_face.h"

namespace game {

enum class Making : uint8_t {
    Better,    // merged, and a level higher than before
    Alike,     // merged, and of the same level
    ByRecipe,  // smelted or by alchemy
};
EVENT(EQUIPMENT_MADE, EquipmentLook, Making)

// Shows what has just been made, beside the panel that makes it, until the player closes it.
class SynthesisResultShowUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const EquipmentLook& made, Making how);
    void Close() { Object().SetActive(false); }

    Widget<Button> btn_close;
    Widget<EquipmentFace> face;
    Widget<Text> obj_is_success, obj_is_fail, obj_is_made, equip_name, effect_text;
    Widget<SceneObject> points_gob;  // how many of a hero's points for smelted items it takes
    Widget<Text> points_text;
};

}  // namespace game
