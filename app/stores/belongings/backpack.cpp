#include "app/stores/belongings/backpack.h"

#include "app/stores/belongings/belongings_events.h"
#include "app/stores/lookups.h"
#include "app/stores/people/guild.h"
#include "app/stores/people/news.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/items/item_config_manager.h"

namespace game {

const PetRuneVO* HeroRuneInfo::GetBaseRuneVo() const {
    return PetConfigManager::Instance().GetPetRuneVo(level);
}

void PackageHeroRune::UpdateData(const S2C_RunePackage& package) {
    if (!package.rune_map.Empty()) rune_map = MapOf<HeroRuneInfo>(package.rune_map);
    if (!package.hero_rune_map.Empty()) hero_rune_map = MapOf<HeroRuneWearInfo>(package.hero_rune_map);
}

void Backpack::UpdatePackageBase(const S2C_BasePackage& package) {
    items = package.item_package;
    app_times = package.app_times;

    EVENT_DEFINE::ITEM_REFRESHUI.Raise();
    if (UserDBManager::Instance().IsSendMainTutorialEvent()) {
        EVENT_DEFINE::ON_MAINTUTORIAL_ITEM_EVENT.Raise();
    }
}

const PackageItemInfo* Backpack::GetItemByConfigID(int32_t config_id) const {
    return FindWith(items, &PackageItemInfo::pid, config_id);
}
const PackageItemInfo* Backpack::GetItemByID(std::string_view item_id) const {
    return FindWith(items, &PackageItemInfo::id, std::string(item_id));
}
int32_t Backpack::GetItemNumByConfigyID(int32_t config_id) const {
    return FieldOf(GetItemByConfigID(config_id), &PackageItemInfo::num);
}

void Backpack::UseItem(int32_t config_id) {
    if (PackageItemInfo* item = FindWith(items, &PackageItemInfo::pid, config_id)) --item->num;
}

std::vector<int32_t> Backpack::GetExpItem() const {
    constexpr int32_t gives_experience = 4;
    std::vector<int32_t> ids;
    for (const PackageItemInfo& item : items) {
        const ItemInfo* info = ItemConfigManager::Instance().GetItemInfoByID(item.pid);
        if (ItemAt(FieldOf(info, &ItemInfo::knapsack_use), 0) == gives_experience) ids.push_back(item.pid);
    }
    return ids;
}

bool Backpack::CurrentItemIsEnough(int32_t config_id, int64_t count) const {
    return GetItemNumByConfigyID(config_id) >= count;
}
bool Backpack::ItemIsEnough(const tolvi::Rows<ItemRewardConfigVO>& cost) const {
    return !FirstWhere(
        cost, [this](const ItemRewardConfigVO& item) { return !CurrentItemIsEnough(item.id, item.count); });
}

int64_t Backpack::GetResourceNum(int32_t type) const {
    const std::vector<int64_t>& resources = Store<UserCurrentDBVO>().resources;
    return resources.empty() ? 0 : ItemAt(resources, type % static_cast<int32_t>(resources.size()));
}
bool Backpack::CurrentResIsEnough(const tolvi::Rows<ResourceCountVO>& cost) const {
    return !FirstWhere(cost,
                       [this](const ResourceCountVO& resource) { return !CurrentResIsEnough(resource); });
}

int32_t Backpack::GetExpericeCardNum(int32_t card_id) const {
    return ValueOf(app_times, card_id);
}
int32_t Backpack::GetHeroCardNumById(int32_t card_id) const {
    return ValueOf(hero_card_num_map, card_id);
}
const PackageHeroChipInfo* Backpack::GetHeroChipById(int32_t id) const {
    return FindWith(hero_chips, &PackageHeroChipInfo::id, id);
}

bool Backpack::IsHeroWearingRune(int32_t hero_id, int32_t rune_id) const {
    const HeroRuneWearInfo* wear = GetHeroRuneWearInfo(hero_id);
    if (!wear) return false;
    for (const int32_t site : {1, 2}) {
        const int32_t* rune = wear->site_map.Find(site);
        if (rune && *rune == rune_id) return true;
    }
    return false;
}

void Backpack::UpdatePackageOrnament(const S2C_OrnamentPackage& package) {
    ornaments = package.ornaments;
    use_ornament_dict.Clear();
    for (const auto& [type, id] : package.ornament_map) use_ornament_dict.Add(type, GetOrnament(type, id));

    if (UserGuildMemberVO* self =
            Store<Guild>().guild_info.GetGuildMeberVO(Store<UserCurrentDBVO>().session_id)) {
        self->ornament_map = use_ornament_dict;
    }
}

S2C_AccompanyOrnament Backpack::GetOrnament(int32_t type, int32_t id) const {
    for (const S2C_AccompanyOrnament& ornament : ornaments) {
        if (ornament.type != type || ornament.id != id) continue;
        const int64_t expires = ornament.expire_time;
        if (expires == 0 || expires == -1 || (expires > 0 && expires > Server::Now())) return ornament;
    }
    return {};
}
bool Backpack::HasOrnament(int32_t id) const {
    return FindWith(ornaments, &S2C_AccompanyOrnament::id, id) != nullptr;
}

void Backpack::UpdatePackageSkin(const S2C_SkinPackage& package) {
    map_skin_dict.Clear();
    for (const S2C_SkinInfo& skin : package.map_skin) map_skin_dict[skin.skin_id] = PackageSkinInfo(skin);
    gve_map_skin = package.gve_map_skin;
    pvp_map_skin = package.pvp_map_skin;
}
bool Backpack::HasMapSkin(int32_t skin_id) const {
    const int64_t uses = GetMapSkinUseNum(skin_id);
    return uses == -1 || uses > 0;
}
int64_t Backpack::GetMapSkinUseNum(int32_t skin_id) const {
    return FieldOf(map_skin_dict.Find(skin_id), &PackageSkinInfo::expire_time);
}
int32_t Backpack::GetMapSkinLevel(int32_t skin_id) const {
    return FieldOf(map_skin_dict.Find(skin_id), &PackageSkinInfo::level);
}

std::vector<ItemAnyInfo> Backpack::UpdateFormationPackage(const S2C_FormationEquipCombinePackage& package) {
    std::vector<ItemAnyInfo> news;
    for (const S2C_FormationEquipCombineInfo& info : package.formation_info) {
        const bool had_it = formation_package_dict.Has(info.id);
        MagicFormationInfo& formation = formation_package_dict[info.id];
        formation.activate_formation_info = info.activated_formation_info;
        TakeLevel(news, ITEM_TYPE::magic_formation, info.id, had_it, formation.level, info.level);
    }
    if (std::exchange(is_first_sync_formation, false)) news.clear();
    return news;
}

}  // namespace game
