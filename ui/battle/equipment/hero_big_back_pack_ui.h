#pragma once

#include <cstdint>
#include <set>
#include <vector>

#include "base/fixed_array.h"
#include "ui/base/message_dialogs.h"
#include "ui/battle/equipment/equipment_advice.h"
#include "ui/battle/equipment/equipment_cell.h"
#include "ui/battle/hud/own_player_view.h"
#include "ui/battle/making/equipment_merge.h"
#include "ui/lists/list_adapter.h"

namespace game::EVENT_DEFINE {

EVENT(BIG_EQUIP_UI_REFRESH_LOCK)  // other kinds than before are kept

}  // namespace game::EVENT_DEFINE

namespace game {

class HeroBigBackPackUI;

// An item in the backpack.
class BigEquipBackPackItem : public EquipmentCell {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const Equipment& item);

    Widget<HeroBigBackPackUI> heroBigBackPackUI;  // around it

  protected:
    void Tap() override;
    bool CanBePulled() const override;
};
using EquipBackPackItem = BigEquipBackPackItem;
using PvpEquipBackPackItem = BigEquipBackPackItem;
using PvpBigEquipBackPackItem = BigEquipBackPackItem;
using EquipParentItem = BigEquipBackPackItem;
using StoryEquipBackPackItem = BigEquipBackPackItem;

struct GveBigEquipmentGridAdapter : GridOf<Equipment, BigEquipBackPackItem> {};
using StoryBigEquipmentGridAdapter = GveBigEquipmentGridAdapter;
using GveSmallEquipmentGridAdapter = GveBigEquipmentGridAdapter;

using SellEquipmentUI = MainConfirmUI;
using HeroEquipmentRecommendButton = Button;

// The equipment that nobody wears. The chosen item is described below, with what can be done with it. While
// something is dragged, the panel makes room for the field.
class HeroBigBackPackUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;
    void OnHide() override;

    // Bonds make room for it until it closes.
    void Open();
    void Close();
    // Opens the backpack beside the panel of an own hero, when nothing but bonds would be covered. It closes
    // with that panel.
    void HeroOperationOpen();
    void HeroOperationClose() {
        if (is_of_hero_) Close();
    }
    // Describes an item that this hero wears, with a button to take it off.
    void ShowWorn(const Equipment& item, int32_t hero_smid);

    // The own hero whose panel is open; -1 without one.
    static int32_t HeroSmid();
    // Advice for the hero whose panel is open, or else for whoever gains most.
    static EquipmentAdvice AdviceFor(const PlayerInGameVO& me, const PlayerInBattleEquipmentVO& item);

    void Choose(const Equipment& item);
    // Whether touches choose the items that will be merged.
    bool IsSynthesisActive() const { return btn_close_synthesis.Active(); }
    void SynthesisChooseEquip(const Equipment& item);
    // Shows or hides what the chosen item can be smelted into.
    void OpenFormulas();
    void EquipListOnClick();
    EquipmentMarks MarksOf(const PlayerInBattleEquipmentVO& item) const;

    Widget<SceneObject> window_gob;
    Widget<Text> equipment_count, no_equipment_text;
    Widget<Button> close_button;
    Widget<class LevelFilter> level_filter;
    Widget<GveBigEquipmentGridAdapter> gveBigEquipmentGridAdapter;
    Widget<class EquipmentDescUI> equipmentDescUI;
    Widget<SceneObject> chosen_gob;  // buttons for the chosen item
    Widget<Button> load_button;      // takes off what a hero wears
    Widget<Button> equipment_lock_button;
    Widget<Button> share_button;  // with mates
    Widget<Button> btn_smelt;     // where a formula takes it
    Widget<class EquipTipsSmeltUI> smeltTipsUI;
    Widget<Button> batch_sell_button, btn_open_formation;
    Widget<Button> btn_open_synthesis, btn_close_synthesis, synthesis_button;
    Widget<Button> btn_open_tips;        // how items are merged
    Widget<Button> big_packpack_button;  // opens the panel in which all kinds of equipment are made
    Widget<HeroEquipmentRecommendButton> btn_recommend;  // what suits the hero whose panel is open
    Widget<class HeroEquipmentRecommendUI> equipmentRecommendUI;
    Widget<Button> btn_equip_list;  // else what all heroes wear
    Widget<class EquipmentLoadListUI> equipmentLoadListUI;
    Widget<SellEquipmentUI> sellEquipmentUI;
    Widget<MainConfirmUI> autoSynthesisEquipmentUI;  // before items are merged
    Widget<class SynthesisResultShowUI> synthesisResultShowUI;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void Fill(const PlayerInGameVO& me);
    void ShowChosen(const PlayerInGameVO& me);
    void ShowFormulas(const PlayerInGameVO& me);
    void RefreshAll();

    // Whether the player has locked this kind of item: then it isn't sold together with others.
    bool IsLocked(const PlayerInBattleEquipmentVO& item) const;
    static bool CanMerge(const PlayerInBattleEquipmentVO& item);
    void TakeOffChosen();
    void ChangeLock();
    void BatchSell();
    // After a panel that has taken its place. Beside that of an own hero it closes with him again.
    void ComeBack();
    void SetSynthesis(bool is_on);
    void ForgetMerged();
    void OpenBigSynthesis();
    void OpenFormations();
    void OpenClick();
    static void SmeltResult(int32_t equip_config_id);

    tolvi::FixedArray<Equipment> owned_;  // as last shown
    std::vector<Equipment> shown_;        // those of the chosen level
    std::vector<Equipment> for_sale_;     // of these
    Equipment chosen_;
    int32_t wearer_ = -1;                   // of the chosen one
    std::set<int32_t> lock_equipment_map_;  // kinds that are never sold together with others
    int32_t shown_for_ = -1;                // the hero whose panel was open then
    bool is_stale_ = false;
    bool is_of_hero_ = false;  // opened with his panel
    std::vector<Equipment> synthesis_equip_list_;
    EquipmentMerge merge_;
};
using StoryHeroBigBackPackUI = HeroBigBackPackUI;

}  // namespace game
