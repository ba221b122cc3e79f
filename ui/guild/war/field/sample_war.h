#pragma once

namespace game {

class GuildWarSceneCanvasUI;

// Fills GuildWarDBManager with a war in full swing, for trials: five guilds, of which the player's is the
// first, and so many travelling teams.
void BeginSampleWar(int teams);
// Sends teams that have arrived to another city.
void SendSampleTeams();
// Opens the sample war on a map that is tried alone.
void ShowSampleWar(GuildWarSceneCanvasUI& canvas);

}  // namespace game
