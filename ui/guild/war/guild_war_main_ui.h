#pragma once

#include <cstdint>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/chat/chat_main_small_ui.h"
#include "ui/guild/war/war_city_card.h"
#include "ui/guild/war/war_news.h"
#include "ui/guild/war/war_result_card.h"
#include "ui/guild/war/war_team_card.h"

namespace game {

// A guild of the war, with its points.
class WarGuildRow : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const GuildWarGuildInfo& guild, int32_t place);

    Widget<Button> row_button;  // shows its main city
    Widget<Picture> zone_icon, guild_icon;
    Widget<Text> place_text, guild_name, cities_text, score_text;

  private:
    int32_t guild_ = 0;
};

// The panel over the map of the guild war: the guilds, the time that is left, and the player's teams.
class GuildWarMainUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Makes the panel on the canvas of the map, behind its dialogs. HallScreens would use the foremost
    // canvas, which covers the map while that is loaded.
    static GuildWarMainUI& MakeOn(SceneObject& canvas);
    void Open();

    Widget<Button> close_button, prizes_button;
    Widget<Text> phase_text, time_text, hint_text;
    engine::Template<WarGuildRow> guild_template;
    Widget<SceneObject> teams_gob;
    engine::Template<WarTeamCard> team_template;
    Widget<Text> no_team_text;
    Widget<WarNews> news;
    Widget<WarCityCard> city_card;
    Widget<ChatMainSmallUI> chatMainSmallUI;
    Widget<WarResultCard> result_card;

  private:
    void ShowPhase();
    void ShowResult();
    void ShowGuilds();
    void ShowTeams();
    void ShowHint();
    void TellNews();
    void OnPhaseEnd();
    // The player touches a team to send it: to the city whose card is open, or to the next one that he
    // touches.
    void OnTeam(int32_t index);
    void ChooseTeam(int32_t index);
    void OnCity(int32_t city);
    void Send(int32_t city, int32_t team);

    int32_t phase_ = 0;           // as last shown
    bool is_over_ = false;        // and its result
    int32_t chosen_team_ = -1;    // waits for its city; -1: none does
    std::vector<int32_t> deeds_;  // of the teams, as the player knows them
    RowPool<WarGuildRow> guilds_;
    RowPool<WarTeamCard> teams_;
};

}  // namespace game
