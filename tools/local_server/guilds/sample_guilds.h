#pragma once

#include <cstdint>
#include <span>

#include "tools/local_server/guilds/guilds.h"
#include "tools/local_server/people.h"

namespace game {

// 120 guilds, so that their lists have several pages. The strongest come first, and those of the sample
// players are among them.
std::span<const GuildRecord> SampleGuilds();
const GuildRecord* FindSampleGuild(int32_t guild);
const GuildRecord* SampleGuildOf(int32_t player);

// A member of a sample guild who appears nowhere else; null for all other ids.
const Person* FindGuildPerson(int32_t id);

}  // namespace game
