#pragma once

#include <cstdint>

#include "ui/battle/making/alchemy_synthesis_ui.h"
#include "ui/battle/making/equip_synthesis_ui.h"
#include "ui/battle/making/smelt_equipment_pop_ui.h"

namespace game {

// What has just been made, beside where it's made, until the player closes it.
class SynthesisResultShowUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Success: it's better than what it was made of.
    void Open(const EquipmentLook& made, bool is_success);
    void Close() { Object().SetActive(false); }

    Widget<Button> btn_close;
    Widget<EquipmentFace> face;
    Widget<Text> obj_is_success, obj_is_fail, equip_name, effect_text;
    Widget<SceneObject> points_gob;  // what it takes of a hero's points for smelted items
    Widget<Text> points_text;
};

// Where equipment is made of other equipment: three alike are merged, different ones smelted, and some
// battles have alchemy.
class EquipSynthesisMainUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    // With what follows when it's closed again.
    void Open(const Callback<void()>& closed);
    void Close();
    void SetPage(int page);
    // With this piece chosen, or with none.
    void OpenAlchemy(const Equipment& item);

    static bool IsSmeltingOpen();
    // Whether something can be smelted now.
    static bool IsCanSmelt(const PlayerInGameVO& me);

    Widget<SceneObject> window_gob;
    Widget<Button> btn_synthesis, btn_smelt, btn_alchemy, btn_help, btn_close;
    Widget<Picture> smelt_lock_gob;
    Widget<EquipSynthesisUI> equipSynthesisUI;
    Widget<SmeltEquipmentPopUI> smeltEquipmentPopUI;
    Widget<AlchemySynthesisUI> alchemySynthesisUI;
    Widget<SynthesisResultShowUI> synthesisResultShowUI;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void ShowHelp();

    Callback<void()> closed_;
};
using AlchemySynthesisMainUI = EquipSynthesisMainUI;

}  // namespace game
