/*
 * Finds skill rows by string id and the events of skill timelines by their place in a list. A
 * caller that has just a number first asks GetSkillStringIDByIntId, then passes the string on to
 * GetSkillDataConfig or GetSkillPreloadConfig. That step reads the index that SkillIndex fills
 * from the table; the other getters read the table itself. Each kind of event has its own list and
 * row type, so a place is of use only together with its kind.
 */
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/skills.h"

namespace game {

// Needed because skill_map is keyed by string, and finding a number there would take a scan.
struct SkillIndex {
    tolvi::OrderedMap<int32_t, std::string> skill_int_id_map;  // skill ids by int_id, for those that have one

    void InitData(const SkillConfigVO& table);
};

// Lookups answer null when there is no such row.
class SkillConfigManager : public tolvi::ManifestData<SkillConfigManager, SkillConfigVO, SkillIndex> {
  public:
    const SkillConfigDataVO* GetSkillDataConfig(std::string_view skill_id) const {
        return Data().skill_map.Find(skill_id);
    }
    // Points to the string kept in the index, so test it for null before reading it. Asking for -1
    // gives null too, since InitData leaves that number out.
    const std::string* GetSkillStringIDByIntId(int32_t skill_id) const {
        return Lookup().skill_int_id_map.Find(skill_id);
    }
    // The effects to load before the skill is used.
    const SkillEffectPathVO* GetSkillPreloadConfig(std::string_view skill_id) const {
        return Data().skill_effect_prefab_path.Find(skill_id);
    }
    // A skill without a preload row gives an empty list, so a caller can loop over the paths
    // without a test.
    const std::vector<std::string>& GetSkillEffectPath(std::string_view skill_id) const {
        return FieldOf(GetSkillPreloadConfig(skill_id), &SkillEffectPathVO::paths);
    }

    // The events of skill timelines, by their places in the lists.
    const FSkillMakeDamageEventVO* GetMakeDamageVO(int32_t index) const {
        // The place counts within make_damage_list alone. The same number in another list is
        // another event, and a place outside the list gives null.
        return RowAt(Data().make_damage_list, index);
    }
    const FSelectRangeEventVO* GetSelectRangeVO(int32_t index) const {
        return RowAt(Data().select_range_list, index);
    }
    const FSelectTargetEventVO* GetSelectTargetVO(int32_t index) const {
        return RowAt(Data().select_target_list, index);
    }
    const FSkillPlayAnimationEventVO* GetPlayAnimationVO(int32_t index) const {
        return RowAt(Data().play_animation_list, index);
    }
    const FSkillPlayEffectEventVO* GetPlayEffectVO(int32_t index) const {
        return RowAt(Data().play_effect_list, index);
    }
    // Separate from play_effect_list: place 3 here and place 3 in GetPlayEffectVO are rows of
    // different types.
    const FPlayDPEffectEventVO* GetPlayDPEffectVO(int32_t index) const {
        return RowAt(Data().play_dp_effect_list, index);
    }
    const FSummonSoilderEventVO* GetSummonSoilderVO(int32_t index) const {
        // The field name is spelt this way in the table's record, so the spelling has to match it.
        return RowAt(Data().ssummon_oilder_list, index);
    }
    const FSkillMakeBulletEventVO* GetMakeBulletVO(int32_t index) const {
        return RowAt(Data().make_bullet_list, index);
    }
    // Has its own list beside make_damage_list, so places for GetMakeDamageVO don't fit here.
    const FSkillMakePlayerDamageEventVO* GetMakePlayerDamageVO(int32_t index) const {
        return RowAt(Data().make_player_damage_list, index);
    }
    const FSkillAddBuffEventVO* GetAddBuffVO(int32_t index) const {
        return RowAt(Data().add_buff_list, index);
    }
    const FSkillSpellSkillVO* GetSpellSkillVO(int32_t index) const {
        return RowAt(Data().spell_skill_list, index);
    }
    const FSkillDoActionVO* GetDoActionSkillVO(int32_t index) const {
        return RowAt(Data().do_action_list, index);
    }
    const FSkillFUseTriggerEventVO* GetFSkillFUseTriggerEventVO(int32_t index) const {
        return RowAt(Data().use_trigger_list, index);
    }
    const FPlaySoundFXEventVO* GetFPlaySoundFXEventVO(int32_t index) const {
        return RowAt(Data().play_sound_fx_list, index);
    }
    // Reads the effects list, not make_bullet_list, so a place meant for GetMakeBulletVO leads to
    // an unrelated row.
    const FSkillBulletEffectEventVO* GetSkillBulletEffectVO(int32_t index) const {
        return RowAt(Data().bullet_effect_list, index);
    }
};

}  // namespace game
