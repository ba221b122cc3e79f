#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "app/stores/belongings/item_any_info.h"
#include "base/ordered_map.h"
#include "net/messages/heroes_records.h"
#include "net/messages/items_records.h"

namespace game {

struct PetEquipSuitInfo {
    PetEquipSuitInfo() = default;
    explicit PetEquipSuitInfo(const S2C_GveEquipSuitItem& suit)
        : equip_pos_map(suit.pos_equip), name(suit.name) {}

    tolvi::OrderedMap<int32_t, int32_t> equip_pos_map;  // serial id by position
    std::string name;
};

struct PackagePetInfo {
    PackagePetInfo() = default;
    explicit PackagePetInfo(const S2C_GvePetInfo& pet);

    int32_t id = 0;
    int32_t level = 0;
    int32_t exp = 0;
    std::vector<int32_t> skins;
    bool is_break = false;
    tolvi::OrderedMap<int32_t, PetEquipSuitInfo> pet_equip_suit_map;
    int32_t current_suit = 0;
    int32_t current_skin_id = 0;
};

struct PetEquipBuffInfo {
    PetEquipBuffInfo() = default;
    PetEquipBuffInfo(int32_t id, int32_t type, int32_t value)
        : buff_id(id), hero_type(type), buff_value(value) {}
    explicit PetEquipBuffInfo(const S2C_GveEquipBuff& buff)
        : PetEquipBuffInfo(buff.buf, buff.type, buff.val) {}

    int32_t buff_id = 0;
    int32_t hero_type = 0;
    int32_t buff_value = 0;
};

// A piece of equipment, of a pet or of a hero.
struct PetEquipInfo {
    PetEquipInfo() = default;
    PetEquipInfo(int32_t smid, const S2C_GveEquip& equip);
    PetEquipInfo(int32_t smid, int32_t id, int32_t hero_id, bool is_lock, int32_t trigger_id = -1,
                 std::vector<PetEquipBuffInfo> buff_list = {});

    int32_t smid = 0;  // serial id
    int32_t id = 0;
    bool is_lock = false;
    int32_t trigger_id = -1;
    std::vector<PetEquipBuffInfo> buff_list;
    int32_t hero_id = 0;  // who wears it
};

struct HeroEquipInfo {
    HeroEquipInfo() = default;
    explicit HeroEquipInfo(const S2C_GveHeroToEquip& equip) : hero_equip_one(equip.hero_to_equip_one) {}

    tolvi::OrderedMap<int32_t, int32_t> hero_equip_one;  // serial id by position
};
struct HeroEquipPartInfo {
    HeroEquipPartInfo() = default;
    explicit HeroEquipPartInfo(const S2C_GveHeroToEquipCell& cell)
        : hero_equip_part(cell.hero_to_equip_cell_level) {}

    tolvi::OrderedMap<int32_t, int32_t> hero_equip_part;  // level by position
};

using BattleSkillInfo = S2C_BattleSkill;
using PetBattleSkillInfo = S2C_BattleSkillShow;

struct PetCollectionData {
    tolvi::OrderedMap<int32_t, PackagePetInfo> gve_pet_package;  // by the pet's first id
    int32_t current_pet_id = 0;
    int32_t relics_level = 0;
    int32_t relics_exp = 0;
    int32_t relics_skill_exp = 0;
    tolvi::OrderedMap<int32_t, int32_t> relics_item_map;  // level by relic
    tolvi::OrderedMap<int32_t, int32_t> relics_use_map;   // relic by site
    int32_t bless_level = 0;
    int32_t bless_exp = 0;
    int32_t now_bless_group = 0;
    int32_t bless_skill_exp = 0;
    tolvi::OrderedMap<int32_t, int32_t> bless_map;   // level by skill
    tolvi::OrderedMap<int32_t, int32_t> talent_map;  // level by talent

    // Pieces are known by their serial ids.
    tolvi::OrderedMap<int32_t, PetEquipInfo> pet_equip_map;
    tolvi::OrderedMap<int32_t, PetEquipInfo> hero_equip_map;
    tolvi::OrderedMap<int32_t, HeroEquipInfo> hero_to_equip_map;        // by hero id
    tolvi::OrderedMap<int32_t, HeroEquipPartInfo> hero_equip_part_map;  // by hero id
    tolvi::OrderedMap<int32_t, int32_t> equip_formula_dict;             // level by formula
    // New lines of a piece, until the player decides.
    std::vector<PetEquipBuffInfo> pet_equip_baptise_list;
    std::vector<PetEquipBuffInfo> hero_equip_baptise_list;
    int32_t current_pet_equip_baptise_id = 0;
    int32_t current_baptise_id = 0;
    std::vector<int32_t> hero_equip_auto_list;
    std::vector<int32_t> hero_equip_auto_decomp_list;
    std::vector<int32_t> hero_equip_auto_pattern_list;
    int32_t current_suit = 0;
    bool is_first_sync_pet_equip = true;

