#pragma once

#include <cstdint>
#include <vector>

#include "ui/battle/equipment/equipment_desc_ui.h"
#include "ui/battle/equipment/level_filter.h"
#include "ui/battle/making/materials_ui.h"

// Raised for a player, for other screens that merge items: the new item, and whether it's better than the old
// ones.
namespace game::EVENT_DEFINE {

EVENT_FAMILY(REFRESH_EQUIP_SYNTHESIS, int32_t)
EVENT_FAMILY(SHOW_SYNTHESIS_RESULT, int32_t, bool)

}  // namespace game::EVENT_DEFINE

namespace game {

// The result of merging these items.
struct SynthesisOutcome {
    static SynthesisOutcome Of(const PlayerInGameVO& me, const std::vector<Equipment>& items);

    int32_t merged = 0;     // of them; three become one
    int32_t equip_id = -1;  // of three that are the same; others become any item of their level
    int32_t level = 0;      // of the first ones that are merged
    int32_t chance = 0;     // percent that they become one level higher
    bool are_same = false;
};

// Makes one item of three: better ones of the same, or of one level.
class EquipSynthesisUI : public MaterialsUI {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    bool IsLocked(const Equipment& item) const override;

    Widget<LevelFilter> level_filter;
    Widget<EquipSynthesisGridAdapter> equipSynthesisGridAdapter;
    Widget<EquipmentDescUI> equipmentDescUI;
    Widget<Text> hint_text, txt_synthesis_success_pro;
    Widget<Button> btn_choose_all, synthesis_button;
    Widget<Button> btn_share;  // leaves the chosen items to mates

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void ShowMade(const PlayerInGameVO& me);
    void ShowOutcome(const PlayerInGameVO& me);
    void SynthesisFinish(int32_t smid);
    static void ShowSynthesisResult(int32_t equip_config_id, bool is_success);
    void FilterChanged();
    void ChooseAll();
    void ChooseThreeAlike();
    void AskToMerge();
    void Merge();
    std::vector<Equipment> ChosenInBackpack() const;
    void ShareEquip();

    std::vector<SynthesisEquipInfo> all_;
    bool chooses_next_ = false;  // chooses the next three as soon as these are merged
    int32_t merged_level_ = 0;   // of those that are being merged; 0: none
    int32_t latest_smid_ = 0;    // when they were
};

}  // namespace game
