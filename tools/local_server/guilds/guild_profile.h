#pragma once

#include <string>

#include "config/records/guild.h"
#include "tools/local_server/guilds/guilds.h"
#include "tools/local_server/refusals.h"

namespace game {

// What a guild shows of itself, before it's kept. No with what is wrong.
Refused WhyNotProfile(const GuildConfigVO& table, const C2S_UpdateGuildDeclare& wanted);
// Of a name without blanks around it (names.h).
bool IsGuildName(const std::string& name);
bool IsNameTaken(const Guilds& all, const std::string& name);

}  // namespace game
