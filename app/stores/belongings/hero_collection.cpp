/*
 * Keeps the player's heroes, their skins and their souls as the server reports them, and answers
 * questions about them. A hero package replaces the previous one, and comparing the two tells
 * which heroes are new; events go out only once the new state is stored. Souls can also be updated
 * by hero or by slot. Lookups first turn a skin id into the id that the hero is stored under,
 * unless they expect that id already. The totals run over the season's heroes and count those the
 * player owns.
 */
#include "app/stores/belongings/hero_collection.h"

#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/new_heroes.h"
#include "app/stores/lookups.h"
#include "app/stores/settings.h"
#include "app/stores/user_db_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/levels/level_campaign_config_managers.h"

namespace game {

void HeroSoulInfoItem::SetInfo(const S2C_HeroSoulInfoItem& item) {
    unlock = item.unlock;
    lock_info = item.lock_info;
    soul_buff_list = VectorOf<HeroSoulBuffInfo>(item.buffs);
}

void HeroSoulInfo::UpdateSoulInfo(const S2C_HeroSoulInfo& info) {
    // The whole map is replaced, so a slot that the message leaves out is gone afterwards.
    hero_soul_item_dict = MapOf<HeroSoulInfoItem>(info.pos_map);
    slot_unlock = info.slot_unlock;
}
void HeroSoulInfo::UpdateSoulInfoItem(int32_t slot, const S2C_HeroSoulInfoItem& item) {
    if (HeroSoulInfoItem* present = hero_soul_item_dict.Find(slot)) present->SetInfo(item);
}

void NewHeroStateInfo::UpdateNewHeroStateInfo(const S2C_NewHeroState& state) {
    // The map is filled entry by entry, so heroes from the last message would stay without this.
    // The lists below are assigned whole and need no clearing.
    next_hero_dict.Clear();
    for (const S2C_NewHeroStateItem& hero : state.next_heroes) next_hero_dict[hero.hero_id] = hero.time;
    activity_hero_list = state.activity_heroes;
    ordinary_hero_list = state.ordinary_heroes;
    up_hero_list = state.up_heroes;
    super_hero_list = state.super_heroes;
    shop_hero_list = state.shop_heroes;
    new_player_hero_list = SettingList(SYSTEMCONFIG_ID::HERO_JUMP_NEW_PLAYER);
}
bool NewHeroStateInfo::IsShowHero(int32_t hero_id) const {
    for (const auto* list : {&activity_hero_list, &ordinary_hero_list, &up_hero_list, &super_hero_list,
                             &new_player_hero_list, &shop_hero_list}) {
        if (Has(*list, hero_id)) return true;
    }
    return next_hero_dict.Has(hero_id);
}

void HeroCollection::UpdateGvePackageHero(const S2C_GveHeroesPackage& package) {
    constexpr int32_t best_colour = 3;
    const HeroConfigManager& config = HeroConfigManager::Instance();
    // The old package is kept until the loop is done, as only a comparison with it shows which
    // heroes are new.
    const auto known = std::exchange(gve_card_package, MapOf<GveHeroInfo>(package.gve_card_package));
    gve_card_num_map.Clear();
    std::vector<int32_t> heroes_to_show;
    for (const auto& [id, hero] : package.gve_card_package) {
        gve_card_num_map.Add(id, hero.hero_card_num);
        const GveHeroInfo* before = known.Find(id);
        // On the first sync every hero passes as already there, so the login announces none.
        // Later, a hero that was only on trial counts as new once it is owned: a count going from
        // 3 to -1 adds it to NewHeroes.
        const bool was_there = is_first_sync_hero || (before && before->IsOwned());
        if (!was_there && gve_card_package.At(id).IsOwned()) Store<NewHeroes>().Add(id);
        // This skips only the video part below, so it must stay behind the check for new heroes.
        if (FieldOf(config.GetHeroData(id), &HeroDataVO::colour) != best_colour) continue;
        // Heroes are added on the first sync too, or the next message would take them for new
        // ones. Ownership isn't asked for: a trial hero enters the list as well, and its video
        // won't come again when the player gets it.
        const bool is_new = gve_red_card_list.Add(id);
        if (is_new && !is_first_sync_hero && config.TryGetSkinVideoVO(id)) heroes_to_show.push_back(id);
    }
    gve_card_skin_list = package.hero_have_skin_ids;
    hero_exp_pool = package.exp_pool;
    gve_crown_exp = package.gve_crown_exp;
    gve_crown_level = package.gve_crown_level;
    box_index = package.box_index;
    box_cd_index = package.box_cd_index;
    box_clear_left_time_today = package.box_clear_today;
    box_exp = package.box_exp;
    box_open_time_map = package.box_draw_map;
    gacha_today = package.gacha_today;
    // The loop above reads this flag for each hero, so it may only change after it.
    is_first_sync_hero = false;

    // Raised after all fields are set, so that a listener reading the store doesn't find a mix of
    // old and new values.
    for (const int32_t id : heroes_to_show) EVENT_DEFINE::SHOW_HERO_VIDEO_TIPS.Raise(id);
    if (UserDBManager::Instance().IsSendMainTutorialEvent()) {
        EVENT_DEFINE::ON_MAINTUTORIAL_HERO_EVENT.Raise();
    }
    EVENT_DEFINE::ITEM_REFRESHUI.Raise();
}

void HeroCollection::UpdateSeasonHeroes(const S2C_PvpSeasonHero& season) {
    // The set drops repeated ids; otherwise SumOfSeason would count a hero twice and GetGveHeroNum
    // would be too high.
    tolvi::OrderedSet<int32_t> heroes;
    for (const int32_t id : season.heroes) heroes.Add(id);
    all_hero_list = heroes.Items();
}

void HeroCollection::UpdateHeroSoul(const S2C_HeroSoul& souls) {
    hero_soul_dict = MapOf<HeroSoulInfo>(souls.soul_map);
    is_hero_soul_unlock = souls.is_unlock;
}
void HeroCollection::UpdateHeroSoulInfo(int32_t hero_id, const S2C_HeroSoulInfo& info) {
    // Creates the entry if the hero has none yet, whereas UpdateHeroSoulItem passes over heroes
    // and slots that aren't known.
    hero_soul_dict[hero_id].UpdateSoulInfo(info);
}
void HeroCollection::UpdateHeroSoulItem(int32_t hero_id, int32_t slot, const S2C_HeroSoulInfoItem& item) {
    if (HeroSoulInfo* soul = hero_soul_dict.Find(hero_id)) soul->UpdateSoulInfoItem(slot, item);
}
void HeroCollection::UpdateHeroSoulByHeroId(const S2C_HeroSoulRefine& refined) {
    // Both the hero and the slot are created if they are missing.
    hero_soul_dict[refined.hero_id].hero_soul_item_dict[refined.slot].SetInfo(refined.pos);
}

int32_t HeroCollection::GetHeroCurrentSkin(int32_t hero_skin_id) const {
    return FieldOr(gve_card_package.Find(HeroUtils::GetHeroConfigId(hero_skin_id)),
                   &GveHeroInfo::wear_skin_id, -1);
}
int32_t HeroCollection::WornSkin(int32_t hero) const {
    const int32_t worn = GetHeroCurrentSkin(hero);
    // Covers 0 as well as the -1 that stands for a missing hero; either way the hero itself is
    // shown.
    return worn > 0 ? worn : hero;
}
bool HeroCollection::SkinIsUsed(int32_t hero_skin_id) const {
    return GetHeroCurrentSkin(hero_skin_id) == hero_skin_id;
}
bool HeroCollection::HasSkin(int32_t hero_skin_id) const {
    const GveHeroInfo* hero = gve_card_package.Find(HeroUtils::GetHeroConfigId(hero_skin_id));
    return hero && hero->IsOwned() && hero->have_skin_map.Has(hero_skin_id);
}
bool HeroCollection::HasHeroSkin(int32_t skin_id) const {
    // Asks the server's flat list of skins, so neither the hero's entry nor its ownership matters,
    // unlike in HasSkin.
    return Has(gve_card_skin_list, skin_id);
}

int32_t HeroCollection::GetExpericeHeroCardNum(int32_t hero_id) const {
    // An owned hero gives -1 here, not 0, so callers should test for more than 0 as
    // IsUseExpericeHeroCard does.
    return FieldOf(gve_card_package.Find(hero_id), &GveHeroInfo::count);
}
bool HeroCollection::HasGveSkinHero(int32_t hero_config_id) const {
    // The id is looked up as it stands; HasGveHero is the one that accepts any skin.
    const GveHeroInfo* hero = gve_card_package.Find(hero_config_id);
    return hero && hero->IsOwned();
}
bool HeroCollection::IsUseExpericeHeroCard(int32_t hero_config_id) const {
    return GetExpericeHeroCardNum(hero_config_id) > 0;
}
bool HeroCollection::IsOwnedCard(int32_t hero_id) const {
    // Searches owned_card, a list of its own that the hero package doesn't fill.
    return FindWith(owned_card, &S2C_OwendCardVO::hero_config_id, hero_id) != nullptr;
}
int32_t HeroCollection::GetReadStoryState(int32_t hero_id) const {
    return FieldOr(FindWith(owned_card, &S2C_OwendCardVO::hero_config_id, hero_id),
                   &S2C_OwendCardVO::read_story_state, -1);
}
const HeroSoulInfoItem* HeroCollection::GetHeroSoulInfo(int32_t hero_config_id, int32_t slot) const {
    const HeroSoulInfo* soul = GetHeroSoulInfo(hero_config_id);
    return soul ? soul->hero_soul_item_dict.Find(slot) : nullptr;
}

const GveHeroInfo* HeroCollection::HeroOfSkin(int32_t skin_id) const {
    // The getters below build on this and read a trial hero's values too; HasGveHero is the one
    // that checks ownership.
    return gve_card_package.Find(HeroUtils::GetHeroOriginalId(skin_id));
}
bool HeroCollection::HasGveHero(int32_t skin_id) const {
    const GveHeroInfo* hero = HeroOfSkin(skin_id);
    return hero && hero->IsOwned();
}
int32_t HeroCollection::GetGveHeroCardNum(int32_t skin_id) const {
    return ValueOf(gve_card_num_map, HeroUtils::GetHeroOriginalId(skin_id));
}
int32_t HeroCollection::GetGveHeroCardLevel(int32_t skin_id) const {
    return FieldOf(HeroOfSkin(skin_id), &GveHeroInfo::level);
}
int32_t HeroCollection::GetHeroRealityLevel(int32_t skin_id) const {
    return FieldOf(HeroOfSkin(skin_id), &GveHeroInfo::reality_level);
}
bool HeroCollection::HeroResonance(int32_t skin_id) const {
    return FieldOf(HeroOfSkin(skin_id), &GveHeroInfo::hero_resonance);
}
int64_t HeroCollection::GetHeroCardExp(int32_t skin_id) const {
    return FieldOf(HeroOfSkin(skin_id), &GveHeroInfo::exp);
}
int32_t HeroCollection::GetHeroCardQuality(int32_t skin_id) const {
    return FieldOf(HeroOfSkin(skin_id), &GveHeroInfo::quality);
}
int64_t HeroCollection::GetHeroBattleArrayCount(int32_t skin_id) const {
    return FieldOf(HeroOfSkin(skin_id), &GveHeroInfo::battle_array_count);
}

template <class Value>
int32_t HeroCollection::SumOfSeason(const Value& value) const {
    int32_t sum = 0;
    for (const int32_t id : all_hero_list) {
        // Value is called only for owned heroes, so a trial hero adds nothing, whatever its level
        // or quality.
        if (HasGveHero(id)) sum += value(id);
    }
    return sum;
}
int32_t HeroCollection::GetTotalHeroLevel() const {
    // Levels start at 0, so each hero adds one more than its level: heroes on levels 0 and 4 give
    // 1 + 5 = 6.
    return SumOfSeason([this](int32_t id) { return GetGveHeroCardLevel(id) + 1; });
}
int32_t HeroCollection::GetTotalHeroQuality() const {
    return SumOfSeason([this](int32_t id) { return GetHeroCardQuality(id); });
}
int32_t HeroCollection::GetTotalHeroQualityByColour(int32_t least_colour) const {
    return SumOfSeason(
        [&](int32_t id) { return HeroColour(id) >= least_colour ? GetHeroCardQuality(id) : 0; });
}
int32_t HeroCollection::GetHeroNumByLevel(int32_t colour, int32_t least_level) const {
    return SumOfSeason([&](int32_t id) {
        // The colour must match exactly here, while the level is a minimum. It is compared as
        // stored, without the extra one of GetTotalHeroLevel.
        return HeroColour(id) == colour && GetGveHeroCardLevel(id) >= least_level ? 1 : 0;
    });
}

std::optional<StarMapInfo> HeroCollection::GetStarMapEffectByType(int32_t type) const {
    const int32_t* count = starmap_activate_map.Find(type);
    if (!count) return std::nullopt;
    // The count comes from the server's activations, the effect from the tables under the same
    // type.
    return StarMapInfo{*count, LevelCampaignConfigManager::Instance().GetStarMapTalentEffectVO(type)};
}

}  // namespace game
