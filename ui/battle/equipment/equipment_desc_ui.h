#pragma once

#include <cstdint>
#include <vector>

#include "ui/battle/equipment/equipment_face.h"
#include "ui/heroes/bond_row.h"

namespace game {

// Tells of an item: what it does, and in a battle who gains most by it, or what this hero does. Panels hold
// one below their items.
class EquipmentDescUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t equipment_id) { Show(EquipmentLook::OfConfig(equipment_id)); }
    void SetAlchemyData(int32_t equipment_id) { Show(EquipmentLook::OfAlchemy(equipment_id)); }
    void Show(const EquipmentLook& look);
    // Shows an item of the battle, for this hero; -1 means whoever gains most.
    void SetData(const Equipment& item, int32_t hero_smid);
    void Close() { Object().SetActive(false); }

    Widget<EquipmentFace> face;
    Widget<Text> name_icon, effect, compare, desc;
    Widget<SceneObject> hero_recommand_gob;  // whom it suits best
    engine::Template<FetterNameItem> hero_item_template;
    Widget<Button> close_button;

  private:
    void ShowHeroes(const std::vector<int32_t>& skins);

    RowPool<FetterNameItem> hero_items_;
};

}  // namespace game
