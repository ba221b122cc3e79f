/*
 * Holds the guild lookups that take more than one step: the lines for red packets by type, the
 * skill tree that unlocks a skill, and the reward for a place in the war. InitData groups the ids
 * of the lines, and the getters go from type and index to an id, then to the row.
 */
#include "config/managers/lobby/guild_config_manager.h"

#include <algorithm>

namespace game {

void GuildIndex::InitData(const GuildConfigVO& table) {
    for (const GuildRedPackDialogueVO& line : table.dialogue) {
        // A line of a type without a list is left out.
        if (std::vector<int32_t>* ids = dialogue_ids.Find(line.type)) ids->push_back(line.id);
    }
}

const GuildSkillTree* GuildConfigManager::GetGuildSkillTreeBySkillId(std::string_view skill_id) const {
    return FirstWhere(Data().guild_skill_tree, [&](const GuildSkillTree& tree) {
        const std::vector<std::string>& skills = tree.unlock_skill;
        return std::find(skills.begin(), skills.end(), skill_id) != skills.end();
    });
}

int32_t GuildConfigManager::GetRedPackDialogueNum(int32_t type) const {
    const std::vector<int32_t>* ids = Lookup().dialogue_ids.Find(type);
    return ids ? static_cast<int32_t>(ids->size()) : -1;
}

int32_t GuildConfigManager::GetRedPackDialogueID(int32_t type, int32_t index) const {
    const std::vector<int32_t>& ids = FindAll(Lookup().dialogue_ids, type);
    // The sign is tested before the cast, since a negative index would turn into a huge size_t.
    return index >= 0 && static_cast<size_t>(index) < ids.size() ? ids[static_cast<size_t>(index)] : -1;
}

const GuildRedPackDialogueVO* GuildConfigManager::GetRedPackDialogueByIndex(int32_t type,
                                                                            int32_t index) const {
    const int32_t id = GetRedPackDialogueID(type, index);
    return id < 0 ? nullptr : GetRedPackDialogueByID(id);
}

const GuildWarRankRewardVO* GuildConfigManager::GetRankReward(const GuildConfigVO& table, int32_t phase,
                                                              int32_t place) {
    const GuildWarRankRewardVO* reward = nullptr;
    for (const GuildWarRankRewardVO& row : table.guild_war_rank) {
        // A later match replaces an earlier one, so the rows of a phase must stand in rising order
        // of rank. With ranks 1, 2 and 4, place 3 gets the row of 2 and place 9 that of 4.
        if (row.stage == phase && row.rank <= place) reward = &row;
    }
    return reward;
}

}  // namespace game

INSTANCE(game::GuildConfigManager)
