#pragma once

#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/rewards/reward_icons.h"

namespace game {

// The result of a phase: who has won, and the reward of the player's guild.
class WarResultCard : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<Text> phase_text, place_text, guild_name, winner_text, reward_text;
    Widget<Picture> guild_icon;
    Widget<RewardIcons> rewardIcons;
    Widget<Button> close_button;
};

// Shows the rewards for all places of the present phase.
void ShowWarPrizes();

}  // namespace game
