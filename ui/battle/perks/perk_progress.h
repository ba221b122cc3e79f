#pragma once

#include <cstdint>
#include <string>

namespace game {

struct HykesDataVO;
class PlayerInGameVO;

namespace PerkProgress {

// What a perk gives on each of its levels, with that of this one lit; 0: none.
std::string Levels(const HykesDataVO& perk, int32_t level);
// The same for a perk of the player; or how far he has come with one that counts: "3/10".
std::string Of(const PlayerInGameVO& player, const HykesDataVO& perk);

}  // namespace PerkProgress

}  // namespace game
