#pragma once

namespace game {

class GuildWarSceneCanvasUI;

// Feeds GuildWarDBManager with a war in full swing, for trials: five guilds, of which the player's is the
// first, and so many teams that travel.
void BeginSampleWar(int teams);
// Those who have arrived go on to somewhere else.
void SendSampleTeams();
// All of it on a map that is tried alone, and the map in place of the sky that lies behind such screens.
void ShowSampleWar(GuildWarSceneCanvasUI& canvas);

}  // namespace game
