#pragma once

#include <cstdint>
#include <string>
#include <vector>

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
    // Where the players of the present battle talk to each other. Before it starts, the type tells which it
    // will be: 1 and 2 are those of player against player.
    static std::string GetBattleChannelID(int32_t type);

    // A new one for a request of this client.
    static std::string GenerateOrderNumber();
    // A text for a moment, by its key: why something can't be done without the permission.
    static void RequestPermissionsTips(std::string_view key);

    // Any of them; `otherwise` when there is none.
    static int32_t GetRandomValue(const std::vector<int32_t>& values, int32_t otherwise);
};

}  // namespace game
