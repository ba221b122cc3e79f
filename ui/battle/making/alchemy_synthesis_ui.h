#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "net/messages/battle_records.h"
#include "ui/battle/equipment/equipment_desc_ui.h"
#include "ui/battle/equipment/equipment_load_list_ui.h"
#include "ui/battle/making/materials_ui.h"

namespace game {

class EquipSynthesisMainUI;

// The result of joining these items by alchemy: one piece that is worth as much as all of them, or, of one
// piece and the equipment of a single hero, a better one for him.
struct AlchemyOutcome {
    static AlchemyOutcome Of(const PlayerInGameVO& me, const std::vector<Equipment>& items);

    int32_t value = 0;  // of all together
    int32_t equip_id = -1;
    bool is_known = false;                 // the player has had it before
    std::string_view why_not;              // the key of a text
    std::optional<D2D_CommondVO> command;  // the command that makes it
};
using AlchemyEquipSynthesisResult = AlchemyOutcome;

class AlchemySynthesisUI : public MaterialsUI {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    bool LetsPull() const override { return true; }
    bool IsTooMuch(const Equipment& item) const override;
    // Chooses this item and drops the others; one that a hero wears is only shown.
    void ChooseOnly(const Equipment& item);
    // Shows or hides the pieces that heroes wear.
    void EquipListOnClick();
    // Whether the heroes are shown in this panel, so that it needn't make room for the field.
    bool ShowsHeroes() const { return equipmentLoadListUI.Active(); }

    Widget<EquipSynthesisMainUI> mainUI;  // around it
    Widget<EquipSynthesisGridAdapter> alchemyGridAdapter;
    Widget<Text> value_text, no_alchemy_text;
    Widget<EquipmentDescUI> equipmentDescUI;
    Widget<Text> unknown_text;  // in its place, of what was never made
    Widget<Button> btn_equip_list, btn_handbook, load_button, btn_synthesis;
    Widget<EquipmentLoadListUI> equipmentLoadListUI;

  protected:
    void Refresh(const PlayerInGameVO& me) override;
    void TellChoice() const override { EVENT_DEFINE::EQUIP_SYNTHESIS_ACTIVE.Raise(); }

  private:
    void TakeOffWorn();
    void SynthesisOnClick();
    void Synthesis(const AlchemyOutcome& outcome);
    void OpenHandbook();
    void ShowMade(const PlayerInGameVO& me);

    std::vector<SynthesisEquipInfo> all_;
    Equipment worn_;          // the piece that is looked at on a hero, while none is chosen
    int32_t shown_for_ = -1;  // the own hero whose panel was open then
    int32_t awaited_ = -1;    // the piece that is being made
    int64_t had_before_ = 0;  // pieces of its kind
};
using SynthesisAlchemyExclusiveEquipmentUI = AlchemySynthesisUI;
using EndlessEquipUI = AlchemySynthesisUI;

}  // namespace game
