#pragma once

#include <cstdint>
#include <string>

#include "app/text/asset_paths.h"
#include "app/text/game_clock.h"
#include "app/text/labels.h"
#include "app/text/number_texts.h"
#include "app/text/reward_lists.h"
#include "app/text/text_rules.h"
#include "app/text/time_texts.h"

namespace game {

// The small rules that all screens share. Each family has a header of its own.
struct GameUtils : AssetPaths, GameClock, Labels, NumberTexts, RewardLists, TextRules, TimeTexts {
    // Where the players of the present battle, or of the room before it, talk to each other.
    static std::string GetBattleChannelID(int32_t type);

    // Names an order that the server has never seen.
    static std::string GenerateOrderNumber();

    // Shows why something needs a permission that the player has refused.
    static void RequestPermissionsTips(const std::string& key);
};

}  // namespace game
