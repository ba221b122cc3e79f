#pragma once

namespace game {

struct AttackCommond;

// What a hit does to an enemy, and all that follows from it: triggers, rewards, and what the screens show.
void ResolveHit(const AttackCommond& hit);

}  // namespace game
