#pragma once

#include <cstdint>

#include "app/stores/people/guild_war_db_manager.h"
#include "ui/guild/war/own_war_team.h"
#include "ui/heroes/hero_face.h"
#include "ui/rewards/currency_item.h"

namespace game {

// The face of a team's leader.
class WarLeaderFace final : public HeroFace {};

// One of the player's teams: its state, its place, and a button for what makes sense now.
class WarTeamCard : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void SetData(const ReadySquadInfo& team, int32_t index);
    // Marks the team that goes to the next city that is touched.
    void Mark(bool is_chosen);

    Widget<Button> team_button;  // shows on the map where it is
    Widget<WarLeaderFace> face;
    Widget<Text> number_text, power_text, deed_text, time_text;
    Widget<ProgressBar> hp_bar, stamina_bar;
    Widget<CurrencyItem> cost_item;
    Widget<Button> action_button;

  private:
    void Act();
    void ShowPrice();
    void OnEnd();
    void AskHowItIs();

    int32_t index_ = 0;
    int32_t city_ = 0;
    int32_t price_ = 0;  // of the step that the button offers
    OwnWarTeam::Step step_ = OwnWarTeam::Step::None;
};

}  // namespace game
