#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/ordered_map.h"
#include "net/messages/honours_records.h"

namespace game {

struct TrophyConfigVO;

// A trophy, and how far a player has come with it.
struct AchieveListItemModel {
    int32_t honor_id = 0;
    int64_t count = 0;
    int32_t s_id = 0;  // the player
    bool isGet = false;
    tolvi::OrderedMap<int32_t, int64_t> get_honor_time;  // of each tier from 1, in ms since 1970
    int32_t level = 0;                                   // the highest tier that he has reached
    std::vector<int32_t> getreward;                      // tiers whose reward he has taken
    bool isredpoint = false;                             // a reward can be taken

    const TrophyConfigVO* Trophy() const;
    std::string Name() const;
    bool CanTake(int32_t tier) const;  // from 1
};

enum class AchieveType : int32_t { All, Cooperate, Combat, Growup, Social };
// All trophies, or those of this kind; those that the player has come first.
std::vector<AchieveListItemModel> AchievementsOf(const S2C_HonorInfos& honours, int32_t player,
                                                 AchieveType type = AchieveType::All);

}  // namespace game
