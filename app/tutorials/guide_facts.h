#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "app/tutorials/step_words.h"

namespace game {

// What a guide has heard since it was loaded.
struct GuideNews {
    std::string curState;                               // of the game
    int32_t current_wave = -1, current_wave_time = -1;  // the latest one, and the frame of its start
    int32_t enemyShow_type = 0, enemyShow_smid = 0;     // who has come last
    std::map<int32_t, int32_t> playerActionList;        // how often, by GuideAction
};

// What the steps of guides ask, by their words: {"playerlevel", {">", "5"}}. Nothing for a word that isn't
// there. Values that should be numbers and aren't make it false, and so does what isn't there without a
// battle. `isrun` asks whether a step that runs may go on.
std::optional<bool> GuideFact(std::string_view word, const StepValues& values, const GuideNews& news,
                              bool isrun);

// The places of the heroes' shop where somebody completes a bond of the player's heroes.
std::vector<int32_t> GetShopFetterIndex();

}  // namespace game
