#pragma once

#include <array>
#include <cstdint>
#include <set>
#include <vector>

#include "battle/players/smelting.h"
#include "ui/battle/equipment/equipment_face.h"
#include "ui/battle/hud/own_player_view.h"
#include "ui/lists/list_adapter.h"

namespace game::EVENT_DEFINE {

// The player reads what a formula makes: which one, how far he has it, whether he can make it now.
EVENT(OPEN_SMELT_OBJ, int32_t, int32_t, bool)

}  // namespace game::EVENT_DEFINE

namespace game {

// One of the items that a formula takes: the player's own, or what is missing.
class SmeltEquipmentItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Mates are only asked for what the player has a use for.
    void SetEquipData(int32_t kind, int32_t level, const std::vector<SynthesisEquipInfo>& own, bool may_ask);

    Widget<EquipmentFace> face;
    Widget<Picture> hero_icon;  // who wears it
    Widget<Picture> btn_msg;    // others can be asked for it

  private:
    // Asks for it, or tells what it does.
    void Tap() const;

    int32_t shown_id_ = -1;
    bool may_ask_ = false;
};
using EquipTipsSmeltEquipItem = SmeltEquipmentItem;

// What a formula could make: from these items, and what is missing. Without an item to show, the player
// doesn't know it yet.
class SmeltSynthesisItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const SmeltSynthesisInfo& info);

    Widget<EquipmentFace> product;
    Widget<Text> name_text, effect_text;
    std::array<Widget<SmeltEquipmentItem>, 3> equip_items;
    Widget<Button> btn_smelt;
    Widget<Text> no_formula_text;  // in its place

  private:
    void Smelt();
    void ExplainProduct();

    SmeltSynthesisInfo info_;
};
using EquipTipsSmeltFormulaItem = SmeltSynthesisItem;
using SmeltFormulaIconItem = SmeltSynthesisItem;

struct SmeltSynthesisListAdapter : ListOf<SmeltSynthesisInfo, SmeltSynthesisItem> {};
using SmeltFormulaGridAdapter = SmeltSynthesisListAdapter;

// What can be made of one item, beside its description.
class EquipTipsSmeltUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const std::vector<SmeltSynthesisInfo>& formulas);
    void Close() { Object().SetActive(false); }

    Widget<Button> btn_close;
    Widget<SmeltSynthesisListAdapter> smeltSynthesisListAdapter;
};

// One item of each kind that a formula takes become a special one. What can be made comes first.
class SmeltEquipmentPopUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Leaves out formulas for one kind of heroes, or shows them again; one kind is always there.
    void ChooseType(int type);
    // Those that the player knows, or the others.
    void SetPossess(bool is_possess);

    Widget<Button> btn_physic, btn_magic, btn_summon, btn_common;
    Widget<Button> btn_possess, btn_not_possess;
    Widget<Text> solt_text, no_has_gob;  // points that heroes have for such items; why the list is empty
    Widget<SmeltSynthesisListAdapter> smeltSynthesisListAdapter;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void ShowResult(int32_t equip_config_id);

    std::set<int32_t> choose_type_list_;
    bool is_possess_ = true;
};

}  // namespace game
