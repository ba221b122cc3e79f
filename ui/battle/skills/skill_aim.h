#pragma once

#include <cstdint>
#include <optional>

#include "net/messages/battle.h"

namespace game {

class BasicHero;
struct BoardPoint;

// How the player aims a hero's skill on the field.
namespace SkillAim {

enum class Target : uint8_t {
    Ground,
    Hero,     // one of the player's
    FreePad,  // of his
    None,     // it strikes where it always does
};
Target TargetOf(const BasicHero& hero);

// The command that casts it there; none when it can't be cast there.
std::optional<D2D_CommondVO> At(const BasicHero& hero, const BoardPoint& point);
// Does so; who gets it is seen at once. False when it can't be cast there.
bool Cast(const BasicHero& hero, const BoardPoint& point);
// Without a place to aim at: where it went the last time, the first time at the nearest enemy in reach.
// Skills for heroes and pads take the nearest of those.
std::optional<D2D_CommondVO> ByItself(const BasicHero& hero);

// How far it reaches, what it would strike from here, and whom it may be given to.
void Show(const BasicHero& hero, const BoardPoint& point);
// Only the last, for who touches one of them next.
void LightTargets(const BasicHero& hero);
void Hide();

}  // namespace SkillAim

}  // namespace game
