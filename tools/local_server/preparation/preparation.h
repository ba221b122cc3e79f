#pragma once

#include <cstdint>
#include <vector>

#include "config/constants/preset_type.h"
#include "net/messages/battle.h"
#include "net/messages/line_ups.h"
#include "tools/local_server/server_feature.h"

namespace game {

// What players put together for their battles. There are three presets for duels and three for all other
// modes, and a player uses one of each.
S2C_GetPresets PresetsOf(const Asked& asked, bool is_pvp);
// What the one says that he uses in this mode.
int32_t PresetInUse(const Asked& asked, GameMode mode, PRESET_TYPE setting);

// Changes that of the one he uses outside of duels, and answers what he is told.
Messages UseInPreset(const Asked& asked, PRESET_TYPE setting, int32_t value);

// What his pet wears there.
std::vector<S2C_GveEquipBattle> PetAccessoriesInUse(const Asked& asked, GameMode mode);

// The player's own skill, as a battle of this mode begins with it. Without one its id is -1.
S2C_SkillInfo SkillInUse(const Asked& asked, GameMode mode);
// That battle has begun: some cost a card.
void SpendSkillCard(const Asked& asked, GameMode mode);

}  // namespace game
