/*
 * Looks up a player's heroes in two places: gve_hero_map holds what is known of them outside the
 * field, by hero id, and heroInBattleSMID lists those on the field, whose objects come from
 * BasicHeroManager. An smid without an object is skipped, so sums and searches go on with the
 * others.
 */
#include <algorithm>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/players/hero_info_vo.h"
#include "battle/players/player_in_game_vo.h"
#include "config/managers/heroes/hero_utils.h"

// The heroes that a player has, and those on the field.
namespace game {

using engine::Shared;

namespace {

Shared<BasicHero> HeroOf(int32_t smid) {
    return BasicHeroManager::Instance().GetHero(smid);
}

}  // namespace

// Looks up by the original id, where GetHeroInfoVO uses the config id. Level, quality and current
// skin build on this one and have their own fallback for null.
std::shared_ptr<const HeroInfoVO> PlayerInGameVO::FindGrownHero(int32_t skin_id) const {
    // The local holds on to the map while `hero` points into it.
    const auto heroes = gve_hero_map.Get();
    const auto* hero = heroes->Find(HeroUtils::GetHeroOriginalId(skin_id));
    return hero ? *hero : nullptr;
}

std::shared_ptr<const HeroInfoVO> PlayerInGameVO::GetHeroInfoVO(int32_t skin_id) const {
    const auto heroes = gve_hero_map.Get();
    const auto* hero = heroes->Find(HeroUtils::GetHeroConfigId(skin_id));
    return hero ? *hero : nullptr;
}

int32_t PlayerInGameVO::GetHeroLevel(int32_t skin_id) const {
    const auto hero = FindGrownHero(skin_id);
    return hero ? hero->level : 0;
}

int32_t PlayerInGameVO::GetHeroQuality(int32_t skin_id) const {
    const auto hero = FindGrownHero(skin_id);
    return hero ? hero->quality : 0;
}

void PlayerInGameVO::RemoveHeroInBattleDitaiIndex(int32_t ditai_index, int32_t hero_smid) {
    const tolvi::Cell<int32_t>* hero = heroInBattleDitaiIndex.TryGetRefValue(ditai_index);
    // Frees the place only if this hero still holds it. If hero 12 has taken place 5, a late call
    // for hero 9 must not remove 12.
    if (hero && *hero == hero_smid) heroInBattleDitaiIndex.TryRemove(ditai_index);
}

// Returns the first match in the order of the list, or -1.
int32_t PlayerInGameVO::GetHeroSmidInBattle(int32_t skin_id) const {
    for (const int32_t smid : heroInBattleSMID.GetReadOnlyArray()) {
        const Shared<BasicHero> hero = HeroOf(smid);
        if (hero && HeroUtils::HasSameHeroInBattle(hero->hero_original_id, skin_id)) return smid;
    }
    return -1;
}

int32_t PlayerInGameVO::power() const {
    int32_t sum = 0;
    for (const int32_t smid : heroInBattleSMID.GetReadOnlyArray()) {
        if (const Shared<BasicHero> hero = HeroOf(smid)) sum += hero->GetPower();
    }
    return sum;
}

int32_t PlayerInGameVO::equipment_count() const {
    int32_t count = 0;
    for (const int32_t smid : heroInBattleSMID.GetReadOnlyArray()) {
        if (const Shared<BasicHero> hero = HeroOf(smid)) count += hero->equipment_backpack.Count();
    }
    return count;
}

// Falls back to the original id for a hero that the player has no entry for.
int32_t PlayerInGameVO::GetCurrentHeroIDBySkinID(int32_t skin_id) const {
    const auto hero = FindGrownHero(skin_id);
    return hero ? hero->skin_id : HeroUtils::GetHeroOriginalId(skin_id);
}

// -1 means that the lineup names no place for this hero.
int32_t PlayerInGameVO::GetTargetDitaiIndex(int32_t skin_id) const {
    return FieldOr(lineup_hero_info_map.Find(HeroUtils::GetHeroOriginalId(skin_id)),
                   &D2D_LineHeroInfo::position, -1);
}

bool PlayerInGameVO::HasFetterByIndex(int32_t index) const {
    // Kept in a local so that begin and end belong to the same list.
    const auto ready = all_ready_fetter_list.Get();
    return std::any_of(ready->begin(), ready->end(), [&](const std::string& id) {
        const FettersDataVO* bond = HeroConfigManager::Instance().GetFettersData(id);
        return bond && bond->index == index;
    });
}

}  // namespace game
