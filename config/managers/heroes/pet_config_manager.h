/*
 * Gives typed read access to one table of pets and equipment. Most getters go straight to Data(),
 * by key, by position or by a scan for the first row whose fields match; the grouping by origin
 * comes from Lookup(), which PetIndex fills. Single rows are handed out as pointers and stored
 * lists as references, while filtered lists are new vectors. The getters for buff texts and value
 * kinds all pass through GetPetEquipBuffPoolVO, so they agree on which row an id means.
 */
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/pets.h"
#include "config/records/shared.h"

namespace game {

// Holds the one grouping that would otherwise take a scan of all pets for each question.
struct PetIndex {
    RowGroups<int32_t, PetDataVO> pet_org_dict;  // by pet_org_id

    // Pets that share a pet_org_id land in one group, so a key can lead to several rows.
    void InitData(const GvePetConfigVO& table) { pet_org_dict = GroupBy(table.pet, &PetDataVO::pet_org_id); }
};

// Pets, their runes and accessories, and the equipment of pets and of heroes. Lookups answer null or empty
// for what is not there, or as they tell.
class PetConfigManager : public tolvi::ManifestData<PetConfigManager, GvePetConfigVO, PetIndex> {
  public:
    // GetPet puts this id in place of 0, so the table needs a row with it for that call to find a
    // pet.
    static constexpr int32_t default_pet_id = 900001;

    const GvePetConfigVO& GetPetConfigVO() const { return Data(); }

    // 0 stands for the default pet.
    const PetDataVO* GetPet(int32_t id) const { return Required(Data().pet, id == 0 ? default_pet_id : id); }
    // The map is the index itself, not a copy, and stays bound to the loaded table.
    const RowGroups<int32_t, PetDataVO>& GetPetOriginDict() const { return Lookup().pet_org_dict; }
    const PetExpVO* GetPetLevelupExp(int32_t level) const { return Data().pet_exp.Find(level); }
    // Counts the rows and doesn't read their levels. Rows for levels 1 to 60 give 60, but rows for
    // 0 to 60 would give 61, so the levels have to run from 1 without gaps.
    int32_t GetMaxPetLevel() const { return static_cast<int32_t>(Data().pet_exp.Count()); }
    // The lowest pet level with this skill level; -1 without one.
    int32_t GetPetMinLevelBySkillLevel(int32_t skill_level) const;
    // Both values have to match, as a pet can have a row for more than one level. There is no
    // fallback to a lower level.
    const PetBreakCosts* GetPetSkillBreakCost(int32_t pet_id, int32_t level) const {
        return FirstWhere(Data().pet_break_costs, &PetBreakCosts::id, pet_id, &PetBreakCosts::level, level);
    }
    const PetIntimacyExpVO* GetPetIntimacyUpExp(int32_t level) const {
        return FirstWhere(Data().pet_intimacy_exp, &PetIntimacyExpVO::level, level);
    }
    const tolvi::Rows<ItemRewardConfigVO>& GetPetReStartRes() const { return Data().reborn_cost; }

    const PetRuneVO* GetPetRuneVo(int32_t level) const { return Required(Data().pet_rune, level); }
    // Takes the last key, not the greatest, so the rune levels have to stand in rising order. The
    // test for empty comes first because back() on an empty vector is undefined.
    int32_t GetPetRuneMaxLevel() const {
        const std::vector<int32_t>& levels = Data().pet_rune.Keys();
        return levels.empty() ? 0 : levels.back();
    }
    // The order carries meaning: GetPetRunePropertyIndex answers with a place in this very list.
    const std::vector<int32_t>& GetPetRunes() const { return Data().trigger_rune; }
    // The last place of the buff among the runes; -1 when none has it.
    int32_t GetPetRunePropertyIndex(int32_t buff_id) const;
    // The position is compared with the pos field, so the order of the grid rows doesn't matter.
    const PetRuneGridVO* GetPetRuneGridVO(int32_t position) const {
        return FirstWhere(Data().pet_rune_grid, &PetRuneGridVO::pos, position);
    }

