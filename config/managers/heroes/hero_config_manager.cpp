#include "config/managers/heroes/hero_config_manager.h"

namespace game {

void HeroIndex::InitData(const HeroConfigVO& table) {
    skin = UniqueBy(table.skin_list, &SkinDataVO::skin_id);
    for (const auto& [skin_id, row] : skin) hero_dict[row->hero_config_id].push_back(skin_id);
    for (const auto& [id, bond] : table.fetters) {
        fetters_index[bond.index] = bond.id;
    }
    for (const auto& [id, message] : table.alliance_message) {
        for (const int32_t hero_id : message.hero_alliance) {
            HeroAllianceTree& tree = alliance_dict[hero_id];
            tree.hero_id = hero_id;
            tree.message_list.push_back(message.id);
        }
    }
    skin_buff_dict = GroupBy(table.skin_buff, &SkinBuffVO::skin_id);
}

const SkinDataVO* HeroConfigManager::GetSkinData(int32_t skin_id) const {
    return OrMissing(Find(Lookup().skin, skin_id), "没有这个皮肤 ============== ", skin_id);
}

bool HeroConfigManager::HasHero(int32_t skin_id) const {
    const SkinDataVO* skin = Find(Lookup().skin, skin_id);
    return skin && Data().hero.Find(skin->hero_config_id);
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
    return ItemAt(GetShowSkins(hero_config_id), index);
}

const FettersDataVO* HeroConfigManager::GetFettersData(std::string_view id) const {
    return Required(Data().fetters, id);
}

const FettersDataVO* HeroConfigManager::GetFettersDataVOByIndex(int32_t index) const {
    const Table& now = Now();
    const std::string* id = now.index.fetters_index.Find(index);
    return id ? now.data.fetters.Find(*id) : nullptr;
}

const SkillDataVO* HeroConfigManager::GetSkillDataVOByID(std::string_view id) const {
    // So a hero without a skill calls it.
    if (id == "empty") return nullptr;
    return OrMissing(Data().skill.Find(id), "error   !!!!", id);
}

const PlayerSkillConfigVO* HeroConfigManager::GetPlayerSkillVOByItemID(int32_t item_id) const {
    return FirstWhere(Data().player_skill, &PlayerSkillConfigVO::item_id, item_id);
}

const PlayerSkillLvUpVO* HeroConfigManager::GetPlayerSkillLvUpVO(int32_t id, int32_t level,
                                                                 bool is_break) const {
    const PlayerSkillConfigVO* skill = GetPlayerSkillVOByID(id);
    const PlayerSkillLvInfo* info = RowAt(FieldOf(skill, &PlayerSkillConfigVO::lv_info), level);
    const PlayerSkillLvUpVO* step =
        RowAt(FieldOf(info, is_break ? &PlayerSkillLvInfo::lv_break : &PlayerSkillLvInfo::lvup), 0);
    return OrMissing(step, "player skill ", id, " has no level ", level);
}

int32_t HeroConfigManager::GetSpecialHeroBattleId(int32_t hero_id) const {
    return FieldOr(Data().special_hero.Find(hero_id), &SpecialHeroVO::hero_special_id, hero_id);
}

int32_t HeroConfigManager::GetCardTaskId(int32_t skin_id) const {
    return FieldOr(Data().red_skin_task.Find(skin_id), &RedSkinTask::task_id, -1);
}

const UnlockTaskVO* HeroConfigManager::GetUnlockTaskVOBySkinId(int32_t skin_id) const {
    return GetUnlockTaskVO(GetCardTaskId(skin_id));
}

}  // namespace game

INSTANCE(game::HeroConfigManager)
