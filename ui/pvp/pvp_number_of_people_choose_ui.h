#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

// The player chooses a kind of duel: with a friend, in a team, or a ranked one.
class PvpNumberOfPeopleChooseUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }

    Widget<Button> close_button, pvp_1v1_button, pvp_2v2_button, pvp_rank_button;
    Widget<SceneObject> money_card_icon;
    Widget<Text> money_card_text;

  private:
    void UpdateMoneyCard();
};

// An empty screen, which only has to exist.
class PvpMatchingUI : public BasicUIScreen {};

}  // namespace game
