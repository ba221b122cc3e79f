#include "app/stores/belongings/pet_collection.h"

#include "app/stores/belongings/backpack.h"
#include "app/stores/lookups.h"
#include "app/stores/people/news.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/items/item_config_manager.h"
#include "net/messages/battle.h"

namespace game {

PackagePetInfo::PackagePetInfo(const S2C_GvePetInfo& pet)
    : id(pet.id),
      level(pet.level),
      exp(pet.exp),
      skins(pet.skins),
      is_break(pet.is_break),
      pet_equip_suit_map(MapOf<PetEquipSuitInfo>(pet.suits)),
      current_suit(pet.current_suit),
      current_skin_id(pet.current_skin_id) {}

PetEquipInfo::PetEquipInfo(int32_t smid, const S2C_GveEquip& equip)
    : PetEquipInfo(smid, equip.id, equip.point_hero_id, equip.is_lock, equip.trigger_id,
                   VectorOf<PetEquipBuffInfo>(equip.buffs)) {}

PetEquipInfo::PetEquipInfo(int32_t smid, int32_t id, int32_t hero_id, bool is_lock, int32_t trigger_id,
                           std::vector<PetEquipBuffInfo> buff_list)
    : smid(smid),
      id(id),
      is_lock(is_lock),
      trigger_id(trigger_id),
      buff_list(std::move(buff_list)),
      hero_id(hero_id) {}

void PetCollection::UpdatePackagePet(const S2C_GvePetPackage& package) {
    gve_pet_package = MapOf<PackagePetInfo>(package.gve_card_package);
    current_pet_id = package.now_pet_id;
    relics_level = package.relics_level;
    relics_exp = package.relics_exp;
    relics_skill_exp = package.relics_skill_exp;
    relics_item_map = package.relics_item_map;
    relics_use_map = package.relics_use_map;
    bless_level = package.bless_level;
    bless_exp = package.bless_exp;
    now_bless_group = package.now_bless_group;
    bless_skill_exp = package.bless_skill_exp;
    bless_map = package.bless_map;
    talent_map = package.talent_map;
    UserDBManager::Instance().current_use_pet_id = current_pet_id;
}

namespace {

// The new lines of all pieces, and the last one of these.
void TakeBaptise(const tolvi::OrderedMap<int32_t, S2C_GveEquipBuffs>& pieces,
                 std::vector<PetEquipBuffInfo>& buffs, int32_t& smid) {
    buffs.clear();
    smid = 0;
    for (const auto& [id, piece] : pieces) {
        smid = id;
        for (const S2C_GveEquipBuff& buff : piece.buffs) buffs.emplace_back(buff);
    }
}

}  // namespace

std::vector<ItemAnyInfo> PetCollection::UpdatePetEquip(const S2C_GveEquipPackage& package) {
    pet_equip_map = MapOf<PetEquipInfo>(package.equip_map);
    hero_equip_map = MapOf<PetEquipInfo>(package.new_equip_map);
    hero_to_equip_map = MapOf<HeroEquipInfo>(package.hero_to_equip_map);
    hero_equip_part_map = MapOf<HeroEquipPartInfo>(package.hero_part_level_map);
    TakeBaptise(package.baptise_map, pet_equip_baptise_list, current_pet_equip_baptise_id);
    TakeBaptise(package.new_baptise_map, hero_equip_baptise_list, current_baptise_id);
    hero_equip_auto_decomp_list = package.auto_decompose_quality_list;
    hero_equip_auto_pattern_list = package.auto_decompose_pattern_list;

    std::vector<ItemAnyInfo> news;
    for (const S2C_EquipCombineInfo& formula : package.equip_combine_list) {
        const bool had_it = equip_formula_dict.Has(formula.id);
        TakeLevel(news, ITEM_TYPE::equip_formula, formula.id, had_it, equip_formula_dict[formula.id],
                  formula.level);
    }
    if (std::exchange(is_first_sync_pet_equip, false)) news.clear();
    return news;
}

void PetCollection::UpdateActivePetSkill(int32_t id) {
    gve_player_skill_id = pvp_player_skill_id = mgve_player_skill_id = endless_player_skill_id = id;
}

void PetCollection::ChangePetBattleSkill(int32_t id) const {
    Server::Send(C2S_MESSAGE_TYPE::CHANGE_PLAYER_SKILL, C2S_ChangePlayerSkill{.skill_id = id});
}

const PackagePetInfo* PetCollection::GetPetInfo(int32_t pet_id) const {
    const PetDataVO* config = PetConfigManager::Instance().GetPet(pet_id);
    return config ? gve_pet_package.Find(config->pet_org_id) : nullptr;
}
bool PetCollection::HasPet(int32_t pet_id) const {
    return Has(FieldOf(GetPetInfo(pet_id), &PackagePetInfo::skins), pet_id);
}
bool PetCollection::HasPetOrg(int32_t pet_id) const {
    const PetDataVO* config = PetConfigManager::Instance().GetPet(pet_id);
    return config && HasPet(config->pet_org_id);
}
int32_t PetCollection::GetPetLevel(int32_t pet_id) const {
    return FieldOr(GetPetInfo(pet_id), &PackagePetInfo::level, 1);
}
int32_t PetCollection::GetPetSkillCardNum(int32_t skill_id) const {
    constexpr int32_t is_skill_card = 22;
    const ItemInfo* card = ItemConfigManager::Instance().GetItemInfoByUse(is_skill_card, skill_id);
    return card ? Store<Backpack>().GetItemNumByConfigyID(card->id) : 0;
}

bool PetCollection::IsRelicsEquip(int32_t relics_id) const {
    return Has(relics_use_map.Values(), relics_id);
}
int32_t PetCollection::GetRelicsLevel(int32_t relics_id) const {
    return ValueOf(relics_item_map, relics_id);
}
int32_t PetCollection::GetBlessSkillLevel(int32_t skill_id) const {
    return ValueOf(bless_map, skill_id);
}
int32_t PetCollection::GetTalentLevel(int32_t talent_id) const {
    return ValueOf(talent_map, talent_id);
}

int32_t PetCollection::GetNewEquipNum(int32_t equip_id) const {
    const auto& equips = hero_equip_map.Values();
    return static_cast<int32_t>(std::count_if(
        equips.begin(), equips.end(), [&](const PetEquipInfo& equip) { return equip.id == equip_id; }));
}
int32_t PetCollection::GetHeroEquipSmidBySuit(int32_t hero_id, int32_t pos) const {
    return ValueOr(FieldOf(GetHeroEquipInfo(hero_id), &HeroEquipInfo::hero_equip_one), pos, -1);
}
int32_t PetCollection::GetHeroEquipPartLevel(int32_t hero_id, int32_t pos) const {
    return ValueOf(FieldOf(hero_equip_part_map.Find(hero_id), &HeroEquipPartInfo::hero_equip_part), pos);
}
const PetEquipSuitInfo* PetCollection::GetPetEquipSuitInfo(int32_t suit) const {
    return FieldOf(GetPetInfo(current_pet_id), &PackagePetInfo::pet_equip_suit_map).Find(suit);
}
const PetEquipSuitInfo* PetCollection::GetPetEquipSuitInfo() const {
    return GetPetEquipSuitInfo(FieldOf(GetPetInfo(current_pet_id), &PackagePetInfo::current_suit));
}
int32_t PetCollection::GetPetEquipSmidBySuit(int32_t suit, int32_t pos) const {
    return ValueOr(FieldOf(GetPetEquipSuitInfo(suit), &PetEquipSuitInfo::equip_pos_map), pos, -1);
}

}  // namespace game
