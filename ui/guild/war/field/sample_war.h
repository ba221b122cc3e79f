#pragma once

namespace game {

// Feeds GuildWarDBManager with a war in full swing, for trials: five guilds, of which the player's is the
// first, and so many teams that travel.
void BeginSampleWar(int teams);
// Those who have arrived go on to somewhere else.
void SendSampleTeams();

}  // namespace game
