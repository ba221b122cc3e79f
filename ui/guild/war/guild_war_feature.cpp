#include "app/feature.h"
#include "app/states/state_events.h"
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

constexpr HallScreenRow screens[] = {HallScreen<GuildWarMainUI>("mainui/guild_war", "guildWarMainUIRoot")};
constexpr StateRow states[] = {GameState<GameStateGuildWar>(state)};
constexpr EventRow events[] = {When<EVENT_DEFINE::JUMP_TO_GUILD_WAR, JumpToGuildWar>()};
constexpr Way ways[] = {{.widget = "btn_guildfight", .towards = state},
                        {.widget = "guild_button", .towards = state}};

}  // namespace

namespace features {
extern const Feature guild_war{.screens = screens, .states = states, .ways = ways, .events = events};
}

}  // namespace game
