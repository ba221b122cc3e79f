#pragma once

#include "ui/settlement/battle_clean_ui.h"

namespace game {

struct S2C_GVEBattleResult;

// The result of a battle, over the hall: first what is known already, and then what the server has added.
class SettlementUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;

    void OpenWaiting(const BattleEnd& end);
    void OpenResult(const S2C_GVEBattleResult& result);
    void Close() { Object().SetActive(false); }

    Widget<SceneObject> waitting, result;
    Widget<BattleCleanUI> battleCleanUI;
    Widget<Text> wave_text;
    Widget<Button> ok_button;  // leaves the settlement
};

}  // namespace game
