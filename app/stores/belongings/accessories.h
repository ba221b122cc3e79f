#pragma once

#include <cstdint>
#include <vector>

#include "base/ordered_map.h"
#include "net/messages/items_records.h"
#include "net/messages/profile_records.h"

// What heroes and pets wear besides their equipment: accessories, element cards, wings, jade. What a lookup
// cannot find is null.
namespace game {

using HeroAccessoryInfo = S2C_HeroAccessoryInfo;

struct HeroAccessoryWearInfo {
    HeroAccessoryWearInfo() = default;
    explicit HeroAccessoryWearInfo(const S2C_HeroAccessoryWearInfo& info);

    int32_t hero_id = 0;
    tolvi::OrderedMap<int32_t, int32_t> site_wear_infos;  // accessory uid by site
};

class HeroElementCard;

struct HeroAccessory {
    // Cards carry accessories too, so both count what is free.
    void UpdateData(const S2C_HeroAccessoryPackage& package, const HeroElementCard& cards);
    void UpdateFreeConfigNum(const HeroElementCard& cards);

    std::vector<int32_t> GetUsingAccessoryList() const { return wearingList; }
    const HeroAccessoryInfo* GetHeroAccessoryInfo(int32_t uid) const { return bag_map.Find(uid); }
    // 0: nobody wears it.
    int32_t TryGetWearAccessoryHeroId(int32_t uid) const;
    // Of the first hero who wears it.
    const HeroAccessoryWearInfo* GetHeroAccessoryWearInfo(int32_t uid) const;

    tolvi::OrderedMap<int32_t, HeroAccessoryInfo> bag_map;       // by uid
    tolvi::OrderedMap<int32_t, HeroAccessoryWearInfo> wear_map;  // by hero id
    std::vector<int32_t> wearingList;                            // uids, one for each site
    // The most of one kind that lies free on its first star, by config id.
    tolvi::OrderedMap<int32_t, int32_t> free_config_num;
    tolvi::OrderedMap<int32_t, int32_t> wear_accessory_to_hero_dict;  // hero id by uid
    int32_t box_score = 0;
    int32_t box_drawn_times = 0;
};

using HeroElementCardInfo = S2C_ElementCardInfo;
using ElementCardWearInfo = S2C_ElementCardWearInfo;
using HeroElementCardWearInfo = S2C_HeroElementCardWearInfo;

class HeroElementCard {
  public:
    void UpdateData(const S2C_ElementCardPackage& package);

    const HeroElementCardInfo* TryGetElementCardInfo(int32_t uid) const { return card_map.Find(uid); }
    // By any skin of the hero.
    const HeroElementCardWearInfo* TryGetWearElementCardInfo(int32_t hero_id) const;
    // 0: nobody wears it.
    int32_t TryGetWearElementCardHeroId(int32_t uid) const;
    int32_t TryGetWearAccessoryHeroId(int32_t accessory_uid) const;
    int32_t TryGetUnWearElementCartCost(int32_t hero_id) const;

    tolvi::OrderedMap<int32_t, HeroElementCardInfo> card_map;      // by uid
    tolvi::OrderedMap<int32_t, HeroElementCardWearInfo> wear_map;  // by hero id
    std::vector<int32_t> wear_element_card_list;                   // uids
    std::vector<int32_t> wear_accessory_list;                      // uids
    tolvi::OrderedMap<int32_t, int32_t> wear_element_card_to_hero_dict;
    tolvi::OrderedMap<int32_t, int32_t> wear_accessory_to_hero_dict;
    tolvi::OrderedMap<int32_t, int32_t> unwear_to_hero_count;
};

using PetAccessoryItem = S2C_PetAccessoryItem;
using PetPosAccessory = S2C_PetPosAccessory;
using PetAccessory = S2C_PetAccessory;

struct PetRune {
    tolvi::OrderedMap<int32_t, int32_t> rune_page;
};
struct PetRuneItem {
    int32_t level = 0;
    std::vector<int32_t> buffs;
    std::vector<int32_t> baptise_buffs;
};
struct PetRuneTabInfo {
    tolvi::OrderedMap<int32_t, PetRuneItem> pos_to_rune;
};
// The scripts fill it.
struct PetRuneSuit {
    tolvi::OrderedMap<int32_t, PetRune> pet_suit_rune_map;
    tolvi::OrderedMap<int32_t, PetRuneTabInfo> pet_rune_tab_info_map;
};

struct Wing {
    int32_t wingId = 0;
    int32_t plumageId = 0;
    int32_t heroId = 0;  // 0 or less: nobody wears it
};
struct Plumage {
    int32_t id = 0;
    int32_t configId = 0;
    int32_t quality = 0;
    int32_t level = 0;
    std::vector<int32_t> append;
    std::vector<int32_t> locked_subjoin_type_arr;
};
struct WingPackage {
    void UpdateData(const S2C_WingPackage& package);

