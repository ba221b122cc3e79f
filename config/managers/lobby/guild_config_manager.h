/*
 * Answers what the guild tables say about levels, costs, skills, shops, red packets, the guild war
 * and fight power. Only questions about red-packet lines by type go through GuildIndex; other
 * getters read the table directly. A number is either a position, a key or a value to compare with
 * a field, and in the last case the first fitting row wins, so the order of rows matters when
 * values repeat. Rows come back as pointers or references that the caller doesn't own.
 */
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/guild.h"
#include "config/records/shared.h"

namespace game {

// The types are fixed by the initialiser and InitData only fills their lists, so a new type needs
// an entry here. Known types without lines count 0, which keeps them apart from unknown ones. Ids
// keep the order of the table.
struct GuildIndex {
    // Ids of the lines that go with red packets, by type: 1 sending, 2 teasing, 3 thanking.
    tolvi::OrderedMap<int32_t, std::vector<int32_t>> dialogue_ids{{1, {}}, {2, {}}, {3, {}}};

    void InitData(const GuildConfigVO& table);
};

// Many a table is asked by position here, be it called a level or an id; each says from where it counts.
class GuildConfigManager : public tolvi::ManifestData<GuildConfigManager, GuildConfigVO, GuildIndex> {
  public:
    const GuildConfigVO& GetGuildConfigVO() const { return Data(); }

    // From 0, where a guild's level counts from 1.
    const GuildInfo* GetGuildInfo(int32_t level) const { return Required(Data().guild_info, level); }
    // With 10 rows, GetGuildInfo takes 0 to 9, while a guild's own level runs from 1 to 10.
    int32_t GetGuildLevelNum() const { return static_cast<int32_t>(Data().guild_info.Count()); }
    const tolvi::Rows<GuildIcon>& GetGuildIconConfigVO() const { return Data().guild_icon; }
    const tolvi::Rows<GuildContribute>& GetGuildContributeConfigVO() const { return Data().guild_contribute; }
    const tolvi::Rows<ResourceCountVO>& GetCreatGuildNeedResource() const { return Data().create_guild_cost; }
    const tolvi::Rows<ResourceCountVO>& GetChangeGuildNameNeedResource() const {
        return Data().change_guild_name_cost;
    }
    const tolvi::Rows<ResourceCountVO>& GetChangeGuildSkillNeedResource() const {
        return Data().change_guild_skill_cost;
    }
    const GuildSkill* GetGuildSkill(std::string_view id) const { return Required(Data().guild_skill, id); }
    const tolvi::Rows<GuildSkillTree>& GetGuildSkillTrees() const { return Data().guild_skill_tree; }
    // Searches the unlock_skill lists tree by tree, so a skill named in two trees belongs to the
    // first.
    const GuildSkillTree* GetGuildSkillTreeBySkillId(std::string_view skill_id) const;
    // The next purchase of more places for members, after so many earlier ones.
    const GuildAdd* GetGuildAddByTime(int32_t time) const { return NearestRow(Data().guild_add, time); }
    // With 4 rows, GetGuildAddByTime has a row of its own for 0 to 3 earlier purchases.
    int32_t GetGuildAddMaxTime() const { return static_cast<int32_t>(Data().guild_add.Count()); }
    const tolvi::Rows<GuildRestrictions>& GetGuildRestriction() const { return Data().guild_restrictions; }
    // From 1.
    const GuildRestrictions* GetGuildRestrictionById(int32_t id) const {
        // Id 1 is row 0.
        return Required(Data().guild_restrictions, id - 1);
    }
    // Nothing is compared but the type: the first row of a type is returned, so the lowest
    // restriction has to stand first in the table.
    const GuildRestrictions* GetGuildRestrictionMin(int32_t type) const {
        return FirstWhere(Data().guild_restrictions, &GuildRestrictions::type, type);
    }
    // Id and level must both fit the same row.
    const GuildShop* GetGuildShopById(int32_t id, int32_t level) const {
        return FirstWhere(Data().guild_shop, &GuildShop::id, id, &GuildShop::level, level);
    }
    const GloryShopVO* GetGuildGloryShopById(int32_t id) const {
        return FirstWhere(Data().glory_shop, &GloryShopVO::id, id);
    }

    // Ids for GetRedPackByID run from 0 to one below this.
    int32_t GetRedPackMaxNum() const { return static_cast<int32_t>(Data().red_packet.Count()); }
    // From 0, as the lines.
    const GuildRedPackVO* GetRedPackByID(int32_t id) const { return Required(Data().red_packet, id); }
    // The id is used as a position, while GuildIndex collects the id fields of the lines. The two
    // agree only as long as each line stands at the position its id names: the line with id 7 must
    // be row 7.
    const GuildRedPackDialogueVO* GetRedPackDialogueByID(int32_t id) const {
        return Required(Data().dialogue, id);
    }
    // -1 for an unknown type.
    int32_t GetRedPackDialogueNum(int32_t type) const;
    // -1 when there is none.
    int32_t GetRedPackDialogueID(int32_t type, int32_t index) const;
    // Index counts from 0 among the lines of the type; null when GetRedPackDialogueID finds none.
    const GuildRedPackDialogueVO* GetRedPackDialogueByIndex(int32_t type, int32_t index) const;

