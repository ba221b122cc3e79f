#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "app/stores/belongings/item_any_info.h"
#include "base/ordered_map.h"
#include "base/serialization/row.h"
#include "config/records/shared.h"
#include "net/messages/items_records.h"

namespace game {

struct PetRuneVO;

using PackageItemInfo = S2C_Item;

struct PackageHeroChipInfo {
    int32_t id = 0;
    int32_t num = 0;
};

struct PackageSkinInfo {
    PackageSkinInfo() = default;
    explicit PackageSkinInfo(const S2C_SkinInfo& info)
        : skin_id(info.skin_id), expire_time(info.times), level(info.level), exp(info.exp) {}

    int32_t skin_id = 0;
    int64_t expire_time = 0;  // how often it can still be used; -1: always
    int32_t level = 0;
    int32_t exp = 0;
};

struct HeroRuneInfo : S2C_RuneInfo {
    HeroRuneInfo() = default;
    HeroRuneInfo(int32_t id, const S2C_RuneInfo& info) : S2C_RuneInfo(info), id(id) {}
    // What the tables say of its level, or null.
    const PetRuneVO* GetBaseRuneVo() const;

    int32_t id = 0;
};
struct HeroRuneWearInfo : S2C_HeroRuneWearSiteInfo {
    HeroRuneWearInfo() = default;
    HeroRuneWearInfo(int32_t hero_id, const S2C_HeroRuneWearSiteInfo& info)
        : S2C_HeroRuneWearSiteInfo(info), hero_id(hero_id) {}

    int32_t hero_id = 0;
};
struct PackageHeroRune {
    // The server leaves out the half that hasn't changed.
    void UpdateData(const S2C_RunePackage& package);

    tolvi::OrderedMap<int32_t, HeroRuneInfo> rune_map;           // by rune id
    tolvi::OrderedMap<int32_t, HeroRuneWearInfo> hero_rune_map;  // by hero id
};

struct MagicFormationInfo {
    int32_t level = 0;
    std::vector<int32_t> activate_formation_info;
};

struct BackpackData {
    std::vector<PackageItemInfo> items;
    tolvi::OrderedMap<int32_t, int32_t>
        app_times;  // uses left by card id: of MoneyCardKey, and of trial heroes
    std::vector<PackageHeroChipInfo> hero_chips;
    tolvi::OrderedMap<int32_t, int32_t> hero_card_num_map;
    PackageHeroRune hero_runes;
    std::vector<S2C_AccompanyOrnament> ornaments;
    tolvi::OrderedMap<int32_t, S2C_AccompanyOrnament> use_ornament_dict;  // by kind
    tolvi::OrderedMap<int32_t, PackageSkinInfo> map_skin_dict;
    int32_t gve_map_skin = 0;
    int32_t pvp_map_skin = 0;
    tolvi::OrderedMap<int32_t, MagicFormationInfo> formation_package_dict;  // by formation id
    bool is_first_sync_formation = true;
};

// Items, resources and what players adorn themselves with. Pointers are good until the next message.
class Backpack : public BackpackData {
  public:
    static constexpr int32_t MoneyCardKey = 1;

    void UpdatePackageBase(const S2C_BasePackage& package);
    void UpdatePackageHeroRune(const S2C_RunePackage& package) { hero_runes.UpdateData(package); }
    void UpdatePackageOrnament(const S2C_OrnamentPackage& package);
    void UpdatePackageSkin(const S2C_SkinPackage& package);
    // Answers what the player should hear of: formations that are new, or on a higher level. What is there at
    // the login is nothing new.
    std::vector<ItemAnyInfo> UpdateFormationPackage(const S2C_FormationEquipCombinePackage& package);

    const std::vector<PackageItemInfo>& GetItems() const { return items; }
    const PackageItemInfo* GetItemByConfigID(int32_t config_id) const;
    const PackageItemInfo* GetItemByID(std::string_view item_id) const;
    int32_t GetItemNumByConfigyID(int32_t config_id) const;
    // Until the server tells the new number.
    void UseItem(int32_t config_id);
    // The ids of items that give experience.
    std::vector<int32_t> GetExpItem() const;
    bool ItemIsEnough(int32_t config_id, int32_t need_num) const {
        return CurrentItemIsEnough(config_id, need_num);
    }
    bool ItemIsEnough(const tolvi::Rows<ItemRewardConfigVO>& cost) const;
    bool CurrentItemIsEnough(const tolvi::Rows<ItemRewardConfigVO>& cost) const { return ItemIsEnough(cost); }
    bool CurrentItemIsEnough(int32_t config_id, int64_t count) const;

    int64_t GetResourceNum(int32_t type) const;
    int64_t GetResourceNum(UserResourcesType type) const {
        return GetResourceNum(static_cast<int32_t>(type));
    }
    bool CurrentResIsEnough(const tolvi::Rows<ResourceCountVO>& cost) const;
    bool CurrentResIsEnough(const ResourceCountVO& cost) const {
        return CurrentResIsEnough(cost.type, cost.count);
    }
    bool CurrentResIsEnough(int32_t type, int64_t count) const { return GetResourceNum(type) >= count; }

    int32_t GetMoneyCardResidueNum() const { return GetExpericeCardNum(MoneyCardKey); }
    int32_t GetExpericeCardNum(int32_t card_id) const;
    const tolvi::OrderedMap<int32_t, int32_t>& GetHeroCardNum() const { return hero_card_num_map; }
    int32_t GetHeroCardNumById(int32_t card_id) const;
    const std::vector<PackageHeroChipInfo>& GetHeroChips() const { return hero_chips; }
    const PackageHeroChipInfo* GetHeroChipById(int32_t id) const;

    const PackageHeroRune& GetPackageHeroRune() const { return hero_runes; }
    const HeroRuneInfo* GetHeroRuneInfo(int32_t rune_id) const { return hero_runes.rune_map.Find(rune_id); }
    const HeroRuneWearInfo* GetHeroRuneWearInfo(int32_t hero_id) const {
        return hero_runes.hero_rune_map.Find(hero_id);
    }
    bool IsHeroWearingRune(int32_t hero_id, int32_t rune_id) const;

    const std::vector<S2C_AccompanyOrnament>& GetOrnaments() const { return ornaments; }
    const tolvi::OrderedMap<int32_t, S2C_AccompanyOrnament>& GetUseOrnament() const {
        return use_ornament_dict;
    }
    // One that hasn't expired, or a default one.
    S2C_AccompanyOrnament GetOrnament(int32_t type, int32_t id) const;
    // Expired ones, too.
    bool HasOrnament(int32_t id) const;

    const tolvi::OrderedMap<int32_t, PackageSkinInfo>& GetAllMapSkin() const { return map_skin_dict; }
    bool HasMapSkin(int32_t skin_id) const;
    int64_t GetMapSkinUseNum(int32_t skin_id) const;
    int32_t GetMapSkinLevel(int32_t skin_id) const;
    int32_t GetUsingMapSkin(int32_t skin_type) const { return skin_type == 4 ? pvp_map_skin : gve_map_skin; }
    bool IsUsingMapSkin(int32_t skin_id, int32_t skin_type) const {
        return GetUsingMapSkin(skin_type) == skin_id;
    }
};

}  // namespace game
