#pragma once

#include <cstdint>

#include "base/event.h"
#include "base/fixed_array.h"
#include "ui/battle/equipment/equipment_desc_ui.h"
#include "ui/battle/hud/own_player_view.h"
#include "ui/lists/list_adapter.h"

namespace game {

namespace EVENT_DEFINE {

EVENT(CLOSE_DROP_EQUIP_UI)

}  // namespace EVENT_DEFINE

class PvpDropEquipmentUI;

// One of the items that a boss has left to choose from.
class PvpDropEquipmentItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Shows an item; null is an empty place.
    void SetData(const Equipment& item);

    Widget<PvpDropEquipmentUI> equipmentUI;  // around it
    Widget<EquipmentFace> face;

  private:
    void Choose();

    int32_t smid_ = -1;
};

// Rows of four: a boss leaves four items, of which the player takes one.
struct PvpDropEquipmentGridAdapter : GridOf<Equipment, PvpDropEquipmentItem> {};

// Items that bosses have left. Of each four the player takes one. The panel opens by itself when something
// falls, with the first one chosen.
class PvpDropEquipmentUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }
    void ClickCloseUI();
    void ChooseItem(int32_t smid);
    bool IsChosen(int32_t smid) const { return smid == chosen_; }

    Widget<SceneObject> bg_gob;
    Widget<Text> count_text;
    Widget<PvpDropEquipmentGridAdapter> item_list;
    Widget<EquipmentDescUI> equipmentDescUI;
    Widget<Button> choose_button;  // into the backpack
    Widget<Button> close_button;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void Choose();

    int32_t chosen_ = -1;              // the item, since its place changes when others are taken
    tolvi::FixedArray<int32_t> keys_;  // as last shown
};

// Opens the items that bosses have left, also by itself when new ones come.
class PvpDropItemButton : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    Widget<Button> button;
    Widget<Text> count_text;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    static void OpenDropEquipment();
    static void DropEquipTips();
};

}  // namespace game
