#pragma once

#include <array>
#include <cstdint>

#include "config/constants/battle_define.h"
#include "ui/battle/equipment/operation_equip_item.h"
#include "ui/battle/hud/own_player_view.h"
#include "ui/lists/list_adapter.h"

namespace game {

class EquipmentLoadListUI;

// A hero on the field and what he wears.
class EquipmentLoadListItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(int32_t hero_smid);

    Widget<EquipmentLoadListUI> loadListUI;  // around it
    Widget<Picture> hero_icon;
    std::array<Widget<EquipmentLoadItem>, BATTLE_DEFINE::HERO_MAX_EQUIP_NUM> item_list;
};

struct EquipmentLoadListAdapter : ListOf<int32_t, EquipmentLoadListItem> {};

// What all heroes of the player wear, beside the backpack: to be compared, and pulled from one to the other,
// or out of the backpack.
class EquipmentLoadListUI : public OwnPlayerView {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Close() { Object().SetActive(false); }

    Wearing::Sort sort = Wearing::Sort::usual;

    Widget<Text> title_text;
    Widget<Button> btn_close;
    Widget<EquipmentLoadListAdapter> equipmentLoadListAdapter;

  protected:
    void Refresh(const PlayerInGameVO& me) override;
};

using AlchemyEquipmentLoadListUI = EquipmentLoadListUI;
using AlchemyEquipmentLoadListItem = EquipmentLoadListItem;
using AlchemyEquipmentLoadListAdapter = EquipmentLoadListAdapter;

}  // namespace game