    const PetAccessories* GetPetAccessoriesVO(int32_t id) const {
        return Required(Data().pet_accessories, id);
    }
    const std::vector<int32_t>& GetPetAccessoryList() const { return Data().pet_accessories.Keys(); }
    const PetAccessoriesScore* GetPetAccessoriesScore(int32_t type) const {
        return Required(Data().pet_accessories_score, type);
    }
    const tolvi::Rows<PetAccessoriesBox>& GetPetAccessoriesBoxList() const {
        return Data().pet_accessories_box;
    }
    // An accessory has its rows told apart by star, so the id alone would not be enough here.
    const PetAccessoriesLevel* GetPetAccessoriesLevel(int32_t id, int32_t star) const {
        return FirstWhere(Data().pet_accessories_level, &PetAccessoriesLevel::id, id,
                          &PetAccessoriesLevel::star, star);
    }
    // Builds a new vector of pointers to the table's rows, empty for an unknown id.
    // GetPetAccessoriesMaxLevel takes the highest star from this list.
    std::vector<const PetAccessoriesLevel*> GetPetAccessoriesLevelList(int32_t id) const {
        return AllWhere(Data().pet_accessories_level, &PetAccessoriesLevel::id, id);
    }
    int32_t GetPetAccessoriesMaxLevel(int32_t id) const;

    const PetEquipVO* GetEquipVO(int32_t id) const { return Required(Data().gve_equip, id); }
    const tolvi::RowMap<int32_t, PetEquipVO>& GetEquipDic() const { return Data().gve_equip; }
    const PetEquipSuitVO* GetPetEquipSuitVO(int32_t id) const { return Required(Data().gve_equip_suit, id); }
    const tolvi::RowMap<int32_t, PetEquipSuitVO>& GetPetEquipSuit() const { return Data().gve_equip_suit; }
    const PetEquipBaptiseVO* GetPetEquipBaptiseInfo(int32_t colour) const {
        return Required(Data().gve_equip_baptise, colour);
    }
    const tolvi::Rows<PetEquipPosVO>& GetEquipPosList() const { return Data().equip_pos; }
    // From position 1.
    const PetEquipPosVO* GetEquipPosVO(int32_t position) const {
        // Positions count from 1 and the list from 0: position 1 reads row 0, and position 0 asks
        // for row -1, which isn't there.
        return Required(Data().equip_pos, position - 1);
    }
    const GveEquipRewardPoolVO* GetEquipListByPoolID(int32_t id) const { return Data().reward_pool.Find(id); }

    // Hero equipment has its own maps, gve_new_equip and gve_new_equip_suit. An id from the pet
    // maps above has to go to the pet getters, not to these.
    const GveNewEquipVO* GetNewEquipVO(int32_t id) const { return Required(Data().gve_new_equip, id); }
    const tolvi::RowMap<int32_t, GveNewEquipVO>& GetnNewEquipDic() const { return Data().gve_new_equip; }
    const GveNewEquipSuitVO* GetHeroEquipSuitVO(int32_t id) const {
        return Required(Data().gve_new_equip_suit, id);
    }
    const tolvi::RowMap<int32_t, GveNewEquipSuitVO>& GetHeroEquipSuit() const {
        return Data().gve_new_equip_suit;
    }
    const ActiveFetterVO* GetActiveFetterVO(int32_t id) const { return Required(Data().active_fetters, id); }
    // The part that an equipment position belongs to; -1 without one.
    int32_t GetSuitType(int32_t position) const;
    // The way back from GetSuitType: from a type to its positions. When several rows share a type,
    // the first one answers, and an unknown type gives an empty list.
    const std::vector<int32_t>& GetPosByPart(int32_t type) const {
        return FieldOf(FirstWhere(Data().part_pos_info, &PartPosInfoVO::type, type), &PartPosInfoVO::pos_arr);
    }

    const PetEquipBuffPoolVO* GetPetEquipBuffPoolVO(int32_t id) const {
        return FirstWhere(Data().buff_pool, &PetEquipBuffPoolVO::id, id);
    }
    // An unknown id gives an empty string, so the result can be shown without a test for null.
    const std::string& GetBuffDesc(int32_t id) const {
        return FieldOf(GetPetEquipBuffPoolVO(id), &PetEquipBuffPoolVO::desc);
    }
    const std::string& GetBuffValueRange(int32_t id) const {
        return FieldOf(GetPetEquipBuffPoolVO(id), &PetEquipBuffPoolVO::val_desc);
    }
    // Whether the value of the buff is a plain number.
    bool IsBuffValueNumber(int32_t id) const {
        // The number kind is val_type 1. An unknown id leaves the field at its empty value, which
        // is not 1, so the answer is false.
        return FieldOf(GetPetEquipBuffPoolVO(id), &PetEquipBuffPoolVO::val_type) == 1;
    }
};

}  // namespace game
