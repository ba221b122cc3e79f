#pragma once

#include <cstdint>

namespace game {

class BasicHero;
struct PlayerInBattleEquipmentVO;

// Shows on the field how far a hero's skill, item or bond reaches, and whom of his side, until
// CLOSE_SKILL_SHOW_RANGE.
namespace ToldReach {

void Show(const BasicHero& hero, int32_t trigger_smid);
void ShowOfPassiveSkill(const BasicHero& hero);
void ShowOf(const BasicHero& hero, const PlayerInBattleEquipmentVO& item);

}  // namespace ToldReach

}  // namespace game
