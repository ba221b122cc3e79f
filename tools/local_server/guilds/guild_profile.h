#pragma once

#include <string>

#include "config/records/guild.h"
#include "tools/local_server/guilds/guilds.h"
#include "tools/local_server/refusals.h"

namespace game {

// Checks a guild's page before it's saved. Returns No if nothing is wrong with it.
Refused WhyNotProfile(const GuildConfigVO& table, const C2S_UpdateGuildDeclare& wanted);
inline constexpr size_t longest_guild_name = 16;  // UTF-16 units: more than clients let him write
bool IsNameTaken(const Guilds& all, const std::string& name);

}  // namespace game
