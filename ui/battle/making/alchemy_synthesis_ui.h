#pragma once

#include <array>
#include <cstdint>
#include <string_view>
#include <vector>

#include "config/constants/battle_define.h"
#include "ui/battle/equipment/equipment_desc_ui.h"
#include "ui/battle/making/materials_ui.h"

namespace game {

class EquipSynthesisMainUI;

// What comes of these items by alchemy: one that is worth as much as all of them, or, of one and the
// equipment of a single hero, a better one for him.
struct AlchemyOutcome {
    static AlchemyOutcome Of(const PlayerInGameVO& me, const std::vector<Equipment>& items);

    int32_t value = 0;  // of all together
    int32_t equip_id = -1;
    bool is_known = false;         // the player has had it before
    std::string_view why_not;      // the key of a text
    std::vector<int32_t> command;  // that makes it
};

// A place of a hero for what alchemy makes.
class AlchemyEquipmentLoadItem : public EquipSynthesisItem {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<Picture> empty_gob;  // below the item
};

// A hero on the field, and what he wears of it.
class AlchemyEquipmentLoadListItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(int32_t hero_smid);

    Widget<Picture> hero_icon;
    std::array<Widget<AlchemyEquipmentLoadItem>, BATTLE_DEFINE::HERO_MAX_EQUIP_NUM> item_list;
};

struct AlchemyEquipmentLoadListAdapter : ListOf<int32_t, AlchemyEquipmentLoadListItem> {};

class AlchemySynthesisUI : public MaterialsUI {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    bool LetsPull() const override { return true; }
    void Drop(const SynthesisEquipInfo& info, engine::Vec2 point) override;
    // What all heroes wear of it; or closes it.
    void OpenLoadList();
    void CloseLoadList() { load_list_gob.SetActive(false); }
    // Whether the heroes are shown here, so that nobody needs to see the field.
    bool ShowsHeroes() const { return load_list_gob.Active(); }

    Widget<EquipSynthesisMainUI> mainUI;  // around it
    Widget<EquipSynthesisGridAdapter> alchemyGridAdapter;
    Widget<Text> value_text, no_alchemy_text;
    Widget<EquipmentDescUI> equipmentDescUI;
    Widget<Text> unknown_text;  // in its place, of what was never made
    Widget<Button> btn_load_list, btn_handbook, load_button, btn_synthesis;
    Widget<SceneObject> load_list_gob;
    Widget<AlchemyEquipmentLoadListAdapter> equipmentLoadListAdapter;
    Widget<Button> btn_close;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void LoadOrTakeOff();
    void Synthesis();
    void OpenHandbook();
    void ShowMade(const PlayerInGameVO& me);

    std::vector<SynthesisEquipInfo> all_;
    int32_t awaited_ = -1;  // what is being made
};

}  // namespace game
