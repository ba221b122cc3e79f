#pragma once

#include <cstdint>

#include "battle/players/player_items.h"
#include "ui/battle/hud/own_player_view.h"

namespace game {

class MainConfirmUI;
using AutoSynthesisEquipmentUI = MainConfirmUI;

// The panel in which equipment is made of other equipment: three alike are merged, different ones smelted,
// and some battles have alchemy.
class EquipSynthesisMainUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;
    void OnHide() override;

    void Open(const Callback<void()>& back);
    void Close();
    void SetPage(int page);
    // Opens the page of alchemy with this piece chosen; null for none.
    void OpenAlchemy(const Equipment& item, const Callback<void()>& back = {});

    static bool IsSmeltingOpen();
    // Whether the player has all that a formula for smelting needs.
    static bool IsCanSmelt(const PlayerInGameVO& me);

    Widget<SceneObject> window_gob;
    Widget<Button> btn_synthesis, btn_smelt, btn_alchemy, btn_help, btn_close;
    Widget<Picture> smelt_lock_gob;
    Widget<class EquipSynthesisUI> equipSynthesisUI;
    Widget<class SmeltEquipmentPopUI> smeltEquipmentPopUI;
    Widget<class AlchemySynthesisUI> alchemySynthesisUI;
    Widget<class SynthesisResultShowUI> synthesisResultShowUI;
    Widget<AutoSynthesisEquipmentUI> autoSynthesisEquipmentUI;  // before anything is used up

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void ShowHelp();
};
using AlchemySynthesisMainUI = EquipSynthesisMainUI;

}  // namespace game
