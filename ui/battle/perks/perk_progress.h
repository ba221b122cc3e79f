#pragma once

#include <cstdint>
#include <string>

namespace game {

struct HykesDataVO;
class PlayerInGameVO;

namespace PerkProgress {

// What a perk gives on each of its levels, with the text of this level lit; 0 for none.
std::string Levels(const HykesDataVO& perk, int32_t level);
// The same for a perk of this player; for one that counts something, how far he has come: "3/10".
std::string Of(const PlayerInGameVO& player, const HykesDataVO& perk);

}  // namespace PerkProgress

}  // namespace game
