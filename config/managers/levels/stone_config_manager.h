/*
 * Serves the data of hero stones, their skills and the jades set into them. Simple questions go
 * straight to the table through Data(), by key or by row; those that need rows by hero, stone,
 * skill or pool go through the index behind Lookup(). Where a level or slot serves as a place in a
 * list, the order of the rows is part of the data's meaning. Results mostly point into the table
 * or the index, so callers read them and do not own them.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/hero_stones.h"

namespace game {

// Further ways into the stone table. All but the buff pools keep pointers to its rows, so the
// table must outlive the index and its rows must not move.
struct StoneIndex {
    RowIndex<int32_t, Stone> hero_stone_dict;               // by hero id
    RowGroups<int32_t, StoneCell> store_cell_dict;          // by stone id
    RowGroups<int32_t, StoneSkillLevel> stone_skill_level;  // by skill id
    // Buff ids by pool id; TryGetBuffVO leads from an id to the buff.
    tolvi::OrderedMap<int32_t, std::vector<int32_t>> buff_pool_dict;
    // By shape type first, then by the type of the jade.
    tolvi::OrderedMap<int32_t, RowIndex<int32_t, StoneJadeShapeType>> jade_shape_type;

    // Expects an empty index: the pools are appended to, and a second run would list each buff
    // twice.
    void InitData(const StoneConfigVO& table);
};

// The stones of heroes, and the jades that are put into them. Levels count from 1, except in what a skill
// slot costs and scores.
class StoneConfigManager : public tolvi::ManifestData<StoneConfigManager, StoneConfigVO, StoneIndex> {
  public:
    const StoneConfigVO& GetStoneConfigVO() const { return Data(); }

    const RowIndex<int32_t, Stone>& GetHeroStoneDict() const { return Lookup().hero_stone_dict; }
    const Stone* TryGetStoneVOByHeroId(int32_t hero_id) const {
        return Find(Lookup().hero_stone_dict, hero_id);
    }
    // Takes the stone's own id, not the hero's; the two are both plain integers and easily mixed
    // up.
    const Stone* TryGetStoneVOById(int32_t id) const { return Data().stone.Find(id); }
    // The level only becomes a place among the cells of this stone: level 3 reads the third one.
    // The cells must therefore stand in level order without gaps.
    const StoneCell* GetStoneCellByLevel(int32_t id, int32_t level) const {
        return ItemAt(FindAll(Lookup().store_cell_dict, id), level - 1);
    }
    // Level 1 is row 0; the level field of the row is not compared.
    const StoneLevel* GetStoneLevelVO(int32_t level) const { return RowAt(Data().level, level - 1); }
    // Reads the level from the last row, so the rows must rise by level.
    int32_t GetStoneLevelMax() const { return FieldOf(LastRow(Data().level), &StoneLevel::level); }
    const tolvi::Rows<StoneItemExp>& GetStoneItemExps() const { return Data().item_exp; }
    // If an item has several rows, the first one decides.
    int32_t GetItemExp(int32_t item_id) const {
        return FieldOf(FirstWhere(Data().item_exp, &StoneItemExp::item_id, item_id), &StoneItemExp::exp);
    }

    const StoneSkill* TryGetStoneSkill(int32_t skill_id) const { return Data().skill.Find(skill_id); }
    // Goes by place within the rows of the skill, as GetStoneCellByLevel does.
    // GetStoneSkillLevelMax relies on the same order.
    const StoneSkillLevel* GetStoneSkillLevelVO(int32_t skill_id, int32_t level) const {
        return ItemAt(FindAll(Lookup().stone_skill_level, skill_id), level - 1);
    }
    // -1 when there is no such skill.
    int32_t GetStoneSkillLevelMax(int32_t skill_id) const;
    // The level is the row number without a shift: level 0 reads the first row and level 1 the
    // second. Subtracting 1 as for GetStoneLevelVO would give the wrong row.
    int32_t GetStoneLevelUpCostNum(int32_t level) const {
        return FieldOf(RowAt(Data().default_skill_level, level), &StoneDefaultSkillLevel::cost_fire_num);
    }
    // Uses the same rows as GetStoneLevelUpCostNum and counts levels from 0 in the same way.
    int32_t GetStoneSkillScore(int32_t level) const {
        return FieldOf(RowAt(Data().default_skill_level, level), &StoneDefaultSkillLevel::score);
    }
    // The index is the place of the slot in GetExtraSkillSlot, from 0.
    int32_t GetExtraSkillSlotNeedFireNum(int32_t index) const {
        return FieldOf(RowAt(Data().extra_skill_slot, index), &StoneExtraSkillSlot::need_fire_num);
    }
    const tolvi::Rows<StoneExtraSkillSlot>& GetExtraSkillSlot() const { return Data().extra_skill_slot; }
    int32_t GetExtraSkillScore() const { return Data().extra_skill_score; }

    const StoneJade* TryGetStoneJadeVO(int32_t id) const { return Data().jade.Find(id); }
    // The keys of the jade table, each of which can be given to TryGetStoneJadeVO.
    const std::vector<int32_t>& GetJadeList() const { return Data().jade.Keys(); }
    const StoneJadeSkill* TryGetJadeSkillVO(int32_t skill_id) const {
        return Data().jade_skill.Find(skill_id);
    }
    const std::vector<int32_t>& GetJadeSkillList() const { return Data().jade_skill.Keys(); }
    const StoneJadeFire* TryGetJadeFire(int32_t id) const { return Data().jade_fire.Find(id); }
    // Lends the nested lists of the table without copying them, so the result must not outlive the
    // table.
    const std::vector<std::vector<int32_t>>& GetJadeShape(int32_t shape_type) const {
        return FieldOf(Data().jade_shape.Find(shape_type), &StoneJadeShape::shape);
    }
    const std::vector<int32_t>& GetShapeList() const { return Data().jade_shape.Keys(); }
    // What a jade of this type looks like in this shape.
    const StoneJadeShapeType* TryGetShapeTypeVO(int32_t shape_type, int32_t type) const;

    const StoneJadeFixedBuffPool* TryGetBuffVO(int32_t buff_id) const {
        return Data().jade_fixed_buff_pool.Find(buff_id);
    }
    const std::vector<int32_t>& GetBuffIdList() const { return Data().jade_fixed_buff_pool.Keys(); }
    // Holds ids, not rows; pass each to TryGetBuffVO to get the buff.
    const std::vector<int32_t>& GetPoolBuffList(int32_t pool_id) const {
        return FindAll(Lookup().buff_pool_dict, pool_id);
    }
    const StoneJadeBuffType* TryGetJadeBuffType(int32_t buff_type) const {
        return Data().jade_buff_type.Find(buff_type);
    }
    const StoneBuffRequirement* TryGetStoneBuffRequirement(int32_t trigger_id) const {
        return Data().buff_requirement.Find(trigger_id);
    }
    const tolvi::RowMap<int32_t, StoneBuffRequirement>& GetStoneBuffRequirementDict() const {
        return Data().buff_requirement;
    }
    // Scores have a table of their own beside the requirements, though both go by the trigger id,
    // so a trigger may have one and lack the other.
    int32_t GetTriggerScore(int32_t trigger_id) const {
        return FieldOf(Data().buff_point.Find(trigger_id), &StoneBuffPoint::score);
    }

    // What can be done with jades, by their quality, and what it costs.
    const StoneJadeQualityCompose* TryGetJadeQualityCompose(int32_t quality) const {
        // Each use of a quality has its own table, so a quality found here may still be missing
        // for recasting, decomposing or the cost of buffs. Check each result by itself.
        return Data().jade_quality_compose.Find(quality);
    }
    const StoneJadeQualityRecast* TryGetJadeQualityRecast(int32_t quality) const {
        return Data().jade_quality_recast.Find(quality);
    }
    const StoneJadeQualityDecompose* TryGetJadeQualityDeCompose(int32_t quality) const {
        return Data().jade_quality_decompose.Find(quality);
    }
    const StoneJadeBuffQualityCost* TryGetJadeBuffQualityCost(int32_t quality) const {
        return Data().jade_buff_quality_cost.Find(quality);
    }
    int32_t GetExtraBuffQualityBase() const { return Data().extra_buff_quality_base; }
    const tolvi::Rows<ItemRewardConfigVO>& GetTransformCostItems() const {
        return Data().transform_cost_items;
    }
    // Resetting is priced in two lists, items and resources, and the full cost takes both.
    // Unsealing is split in the same way.
    const tolvi::Rows<ItemRewardConfigVO>& GetResetCostItems() const { return Data().reset_cost_items; }
    const tolvi::Rows<ResourceCountVO>& GetResetCostResources() const { return Data().reset_cost_resources; }
    // One number for the whole table, not a lookup by quality like those above.
    int32_t GetJadeUnsealQuality() const { return Data().jade_unseal_quality; }
    const tolvi::Rows<ResourceCountVO>& GetUnsealCostResources() const {
        return Data().unseal_cost_resources;
    }
    const tolvi::Rows<ItemRewardConfigVO>& GetUnsealCostItems() const { return Data().unseal_cost_items; }
};

}  // namespace game
