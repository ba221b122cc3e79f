#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "base/event.h"
#include "config/records/shop.h"
#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/battle/equipment/equipment_face.h"
#include "ui/lists/list_adapter.h"

namespace game {

class HandBookEquipFormulaInfoUI;

// An ingredient of a formula. A touch opens its description.
class SmeltCellItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetEquipData(int32_t equip_index, int32_t level);

    Widget<HandBookEquipFormulaInfoUI> formulaUI;  // around it
    Widget<EquipmentFace> face;

  private:
    void EquipClick();

    EquipmentLook look_;
};

// The ingredients of a formula at one level.
class HandBookEquipFormulaInfoItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(int32_t level, const std::vector<int32_t>& equipment_index);

    std::array<Widget<SmeltCellItem>, 3> materials;
    Widget<Picture> add_gob;  // all three are needed
};

// A formula: the item that it makes, and the ingredients for each level.
class HandBookEquipFormulaInfoUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Does nothing if the formula or its product doesn't exist.
    void Open(int32_t formula_id, int32_t formula_level);
    void Close() { Object().SetActive(false); }
    // Shows the description of the product, or of an ingredient.
    void Describe(const EquipmentLook& look);

    Widget<Button> close_button;
    Widget<EquipmentFace> product;
    Widget<Text> name_text, points_text, desc_text;
    engine::Template<HandBookEquipFormulaInfoItem> item_template;

  private:
    RowPool<HandBookEquipFormulaInfoItem> items_;
};

struct MapEquipGridItemModel {
    EquipmentConfigVO equipmentConfigVO;
    bool is_own = false;

    bool operator==(const MapEquipGridItemModel& other) const {
        return equipmentConfigVO.id == other.equipmentConfigVO.id && is_own == other.is_own;
    }
};

namespace EVENT_DEFINE {
EVENT(MAP_EQUIP_CLICK, MapEquipGridItemModel)
}

// An item that is only found on one map. Its level isn't shown.
class HandBookMapEquipItemUI : public EquipmentFace {
  public:
    void SetData(const MapEquipGridItemModel& model);
};
struct HandBookMapEquipGridAdapter : GridOf<MapEquipGridItemModel, HandBookMapEquipItemUI> {};

// A window with the description of a reward.
class HandBookRewardDescUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(const std::string& desc);
    void Close() { Object().SetActive(false); }

    Widget<Text> desc_text;
    Widget<Button> close_button;
};

}  // namespace game
