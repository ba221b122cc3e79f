#pragma once

#include <cstdint>
#include <optional>

#include "net/messages/battle_records.h"

namespace game {

class BasicHero;
struct BoardPoint;

// How the player aims a hero's skill on the field.
namespace SkillAim {

enum class Target : uint8_t {
    Ground,
    Hero,     // one of the player's
    FreePad,  // of his
    None,     // can't be aimed
};
Target TargetOf(const BasicHero& hero);
// Else a touch casts the skill, and pulling it means the same.
bool IsAimed(const BasicHero& hero);

// The command that casts the skill at this point; nothing when that can't be.
std::optional<D2D_CommondVO> At(const BasicHero& hero, const BoardPoint& point);
// Casts the skill at this point, and marks its target at once. False when it can't be cast there.
bool Cast(const BasicHero& hero, const BoardPoint& point);
// The command for a skill that is touched: at the same place as last time, at first at the nearest enemy in
// reach. Skills for heroes and pads have to be aimed.
std::optional<D2D_CommondVO> ByItself(const BasicHero& hero);

// Shows how far the skill reaches, what it would strike from here, and which heroes can be its target.
void Show(const BasicHero& hero, const BoardPoint& point);
void Hide();

}  // namespace SkillAim

}  // namespace game
