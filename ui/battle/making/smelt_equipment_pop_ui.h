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

// The player reads what a formula makes: the formula's id, the level of its item, and whether he can make it
// now.
EVENT(OPEN_SMELT_OBJ, int32_t, int32_t, bool)

}  // namespace game::EVENT_DEFINE

namespace game {

// One of the items that a formula takes: the player's own, or what is missing.
class SmeltEquipmentItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // `may_ask`: the player can ask mates for the item, as he has a use for it.
    void SetEquipData(int32_t kind, int32_t level, const std::vector<SynthesisEquipInfo>& own, bool may_ask);

    Widget<EquipmentFace> face;
    Widget<Picture> hero_icon;  // the hero who wears it
    Widget<Button> btn_msg;     // asks mates for it

  private:
    void Explain() const;
    void AskMates() const;

    int32_t shown_id_ = -1;
};
using EquipTipsSmeltEquipItem = SmeltEquipmentItem;

// An item that a formula makes, and what it takes: the player's own items, and those that are missing.
// Without a picture, the player doesn't know the formula yet.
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
    void SmeltBtnClick();
    void ExplainProduct();

    SmeltSynthesisInfo info_;
};
using EquipTipsSmeltFormulaItem = SmeltSynthesisItem;
using SmeltFormulaIconItem = SmeltSynthesisItem;

struct SmeltSynthesisListAdapter : ListOf<SmeltSynthesisInfo, SmeltSynthesisItem> {};
using SmeltFormulaGridAdapter = SmeltSynthesisListAdapter;

// The items that can be made of one item, beside its description.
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

// All formulas, those first that can be used now: each takes one item of each of its kinds, and makes a
// special one.
class SmeltEquipmentPopUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Hides the formulas for one kind of heroes, or shows them again. The last kind that is shown can't be
    // hidden.
    void ChooseType(int type);
    // Shows the formulas that the player knows, or those that he doesn't.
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
