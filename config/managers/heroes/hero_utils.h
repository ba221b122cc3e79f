#pragma once

#include <cstdint>

#include "config/managers/heroes/hero_config_manager.h"

// From the skin ids that everybody calls heroes by to their other ids (hero_config_manager.h). All answer 0
// or false for an unknown skin.
namespace game::HeroUtils {

inline int32_t GetHeroConfigId(int32_t skin_id) {
    return FieldOf(HeroConfigManager::Instance().GetSkinData(skin_id), &SkinDataVO::hero_config_id);
}
inline int32_t GetHeroOriginalId(int32_t skin_id) {
    return FieldOf(HeroConfigManager::Instance().GetSkinData(skin_id), &SkinDataVO::hero_original_id);
}
inline int32_t ColourOf(int32_t skin_id) {
    return FieldOf(HeroConfigManager::Instance().GetHeroData(skin_id), &HeroDataVO::colour);
}
inline bool IsSameHero(int32_t skin_id, int32_t other_skin_id) {
    const int32_t hero = GetHeroOriginalId(skin_id);
    return hero != 0 && hero == GetHeroOriginalId(other_skin_id);
}
// Another look than the one that the hero comes with.
inline bool IsSkinHero(int32_t skin_id) {
    const SkinDataVO* skin = HeroConfigManager::Instance().GetSkinData(skin_id);
    return skin && skin->hero_config_id != skin_id;
}
// Whether this card merges with heroes of this index; -1 is an empty place.
inline bool HeroCanLevelUp(int32_t hero_index, int32_t skin_id) {
    if (skin_id == -1) return false;
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(skin_id);
    return hero && hero->index == hero_index;
}
inline bool HasSameHeroInBattle(int32_t hero_original_id, int32_t skin_id) {
    const SkinDataVO* skin = HeroConfigManager::Instance().GetSkinData(skin_id);
    return skin && skin->hero_original_id == hero_original_id;
}

}  // namespace game::HeroUtils
