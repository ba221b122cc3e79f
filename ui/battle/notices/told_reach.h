#pragma once

#include <cstdint>

namespace game {

class BasicHero;
struct PlayerInBattleEquipmentVO;

// How far something reaches that a hero has, a skill, an item or a bond, and whom of his side. It's seen on
// the field until CLOSE_SKILL_SHOW_RANGE.
namespace ToldReach {

void Show(const BasicHero& hero, int32_t trigger_smid);
void ShowOfPassiveSkill(const BasicHero& hero);
void ShowOf(const BasicHero& hero, const PlayerInBattleEquipmentVO& item);

}  // namespace ToldReach

}  // namespace game
