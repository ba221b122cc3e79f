// For --screen: the screens over the map of a guild war.
#include "app/feature.h"
#include "app/stores/people/guild_war_db_manager.h"
#include "app/trials/hear.h"
#include "net/messages/guild_war.h"
#include "ui/guild/war/field/guild_war_scene_canvas_ui.h"
#include "ui/guild/war/field/sample_war.h"
#include "ui/guild/war/guild_war_main_ui.h"
#include "ui/guild/war/war_state_events.h"

namespace game {

namespace {

// The main panel over the map, with a city that the player has touched.
void ShowPanel(GuildWarSceneCanvasUI& map) {
    ShowSampleWar(map);
    GuildWarMainUI::MakeOn(map.Object()).Open();
    EVENT_DEFINE::GUILD_WAR_CLICK_CITY.Raise(2);
    Hear(S2C_MESSAGE_TYPE::GUILD_WAR_CITY_INFO,
         {.team_reach_seconds = {{0, 25}, {1, 40}, {3, 95}},
          .guild_warfare_city_info = {.attack_team_num = 2, .defend_team_num = 3}});
}

// The result, as it is when the fight has just ended.
void ShowResult(GuildWarSceneCanvasUI& map) {
    ShowSampleWar(map);
    GuildWarMainUI::MakeOn(map.Object()).Open();
    GuildWarDBManager& war = GuildWarDBManager::Instance();
    war.state = static_cast<int32_t>(GuildWarfarePhaseStatus::show);
    Hear(S2C_MESSAGE_TYPE::GUILD_WAR_PREPARE_INFO, war.warMapData);
}

constexpr TrialRow trials[] = {
    Trial<GuildWarSceneCanvasUI, ShowPanel>("test/guild_war_panel"),
    Trial<GuildWarSceneCanvasUI, ShowResult>("test/guild_war_result"),
};

}  // namespace

namespace features {
extern const Feature guild_war_trials{.trials = trials};
}

}  // namespace game
