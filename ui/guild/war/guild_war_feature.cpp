#include "app/feature.h"
#include "app/states/state_events.h"
#include "ui/guild/war/field/sample_war.h"
#include "ui/guild/war/game_state_guild_war.h"
#include "ui/guild/war/guild_war_main_ui.h"
#include "ui/guild/war/war_state_events.h"

// The way into the guild war, and what is seen over its map.
namespace game {

namespace {

constexpr std::string_view state = "GAME_STATE_GUILD_WAR";

void JumpToGuildWar() {
    constexpr int32_t from_lobby = 0;
    EVENT_DEFINE::SET_GAME_STATE_PARAM.Raise(std::string(state), from_lobby);
}

// ---- to look at

void ShowWar(GuildWarMainUI& panel) {
    BeginSampleWar(4);
    panel.Open();
    EVENT_DEFINE::GUILD_WAR_CLICK_CITY.Raise(2);
}

constexpr TrialRow trials[] = {Trial<GuildWarMainUI, ShowWar>("test/guild_war_panel")};
constexpr StateRow states[] = {GameState<GameStateGuildWar>(state)};
constexpr EventRow events[] = {When<EVENT_DEFINE::JUMP_TO_GUILD_WAR, JumpToGuildWar>()};
// Through the guild's window; somebody new has to join one first.
constexpr Way ways[] = {{.widget = "btn_guildfight", .towards = state},
                        {.widget = "btn_join", .towards = state},
                        {.widget = "guild_button", .towards = state}};

}  // namespace

namespace features {
extern const Feature guild_war{.states = states, .trials = trials, .ways = ways, .events = events};
}

}  // namespace game
