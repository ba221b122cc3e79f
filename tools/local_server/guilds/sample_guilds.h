#pragma once

#include <cstdint>
#include <span>

#include "tools/local_server/guilds/guilds.h"
#include "tools/local_server/people.h"

namespace game {

// 120 guilds, so that lists of them have pages: the strongest first, and among them those of the sample
// players.
std::span<const GuildRecord> SampleGuilds();
const GuildRecord* FindSampleGuild(int32_t guild);
const GuildRecord* SampleGuildOf(int32_t player);

// Their other members, who are sample players, too, but nobody meets them elsewhere. Null for anybody else.
const Person* FindGuildPerson(int32_t id);

}  // namespace game
