#pragma once

#include <cstdint>
#include <vector>

#include "base/ordered_map.h"
#include "net/messages/heroes_records.h"
#include "net/messages/tower_records.h"

namespace game {

// A hero who has joined a climb, with what he wears there.
class TowerHeroInfo {
  public:
    TowerHeroInfo() = default;
    TowerHeroInfo(int32_t skin, const S2C_TowerHeroInfo& info) : skin_id(skin) { UpdateHeroInfo(info); }

    void UpdateHeroInfo(const S2C_TowerHeroInfo& info);
    // The first free place for equipment; -1 when all are taken.
    int32_t GetEmptyIndex() const;
    int32_t SlotCount() const;
    // The slots that the hero's stars have opened.
    int32_t OpenSlotCount() const;

    int32_t skin_id = 0;
    int32_t star = 0;                                        // from 0
    tolvi::OrderedMap<int32_t, int32_t> equipment_backpack;  // ids by place
    tolvi::OrderedMap<int32_t, int32_t> equipment_pos;       // places by id
};

// The same as the lobby keeps of a hero, with what counts in a climb.
struct TowerHeroSoulBuffInfo {
    int32_t buff_id = 0, buff_value = 0, score = 0;
};
struct TowerHeroSoulInfoItem {
    int32_t unlock = 0, lock_info = 0;
    std::vector<TowerHeroSoulBuffInfo> soul_buff_list;
};
struct TowerHeroSoulInfo {
    void UpdateHeroSoulInfo(const S2C_HeroSoulInfo& info);

    tolvi::OrderedMap<int32_t, TowerHeroSoulInfoItem> hero_soul_item_dict;  // by slot
    int32_t slot_unlock = 0;
};

struct TowerHeroAccessoryInfo {
    int32_t config_id = 0, star = 0;
};
struct TowerHeroAccessoryWearInfo {
    void UpdateHeroAccessoryInfo(const std::vector<S2C_HeroAccessoryCommonInfo>& infos);

    tolvi::OrderedMap<int32_t, TowerHeroAccessoryInfo> site_wear_infos;  // by place
};

struct TowerElementCardWarInfo {
    int32_t pid = 0, color = 0, level = 0;
    tolvi::OrderedMap<int32_t, TowerHeroAccessoryInfo> accessory_war_info;  // by place on the card
};
struct TowerElementCardInfo {
    void UpdateElementCardInfo(const tolvi::OrderedMap<int32_t, S2C_ElementCardSimpleInfo>& infos);

    tolvi::OrderedMap<int32_t, TowerElementCardWarInfo> site_wear_infos;  // by place
};

// A hero of the player as he is for this climb, whether he has joined it or not.
class TowerOwnedHeroInfo {
  public:
    TowerOwnedHeroInfo() = default;
    explicit TowerOwnedHeroInfo(const S2C_TowerOwnedHeroInfo& info);

    int32_t skin_id = 0;
    int32_t level = 0;
    int32_t quality = 0;
    int32_t star = 4;  // cards show full heroes; the climb's own stars are those of the TowerHeroInfo
    TowerHeroSoulInfo soulInfo;
    TowerHeroAccessoryWearInfo accessoryInfo;
    TowerElementCardInfo elementCardInfo;
};

}  // namespace game
