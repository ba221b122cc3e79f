#pragma once

#include <cstdint>

#include "app/stores/store.h"
#include "base/ordered_map.h"
#include "net/messages/profile_records.h"

namespace game {

// Something on show in a home.
struct HomeShowVO {
    int32_t id = -1;  // -1: the slot is empty
    int32_t lv = 0;
    int32_t quality = 0;
    S2C_OthersHomeHeroInfo hero_info;  // of a hero
};

using HomeHeroAccessoryInfo = S2C_HeroAccessoryCommonInfo;
using HomeHeroElementCardInfo = S2C_ElementCardSimpleInfo;
using HomeElementCardAccessoryInfo = S2C_ElementCardAccessorySimpleInfo;

// What a hero on show wears. Updates add and replace; what they leave out stays.
struct HomeShowHeroInfo {
    void UpdateHeroInfo(const S2C_OthersHomeHeroInfo& hero);

    tolvi::OrderedMap<int32_t, HomeHeroAccessoryInfo> accessory_wear_infos;  // by site
    tolvi::OrderedMap<int32_t, HomeHeroElementCardInfo> element_card_wear_infos;
};

// The heroes on show in the home that the player looks at. Main thread only.
class HomeDBManager {
  public:
    static HomeDBManager& Instance() { return Store<HomeDBManager>(); }

    void Clear() { show_heros.Clear(); }
    void UpdateShowHeres(const tolvi::OrderedMap<int32_t, HomeShowVO>& hero_dict);

    tolvi::OrderedMap<int32_t, HomeShowHeroInfo> show_heros;  // by slot
};

}  // namespace game
