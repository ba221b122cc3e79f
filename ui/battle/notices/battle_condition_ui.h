#pragma once

#include "ui/battle/hud/own_player_view.h"

namespace game {

// What the level asks of the player's heroes, and what he has to do for his red ones.
class BattleConditionUI : public OwnPlayerView {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<SceneObject> window_gob;
    Widget<Button> close_button;
    Widget<Text> tip_text;

  protected:
    void Refresh(const PlayerInGameVO& me) override;
};
using BattleRedCardTaskUI = BattleConditionUI;

// Opens and closes the conditions; hidden when there are none. A hero whom the conditions bar opens them,
// too.
class BattleConditionButton : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<Button> tip_button;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    static void TipClick();
    static void OpenTip();
};

}  // namespace game