    tolvi::OrderedMap<int32_t, Wing> wingMap;
    tolvi::OrderedMap<int32_t, Plumage> plumageMap;
    tolvi::OrderedMap<int32_t, int32_t> heroWingMap;  // wing id by hero id
};

struct JadeInfo {
    JadeInfo() = default;
    explicit JadeInfo(const S2C_JadeInfo& info);

    int32_t config_id = 0;
    bool locked = false;
    bool unsealed = false;
    int32_t shape_type = 0;
    std::vector<int32_t> fixed_buff_ids;
    tolvi::OrderedMap<int32_t, int32_t> slot_index_to_buff_id;
    tolvi::OrderedMap<int32_t, int32_t> buff_same_quality_times;  // by slot
};
struct JadeWearPos {
    int32_t x = 0;
    int32_t y = 0;
};
struct JadeWearInfo {
    JadeWearInfo() = default;
    explicit JadeWearInfo(const S2C_JadeWearInfos& infos);

    tolvi::OrderedMap<int32_t, JadeWearPos> wear_map;  // by uid
    std::vector<int32_t> jade_skill_uid_list;
};
struct JadePackage {
    void UpateData(const S2C_JadePackage& package);

    const JadeInfo* TryGetJadeInfo(int32_t uid) const { return jade_map.Find(uid); }
    const JadeWearInfo* TryGetWearJadeInfoByHeroId(int32_t hero_id) const {
        return jade_wear_map.Find(hero_id);
    }

    tolvi::OrderedMap<int32_t, JadeInfo> jade_map;           // by uid
    tolvi::OrderedMap<int32_t, JadeWearInfo> jade_wear_map;  // by hero id
    std::vector<int32_t> wear_jade_list;                     // uids
    tolvi::OrderedMap<int32_t, int32_t> wear_jade_to_hero_dict;
};

using GveEquipBuff = S2C_GveEquipBuff;
using Buff = S2C_Buff;
using Buffs = S2C_Buffs;
// What works on the account for a time.
struct BuffPackage {
    tolvi::OrderedMap<int32_t, Buffs> buffs_map;
};

struct AccessoriesData {
    PetAccessory petAccessory;
    PetRuneSuit petRuneSuit;
    HeroAccessory heroAccessory;
    HeroElementCard heroElementCard;
    WingPackage wingPackage;
    JadePackage jadePackage;
    BuffPackage buffPackage;
};

class Accessories : public AccessoriesData {
  public:
    void UpdatePetAccesory(const S2C_PetAccessory& package) { petAccessory = package; }
    void UpdateHeroAccesory(const S2C_HeroAccessoryPackage& package) {
        heroAccessory.UpdateData(package, heroElementCard);
    }
    void UpdateElementCard(const S2C_ElementCardPackage& package) {
        heroElementCard.UpdateData(package);
        heroAccessory.UpdateFreeConfigNum(heroElementCard);
    }
    void UpdateWing(const S2C_WingPackage& package) { wingPackage.UpdateData(package); }
    void UpdateJadePackage(const S2C_JadePackage& package) { jadePackage.UpateData(package); }
    void UpdateBuffPackage(const S2C_BuffPackage& package) { buffPackage.buffs_map = package.buffs; }

    bool HasPetAccessory(int32_t id) const { return petAccessory.bag_map.Has(id); }
    int32_t GetPetAccessoryStar(int32_t id) const;
    // By any of the hero's skins.
    const HeroAccessoryWearInfo* GetHeroAccessoryWearInfo(int32_t skin_id) const;
    const HeroAccessoryInfo* GetHeroAccessoryInfoById(int32_t uid) const {
        return heroAccessory.bag_map.Find(uid);
    }
    bool IsHaveNoWearAccessory() const {
        return heroAccessory.bag_map.Count() > heroAccessory.wearingList.size();
    }

    const Wing* GetWing(int32_t id) const { return wingPackage.wingMap.Find(id); }
    const tolvi::OrderedMap<int32_t, Wing>& GetWingDict() const { return wingPackage.wingMap; }
    const tolvi::OrderedMap<int32_t, int32_t>& GetHeroWingMap() const { return wingPackage.heroWingMap; }
    int32_t GetHeroWing(int32_t hero_id) const;  // -1: none
    const Plumage* GetPlumage(int32_t id) const { return wingPackage.plumageMap.Find(id); }
    const tolvi::OrderedMap<int32_t, Plumage>& GetPlumageDict() const { return wingPackage.plumageMap; }
};

}  // namespace game
