#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "base/event.h"
#include "ui/battle/equipment/equipment_desc_ui.h"
#include "ui/battle/formations/gve_recommond_battle_arrays_ui.h"
#include "ui/heroes/attribute_panel.h"
#include "ui/heroes/hero_face.h"
#include "ui/heroes/hero_traits.h"

namespace game::EVENT_DEFINE {

// Arguments: a hero of the line-up, and the item that he puts on or takes off.
EVENT(BATTLE_ARRAY_LOAD_EQUIP, int32_t, int32_t)
EVENT(BATTLE_ARRAY_UNLOAD_EQUIP, int32_t, int32_t)

}  // namespace game::EVENT_DEFINE

namespace game {

class BattleArrayHeroOperationUI;

// A hero of a line-up, and the equipment that he is to wear.
struct BattleArrayHeroInfo : BattleArrayHero {
    std::vector<int32_t> equip_list, equip_alchemy_list;
};

// A place for an item. A touch on the item opens its description.
class BattleArrayOperationEquipItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    enum class Sort : uint8_t { Usual, Alchemy };
    // -1 is an empty place.
    void SetData(int32_t hero, int32_t equip, Sort sort, bool is_edit);

    Widget<EquipmentFace> face;
    Widget<Button> unload_button;
    Widget<BattleArrayHeroOperationUI> operationUI;

  private:
    int32_t hero_id_ = -1, equipment_id_ = -1;
    Sort sort_ = Sort::Usual;
};
using BattleArrayOperationAlchemyEquipItem = BattleArrayOperationEquipItem;

// The window about a hero of a line-up, who is shown with all his stars. A button takes him off the field.
class BattleArrayHeroOperationUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // `heroes` are all of the line-up, as the bonds tell which of their heroes are in it.
    void Open(const BattleArrayHeroInfo& info, const std::vector<int32_t>& heroes, bool use_skin);
    void Close() { Object().SetActive(false); }
    void ShowEquips(const BattleArrayHeroInfo& info);
    void Explain(int32_t equip, BattleArrayOperationEquipItem::Sort sort);

    bool is_edit = true;
    bool has_alchemy = false;  // in these battles heroes also wear what alchemy makes

    Widget<HeroFace> face;
    std::array<Widget<Picture>, 4> hero_styles;
    Widget<AttributePanel> attributes;
    Widget<HeroTraitsAdapter> traits;
    std::array<Widget<BattleArrayOperationEquipItem>, 6> operationEquipItems;
    Widget<Button> equip_button, alchemy_button;  // choose which kind of items is shown
    Widget<Button> array_clear_button, close_button;
    Widget<EquipmentDescUI> equipmentDesc;

  private:
    void SetPage(BattleArrayOperationEquipItem::Sort page);

    BattleArrayHeroInfo info_;
    BattleArrayOperationEquipItem::Sort page_ = BattleArrayOperationEquipItem::Sort::Usual;
};

}  // namespace game
