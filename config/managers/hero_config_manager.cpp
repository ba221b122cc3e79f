#include "config/managers/hero_config_manager.h"

#include <algorithm>

namespace game {

void HeroIndex::Build(const HeroConfigVO& table) {
    skin = UniqueBy(table.skin_list, &SkinDataVO::skin_id);
    for (const auto& [skin_id, row] : skin) hero_dict[row->hero_config_id].push_back(skin_id);
    ForEachRow(table.fetters, [&](const FettersDataVO& bond) { fetters_index[bond.index] = bond.id; });
    ForEachRow(table.alliance_message, [&](const AllianceMessage& message) {
        for (const int32_t hero_id : message.hero_alliance) {
            HeroAllianceTree& tree = alliance_dict[hero_id];
            tree.hero_id = hero_id;
            tree.message_list.push_back(message.id);
        }
    });
    skin_buff_dict = GroupBy(table.skin_buff, &SkinBuffVO::skin_id);
}

const SkinDataVO* HeroConfigManager::GetSkinData(int32_t skin_id) const {
    return OrMissing(Find(Lookup().skin, skin_id), "没有这个皮肤 ============== ", skin_id);
}

const HeroDataVO* HeroConfigManager::GetHeroData(int32_t skin_id) const {
    const SkinDataVO* skin = GetSkinData(skin_id);
    if (!skin) return nullptr;
    return OrMissing(Data().hero.Find(skin->hero_config_id), "GetHeroData error", skin->hero_config_id);
}

const std::vector<int32_t>& HeroConfigManager::GetSkinsByHeroID(int32_t skin_id) const {
    static const std::vector<int32_t> none;
    const SkinDataVO* skin = GetSkinData(skin_id);
    return skin ? FindAll(Lookup().hero_dict, skin->hero_config_id) : none;
}

std::vector<int32_t> HeroConfigManager::GetShowSkins(int32_t hero_config_id) const {
    std::vector<int32_t> skins = GetSkinsByHeroID(hero_config_id);
    std::erase_if(skins, [&](int32_t skin_id) {
        const HeroDataVO* hero = GetHeroData(skin_id);
        return !hero || hero->is_show_card != 1;
    });
    return skins;
}

int32_t HeroConfigManager::GetShowSkin(int32_t hero_config_id, int32_t index) const {
    const std::vector<int32_t> skins = GetShowSkins(hero_config_id);
    return index >= 0 && static_cast<size_t>(index) < skins.size() ? skins[static_cast<size_t>(index)] : 0;
}

const FettersDataVO* HeroConfigManager::GetFettersData(std::string_view id) const {
    return OrMissing(Data().fetters.Find(id), "no bond ", id);
}

const FettersDataVO* HeroConfigManager::GetFettersDataVOByIndex(int32_t index) const {
    const Table& now = Now();
    const std::string* id = now.index.fetters_index.Find(index);
    return id ? now.data.fetters.Find(*id) : nullptr;
}

const SkillDataVO* HeroConfigManager::GetSkillDataVOByID(std::string_view id) const {
    return OrMissing(Data().skill.Find(id), "error   !!!!", id);
}

const PlayerSkillConfigVO* HeroConfigManager::GetPlayerSkillVOByItemID(int32_t item_id) const {
    return FirstWhere(Data().player_skill,
                      [&](const PlayerSkillConfigVO& skill) { return skill.item_id == item_id; });
}

const PlayerSkillLvUpVO* HeroConfigManager::GetPlayerSkillLvUpVO(int32_t id, int32_t level,
                                                                 bool is_break) const {
    const PlayerSkillConfigVO* skill = GetPlayerSkillVOByID(id);
    const PlayerSkillLvInfo* info =
        skill && level >= 0 ? skill->lv_info.Find(static_cast<size_t>(level)) : nullptr;
    const PlayerSkillLvUpVO* step = info ? (is_break ? info->lv_break : info->lvup).Find(0) : nullptr;
    return OrMissing(step, "player skill ", id, " has no level ", level);
}

int32_t HeroConfigManager::GetSpecialHeroBattleId(int32_t hero_id) const {
    const SpecialHeroVO* special = Data().special_hero.Find(hero_id);
    return special ? special->hero_special_id : hero_id;
}

bool HeroConfigManager::IsSpecialHero(int32_t hero_id) const {
    const std::vector<int32_t>& heroes = Data().special_heroes;
    return std::find(heroes.begin(), heroes.end(), hero_id) != heroes.end();
}

int32_t HeroConfigManager::GetCardTaskId(int32_t skin_id) const {
    const RedSkinTask* task = Data().red_skin_task.Find(skin_id);
    return task ? task->task_id : -1;
}

const UnlockTaskVO* HeroConfigManager::GetUnlockTaskVOBySkinId(int32_t skin_id) const {
    return GetUnlockTaskVO(GetCardTaskId(skin_id));
}

}  // namespace game
