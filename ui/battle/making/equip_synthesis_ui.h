#pragma once

#include <cstdint>
#include <set>
#include <vector>

#include "ui/battle/equipment/equipment_desc_ui.h"
#include "ui/battle/equipment/level_filter.h"
#include "ui/battle/making/equipment_merge.h"
#include "ui/battle/making/materials_ui.h"

// Raised for a player, for other screens that merge items: the new item, and whether it's better than the old
// ones.
namespace game::EVENT_DEFINE {

EVENT_FAMILY(REFRESH_EQUIP_SYNTHESIS, int32_t)
EVENT_FAMILY(SHOW_SYNTHESIS_RESULT, int32_t, bool)

}  // namespace game::EVENT_DEFINE

namespace game {

// Makes one item of three: better ones of the same, or of one level.
class EquipSynthesisUI : public MaterialsUI {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    bool IsLocked(const Equipment& item) const override;
    bool MayLock(const Equipment& item) const override;

    Widget<LevelFilter> level_filter;
    Widget<EquipSynthesisGridAdapter> equipSynthesisGridAdapter;
    Widget<EquipmentDescUI> equipmentDescUI;
    Widget<Text> hint_text, txt_synthesis_success_pro;
    Widget<Button> btn_choose_all, synthesis_button;
    Widget<Button> btn_close_synthesis;    // drops the choice
    Widget<Button> equipment_lock_button;  // keeps the kind of item that was touched last
    Widget<Button> btn_share;              // leaves the chosen items to mates

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void ShowOutcome(const PlayerInGameVO& me);
    void CancelSynthesis();
    static void ShowSynthesisResult(int32_t equip_config_id, bool is_success);
    void ChangeLock();
    void FilterChanged();
    void ChooseAll();
    void AskToMerge();
    std::vector<Equipment> ChosenInBackpack() const;
    void ShareEquip();

    std::vector<SynthesisEquipInfo> all_;
    std::set<int32_t> lock_equipment_map_;  // kinds that aren't merged; the backpack keeps others
    EquipmentMerge merge_;
};

}  // namespace game
