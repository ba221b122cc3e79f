#pragma once

#include <cstdint>

namespace game {

struct EnemyConfigComponent;
class GVESoldierSystem;

// What follows when an enemy has died or has come to the end of its way: the rules that a mode can name in
// its row.

// Players defend a base: who arrives there hurts it.
void AttackerDead(GVESoldierSystem& soldiers, const EnemyConfigComponent& enemy, int32_t dead_type);
// Enemies walk in circles, and bosses leave something behind. The last final boss ends the battle,
void WandererDead(GVESoldierSystem& soldiers, const EnemyConfigComponent& enemy, int32_t dead_type);
// or only what can be lost: the rest is for points.
void ScorerDead(GVESoldierSystem& soldiers, const EnemyConfigComponent& enemy, int32_t dead_type);
// The same with final bosses that come once for all players, too.
void TeamScorerDead(GVESoldierSystem& soldiers, const EnemyConfigComponent& enemy, int32_t dead_type);
// The same where those who arrive hurt the players' base. Soldiers pay all the same.
void IntruderDead(GVESoldierSystem& soldiers, const EnemyConfigComponent& enemy, int32_t dead_type);
// In a raid: whoever arrives hurts what the room defends, and its phase hears of the rest.
void RaiderDead(GVESoldierSystem& soldiers, const EnemyConfigComponent& enemy, int32_t dead_type);
// Only the boss counts.
void WorldBossDead(GVESoldierSystem& soldiers, const EnemyConfigComponent& enemy, int32_t dead_type);

}  // namespace game
