#include "app/feature.h"
#include "app/states/state_events.h"
#include "app/stores/people/guild_war_db_manager.h"
#include "app/stores/people/guild_war_events.h"
#include "app/trials/hear.h"
#include "net/messages/guild_war.h"
#include "ui/base/ui_utils.h"
#include "ui/guild/war/field/guild_war_scene_canvas_ui.h"
#include "ui/guild/war/field/sample_war.h"
#include "ui/guild/war/game_state_guild_war.h"
#include "ui/guild/war/guild_war_main_ui.h"
#include "ui/guild/war/war_state_events.h"

// The state of the guild war, and the screens over its map.
namespace game {

namespace {

constexpr std::string_view state = "GAME_STATE_GUILD_WAR";

void JumpToGuildWar() {
    constexpr int32_t from_lobby = 0;
    EVENT_DEFINE::SET_GAME_STATE_PARAM.Raise(std::string(state), from_lobby);
}

// ---- to look at

// For --screen: the main panel over the map, with a city that the player has touched.
void ShowPanel(GuildWarSceneCanvasUI& map) {
    ShowSampleWar(map);
    GuildWarMainUI::MakeOn(map.Object()).Open();
    EVENT_DEFINE::GUILD_WAR_CLICK_CITY.Raise(2);
    Hear(S2C_MESSAGE_TYPE::GUILD_WAR_CITY_INFO,
         {.team_reach_seconds = {{0, 25}, {1, 40}, {3, 95}},
          .guild_warfare_city_info = {.attack_team_num = 2, .defend_team_num = 3}});
}

// For --screen: the result, as it is when the fight has just ended.
void ShowResult(GuildWarSceneCanvasUI& map) {
    ShowSampleWar(map);
    GuildWarMainUI::MakeOn(map.Object()).Open();
    GuildWarDBManager& war = GuildWarDBManager::Instance();
    war.state = static_cast<int32_t>(GuildWarfarePhaseStatus::show);
    Hear(S2C_MESSAGE_TYPE::GUILD_WAR_PREPARE_INFO, war.warMapData);
}

constexpr TrialRow trials[] = {Trial<GuildWarSceneCanvasUI, ShowPanel>("test/guild_war_panel"),
                               Trial<GuildWarSceneCanvasUI, ShowResult>("test/guild_war_result")};
constexpr StateRow states[] = {GameState<GameStateGuildWar>(state)};
// Also on the screen that scripts bring.
void TellNoTeam() {
    UIUtils::ShowTip("SYSTEM_TIPS_959");
}
constexpr EventRow events[] = {When<EVENT_DEFINE::JUMP_TO_GUILD_WAR, JumpToGuildWar>(),
                               When<EVENT_DEFINE::GUILD_WAR_NO_TEAM, TellNoTeam>()};
// The automatic player gets here through the guild's window; a new player has to join a guild first.
constexpr Way ways[] = {{.widget = "btn_guildfight", .towards = state},
                        {.widget = "btn_join", .towards = state},
                        {.widget = "guild_button", .towards = state}};

}  // namespace

namespace features {
extern const Feature guild_war{.states = states, .trials = trials, .ways = ways, .events = events};
}

}  // namespace game
