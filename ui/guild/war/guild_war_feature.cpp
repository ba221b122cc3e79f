#include "app/feature.h"
#include "app/states/state_events.h"
#include "app/stores/people/guild_war_events.h"
#include "ui/base/ui_utils.h"
#include "ui/guild/war/game_state_guild_war.h"
#include "ui/guild/war/war_state_events.h"

// The state of the guild war, and the screens over its map.
namespace game {

namespace {

constexpr std::string_view state = "GAME_STATE_GUILD_WAR";

void JumpToGuildWar() {
    constexpr int32_t from_lobby = 0;
    EVENT_DEFINE::SET_GAME_STATE_PARAM.Raise(std::string(state), from_lobby);
}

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
extern const Feature guild_war{.states = states, .ways = ways, .events = events};
}

}  // namespace game