    tolvi::OrderedMap<int32_t, BattleSkillInfo> battle_skill_map;
    tolvi::OrderedMap<int32_t, PetBattleSkillInfo> pet_battle_skill_map;
    int32_t gve_player_skill_id = 7;
    int32_t pvp_player_skill_id = 7;
    int32_t mgve_player_skill_id = 7;
    int32_t endless_player_skill_id = 7;
};

// Pets with their relics, blessings and talents; the equipment of pets and heroes; the player's skills in
// battle. What isn't there has level 0, or is null. Pointers are good until the next message.
class PetCollection : public PetCollectionData {
  public:
    void UpdatePackagePet(const S2C_GvePetPackage& package);
    // Answers what the player should hear of: formulas that are new, or on a higher level. What is there at
    // the login is nothing new.
    std::vector<ItemAnyInfo> UpdatePetEquip(const S2C_GveEquipPackage& package);
    void UpdateBattleSkill(const tolvi::OrderedMap<int32_t, S2C_BattleSkill>& skills) {
        battle_skill_map = skills;
    }
    void UpdateActivePetSkill(int32_t id);
    void UpdatePetBattleSkill(const tolvi::OrderedMap<int32_t, S2C_BattleSkillShow>& skills) {
        pet_battle_skill_map = skills;
    }
    // Asks the server to; its answer changes the store.
    void ChangePetBattleSkill(int32_t id) const;

    // By any skin of the pet.
    const PackagePetInfo* GetPetInfo(int32_t pet_id) const;
    bool HasPet(int32_t pet_id) const;          // this very skin
    bool HasPetOrg(int32_t pet_id) const;       // its first one
    int32_t GetPetLevel(int32_t pet_id) const;  // from 1
    int32_t GetPetSkillLevel(int32_t pet_id, const std::string&) const { return GetPetLevel(pet_id); }
    int32_t GetPetSkillCardNum(int32_t skill_id) const;

    bool IsOpenRelicsSite(int32_t site_id) const { return relics_use_map.Has(site_id); }
    bool HasRelics(int32_t relics_id) const { return relics_item_map.Has(relics_id); }
    bool IsRelicsEquip(int32_t relics_id) const;
    int32_t GetRelicsLevel(int32_t relics_id) const;
    int32_t GetBlessSkillLevel(int32_t skill_id) const;
    int32_t GetTalentLevel(int32_t talent_id) const;
    bool IsTalentLock(int32_t talent_id) const { return !talent_map.Has(talent_id); }

    const PetEquipInfo* GetPetEquipInfo(int32_t smid) const { return pet_equip_map.Find(smid); }
    const PetEquipInfo* GetNewEquipInfo(int32_t smid) const { return hero_equip_map.Find(smid); }
    int32_t GetNewEquipNum(int32_t equip_id) const;
    const HeroEquipInfo* GetHeroEquipInfo(int32_t hero_id) const { return hero_to_equip_map.Find(hero_id); }
    int32_t GetHeroEquipSmidBySuit(int32_t hero_id, int32_t pos) const;  // -1: nothing there
    int32_t GetHeroEquipPartLevel(int32_t hero_id, int32_t pos) const;
    // Of the pet in use.
    const PetEquipSuitInfo* GetPetEquipSuitInfo(int32_t suit) const;
    const PetEquipSuitInfo* GetPetEquipSuitInfo() const;
    int32_t GetPetEquipSmidBySuit(int32_t suit, int32_t pos) const;  // -1: nothing there

    const BattleSkillInfo* GetPlayerSkill(int32_t id) const { return battle_skill_map.Find(id); }
    const tolvi::OrderedMap<int32_t, BattleSkillInfo>& GetPlayerSkills() const { return battle_skill_map; }
    const PetBattleSkillInfo* GetPetSkill(int32_t id) const { return pet_battle_skill_map.Find(id); }
    const tolvi::OrderedMap<int32_t, PetBattleSkillInfo>& GetPetSkills() const {
        return pet_battle_skill_map;
    }
};

}  // namespace game
