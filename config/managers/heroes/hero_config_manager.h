#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/heroes.h"

namespace game {

// The alliance messages that name a hero.
struct HeroAllianceTree {
    int32_t hero_id = 0;
    std::vector<std::string> message_list;
};

struct HeroIndex {
    RowIndex<int32_t, SkinDataVO> skin;
    tolvi::OrderedMap<int32_t, std::vector<int32_t>> hero_dict;  // skins by hero config id
    tolvi::OrderedMap<int32_t, std::string> fetters_index;       // bond ids by index
    tolvi::OrderedMap<int32_t, HeroAllianceTree> alliance_dict;
    RowGroups<int32_t, SkinBuffVO> skin_buff_dict;  // by skin id

    void InitData(const HeroConfigVO& table);
};

// Heroes have three ids. A skin id names one look, and is what players, shops and battles call a hero. A hero
// config id names the record with costs and attack data, which all its skins share; its first skin has the
// same number, so a hero config id may stand where a skin id is asked for. An original id is shared by the
// variants of a character.
class HeroConfigManager : public tolvi::ManifestData<HeroConfigManager, HeroConfigVO, HeroIndex> {
  public:
    const tolvi::RowMap<int32_t, HeroDataVO>& GetHeroDict() const { return Data().hero; }
    const RowIndex<int32_t, SkinDataVO>& GetSkinDict() const { return Lookup().skin; }
    const tolvi::OrderedMap<int32_t, std::string>& GetFetters() const { return Lookup().fetters_index; }
    const tolvi::RowMap<std::string, SkillDataVO>& GetSkillDict() const { return Data().skill; }
    const tolvi::RowMap<std::string, BulletConfigVO>& GetAllBulletData() const { return Data().bullet; }
    const tolvi::RowMap<int32_t, PlayerSkillConfigVO>& GetPlayerSkillVOS() const {
        return Data().player_skill;
    }
    const std::vector<int32_t>& GetBanSpecialHeros() const { return Data().special_heroes; }
    int32_t GetSkillWakeCost() const { return Data().playerskill_evolution_exp; }

    // Whether there is such a skin, and its hero. For ids that others name: what is missing isn't logged.
    bool HasHero(int32_t skin_id) const;
    // Lookups answer null when there is no such row.
    const SkinDataVO* GetSkinData(int32_t skin_id) const;
    const HeroDataVO* GetHeroData(int32_t skin_id) const;
    const std::vector<int32_t>& GetSkinsByHeroID(int32_t skin_id) const;
    // The skins that a player gets to see.
    std::vector<int32_t> GetShowSkins(int32_t hero_config_id) const;
    // 0 past the end.
    int32_t GetShowSkin(int32_t hero_config_id, int32_t index) const;

    const FettersDataVO* GetFettersData(std::string_view id) const;
    const FettersDataVO* GetFettersDataVOByIndex(int32_t index) const;
    const SkillDataVO* GetSkillDataVOByID(std::string_view id) const;
    const BulletConfigVO* GetBulletDataByID(std::string_view id) const { return Data().bullet.Find(id); }
    const SkillDamageDataVO* GetSkillDamageData(std::string_view id) const {
        return Data().skill_damage_map.Find(id);
    }
    const PlayerSkillConfigVO* GetPlayerSkillVOByID(int32_t id) const { return Data().player_skill.Find(id); }
    const PlayerSkillConfigVO* GetPlayerSkillVOByItemID(int32_t item_id) const;
    const PlayerSkillLvUpVO* GetPlayerSkillLvUpVO(int32_t id, int32_t level, bool is_break) const;
    const HeroAllianceTree* GetHeroAllianceById(int32_t id) const { return Lookup().alliance_dict.Find(id); }
    const tolvi::RowMap<std::string, AllianceMessage>& GetAllianceMessages() const {
        return Data().alliance_message;
    }
    const AllianceMessage* GetAllianceMessage(std::string_view id) const {
        return Data().alliance_message.Find(id);
    }

    // What the battle calls the hero; most are called by their own id.
    int32_t GetSpecialHeroBattleId(int32_t hero_id) const;
    bool IsSpecialHero(int32_t hero_id) const { return Has(Data().special_heroes, hero_id); }
    // -1 without one.
    int32_t GetCardTaskId(int32_t skin_id) const;
    const UnlockTaskVO* GetUnlockTaskVO(int32_t task_id) const { return Data().unlock_task.Find(task_id); }
    const UnlockTaskVO* GetUnlockTaskVOBySkinId(int32_t skin_id) const;

    const HeroColorTransformate* TryGetHeroColorTransformate(int32_t hero_id) const {
        return Data().color_transformate.Find(hero_id);
    }
    const SkinAccessVO* TryGetSkinAccess(int32_t skin_id) const { return Data().skin_access.Find(skin_id); }
    const SkinBuffVO* TryGetSkinBuff(int32_t buff_id) const { return Data().skin_buff.Find(buff_id); }
    const std::vector<const SkinBuffVO*>& TryGetHeroSkinBuffList(int32_t skin_id) const {
        return FindAll(Lookup().skin_buff_dict, skin_id);
    }
    const TriggerTypeInfo* TryGetTriggerTypeInfo(int32_t type) const {
        return Data().trigger_type_info.Find(type);
    }
    const SkinVideoVO* TryGetSkinVideoVO(int32_t skin_id) const { return Data().skin_video.Find(skin_id); }
};

}  // namespace game
