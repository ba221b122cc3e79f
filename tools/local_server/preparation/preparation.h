#pragma once

#include <cstdint>
#include <vector>

#include "config/constants/game_mode.h"
#include "config/constants/preset_type.h"
#include "net/messages/battle_records.h"
#include "net/messages/line_ups_records.h"
#include "tools/local_server/server_feature.h"

namespace game {

// A player's presets for battles: three for duels, and three for all other modes. One of each is in use.
S2C_GetPresets PresetsOf(const Asked& asked, bool is_pvp);
// A setting of the preset that is in use for this mode.
int32_t PresetInUse(const Asked& asked, GameMode mode, PRESET_TYPE setting);

// Changes a setting of the preset that is in use outside of duels, and returns the messages about it.
Messages UseInPreset(const Asked& asked, PRESET_TYPE setting, int32_t value);

// The pet's accessories in battles of this mode.
std::vector<S2C_GveEquipBattle> PetAccessoriesInUse(const Asked& asked, GameMode mode);

// The player's own skill in battles of this mode. Its id is -1 if he has chosen none.
S2C_SkillInfo SkillInUse(const Asked& asked, GameMode mode);
// Takes the card that some skills cost. Called when the battle has begun.
void SpendSkillCard(const Asked& asked, GameMode mode);

}  // namespace game