    const GuildWarCityVO* GetCityVO(int32_t id) const { return Required(Data().guild_war_city, id); }
    // Keyed by city id, the same ids that make up a route in GuildWarRoutes.
    const tolvi::RowMap<int32_t, GuildWarCityVO>& GetCityVOAll() const { return Data().guild_war_city; }
    const GuildWarRecordVO* GetRecordVO(int32_t id) const { return Required(Data().guild_war_record, id); }
    const tolvi::Rows<GuildWarRankRewardVO>& GetRankRewards() const { return Data().guild_war_rank; }
    // What a guild's place brings in a phase of the war. The last one that is named serves all behind.
    static const GuildWarRankRewardVO* GetRankReward(const GuildConfigVO& table, int32_t phase,
                                                     int32_t place);
    // The world rewards have tables of their own and are handed out whole; GetRankReward doesn't
    // look at them.
    const tolvi::Rows<GuildWarRankRewardWorldVO>& GetRankWorldRewards() const {
        return Data().guild_war_rank_world;
    }
    const tolvi::Rows<GuildWarRankLeaderWorldVO>& GetRankWorldLeaderRewards() const {
        return Data().guild_war_rank_leader_world;
    }
    // Buffs and prices from 0, targets from 1.
    const GuildWarTeamBuffVO* GetTeamBuffVO(int32_t buff_id) const {
        return Required(Data().guild_war_team_buff, buff_id);
    }
    // Since buff_id is a position, it also fits the rows of GetBuffList.
    const GuildWarBuffVO* GetBuffVO(int32_t buff_id) const {
        return Required(Data().guild_war_buff, buff_id);
    }
    // Asks for exactly this row, unlike GetGuildAddByTime, which settles for the nearest.
    const ResourceCountVO* GetBuffRefreshPrice(int32_t num) const {
        return Required(Data().guild_war_buff_team_refurbish, num);
    }
    const GuildWarTargetVO* GetTaskVO(int32_t task_id) const {
        // Task 1 is row 0.
        return Required(Data().guild_war_target, task_id - 1);
    }
    const tolvi::Rows<GuildWarBuffVO>& GetBuffList() const { return Data().guild_war_buff; }
    const tolvi::Rows<GuildWarBuffBoxVO>& GetBuffBoxList() const { return Data().guild_war_buff_box; }
    // Compared with the id field, so a box may stand anywhere in GetBuffBoxList.
    const GuildWarBuffBoxVO* GetBoxVO(int32_t box_id) const {
        return FirstWhere(Data().guild_war_buff_box, &GuildWarBuffBoxVO::id, box_id);
    }
    const GuildWarGuessVO* GetGuessVO(int32_t guess_id) const {
        return Required(Data().guild_war_guess, guess_id);
    }
    int32_t GetGuessMaxNum() const { return Data().guess_max; }
    const tolvi::Rows<ItemRewardConfigVO>& GetTeamResurrectionCost() const { return Data().team_cost_item; }
    int32_t GetTeamResurrectionNum() const { return Data().team_resurrection_num; }
    // GuildWarRoutes::GetSpeedUpCost charges by the first row alone.
    const tolvi::Rows<ResourceCountVO>& GetTeamSpeedUpCost() const { return Data().team_speed_up; }
    // GuildWarRoutes::GetSpeedUpCost treats this number as the seconds that one payment covers,
    // not as a percentage.
    int32_t GetTeamSpeedUpPercentage() const { return Data().out_percentage; }
    int32_t GetPhysicalStrengthMax() const { return Data().physical_strength_max; }

    // Returns only the rate, so callers needn't handle the row.
    int32_t GetGuildFightPowerFactor(int32_t type) const {
        return FieldOf(Required(Data().fight_power_factor, type), &FightPowerFactorVO::rate);
    }
    // Type and level must both match exactly; a lower level doesn't stand in for a higher one.
    const FightPowerRuneFactorVO* GetGuildFightPowerRuneFactor(int32_t type, int32_t level) const {
        return FirstWhere(Data().fight_power_rune_factor, &FightPowerRuneFactorVO::type, type,
                          &FightPowerRuneFactorVO::level, level);
    }
    // The number must match exactly too: a row for 3 doesn't serve 4.
    const FightPowerTrammelsVO* GetGuildFightTrammels(int32_t quality, int32_t num) const {
        return FirstWhere(Data().fight_power_trammels, &FightPowerTrammelsVO::quality, quality,
                          &FightPowerTrammelsVO::number, num);
    }
    const tolvi::Rows<FightPowerSkillVO>& GetFightPowerSkillVO() const { return Data().fight_power_skill; }
    // A hero may have several rows, so all of them are gathered into a new vector.
    std::vector<const FightPowerSkillVO*> GetFightPowerSkillVOById(int32_t hero_id) const {
        return AllWhere(Data().fight_power_skill, &FightPowerSkillVO::hero_id, hero_id);
    }
};

}  // namespace game
