#include "app/stores/tower/tower_db_manager.h"

#include <algorithm>
#include <utility>

#include "config/managers/heroes/hero_utils.h"
#include "config/managers/levels/tower_config_manager.h"
#include "config/managers/lookup.h"

namespace game {

namespace {

// Of each kind. What a server says beyond that would only take memory: each one is an entry, and an event.
constexpr int32_t most_of_an_equip = 999;

}  // namespace

// ---- the current node

void TowerCurrentEvent::UpdateEvent(const S2C_TowerCurrentEvent& event) {
    event_type = event.event_type;
    passed = event.passed;
    if (IsBattle()) battle_event = event.battle_event;
    if (HasOptions()) options_event = event.options_event;
    if (Type() == TowerLevelType::shop) shop_event = event.shop_event;
    if (Type() == TowerLevelType::gamble) gamble_event = event.gamble_event;
}

const S2C_TowerBattleEvent* TowerCurrentEvent::Battle() const {
    if (passed) return nullptr;
    if (IsBattle()) return &battle_event;
    return HasOptions() && options_event.battle_event.battle_id != 0 ? &options_event.battle_event : nullptr;
}

// ---- the climb

void TowerInfo::UpdateInfo(const S2C_TowerInfo& info, bool team) {
    is_team = team;
    UpdateBuffs(info.buffs);
    UpdateInitRecruit(info.init_recruit_ids);
    UpdateAllStepEvent(info.all_step_events);
    UpdateStartBuffs(info.start_buffs);
    UpdateHeroSubstitutionTimes(info.hero_substitution_times);
    UpdateChooseHeros(info.choosed_heroes, true);
    UpdateOwnedHeros(info.owned_heroes);
    UpdateStepChooseHistory(info.step_choose_history);
    UpdateCollect(info.collections);
    UpdateRecruitLabelToTimes(info.recruit_label_to_times);
    UpdateEquips(info.equips);
    UpdateBattleArray(info.battle_array);
    current_event.UpdateEvent(info.current_event);
    exp = info.exp;
    difficulty = info.difficulty;
    chapter_level = info.chapter_level;
    chapter = info.chapter;
    hp = info.hp;
    soul = info.soul;
    gold = info.gold;
    level = info.level;
    start_sign = info.start_sign;
}

void TowerInfo::Clear() {
    for (auto* list :
         {&buffs, &init_recruit_ids, &start_buffs, &battle_array, &collects, &equipment_backpack})
        list->clear();
    all_step_events.Clear();
    step_choose_history.Clear();
    recruit_label_to_times.Clear();
    choosed_heroes.Clear();
    owned_heroes.Clear();
    equips.Clear();
}

void TowerInfo::UpdateChooseHeros(const tolvi::OrderedMap<int32_t, S2C_TowerHeroInfo>& heroes,
                                  bool is_clear) {
    if (is_clear) choosed_heroes.Clear();
    for (const auto& [id, hero] : heroes) choosed_heroes[id] = TowerHeroInfo(id, hero);
}

void TowerInfo::UpdateOwnedHeros(const tolvi::OrderedMap<int32_t, S2C_TowerOwnedHeroInfo>& heroes) {
    owned_heroes.Clear();
    for (const auto& [id, hero] : heroes) owned_heroes[id] = TowerOwnedHeroInfo(hero);
}

void TowerInfo::UpdateCollect(const std::vector<S2C_TowerCollectionInfo>& collections) {
    collects.clear();
    for (const S2C_TowerCollectionInfo& collection : collections)
        collects.push_back(collection.collection_id);
}

void TowerInfo::UpdateEquips(const tolvi::OrderedMap<int32_t, int32_t>& counts) {
    equips.Clear();
    equipment_backpack.clear();
    for (const auto& [id, count] : counts) {
        const int32_t held = equips[id] = std::clamp(count, 0, most_of_an_equip);
        equipment_backpack.insert(equipment_backpack.end(), static_cast<size_t>(held), id);
    }
}

void TowerInfo::UpdateEquipWear(const S2C_TowerEquipsSync& equipment) {
    UpdateEquips(equipment.equips);
    UpdateChooseHeros(equipment.choosed_heroes);
}

void TowerInfo::UpdateTowerResource(const S2C_TowerResources& resources) {
    exp = resources.exp;
    hp = resources.hp;
    soul = resources.soul;
    gold = resources.gold;
    level = resources.level;
    CheckEquipChange(resources.equips);
    CheckCollectChange(resources.collections);
    UpdateCollect(resources.collections);
    UpdateRecruitLabelToTimes(resources.recruit_lable_to_times);
    UpdateChooseHeros(resources.choosed_heroes);
    UpdateEquips(resources.equips);
    EVENT_DEFINE::TOWER_REFRESH_RESOURCE.Raise();
}

void TowerInfo::CheckResourceChange(const S2C_TowerResources& resources) const {
    const struct {
        TowerResourceType type;
        int32_t held, now;
    } rows[] = {
        {TowerResourceType::gold, gold, resources.gold},
        {TowerResourceType::soul, soul, resources.soul},
        {TowerResourceType::hp, hp, resources.hp},
    };
    for (const auto& row : rows) {
        if (row.held != row.now)
            AddItem(TowerItemType::resource, static_cast<int32_t>(row.type), row.now - row.held);
    }
}

void TowerInfo::CheckEquipChange(const tolvi::OrderedMap<int32_t, int32_t>& counts) const {
    for (const auto& [id, count] : counts) {
        const int32_t* held = equips.Find(id);
        const int32_t now = std::min(count, most_of_an_equip);
        for (int32_t more = held ? *held : 0; more < now; ++more) AddItem(TowerItemType::equip, id, 0);
    }
}

void TowerInfo::CheckCollectChange(const std::vector<S2C_TowerCollectionInfo>& collections) const {
    for (const S2C_TowerCollectionInfo& collection : collections) {
        const int32_t id = collection.collection_id;
        if (std::find(collects.begin(), collects.end(), id) == collects.end())
            EVENT_DEFINE::TOWER_COLLECT_REWARD_TIP.Raise({TowerItemType::collect, id, 0});
    }
}

void TowerInfo::AddItem(TowerItemType type, int32_t id, int32_t count) {
    EVENT_DEFINE::TOWER_ITEM_CHANGE_TIP.Raise({type, id, count});
}

void TowerInfo::UpdatePath(const S2C_TowerChoosePathResult& path) {
    UpdateStepChooseHistory(path.step_choose_history);
    current_event.UpdateEvent(path.current_event);
    UpdateNextChapterStateEvent(path.chapter, path.next_step_events);
    chapter = path.chapter;
    chapter_level = path.chapter_level;
}

void TowerInfo::UpdateNextStepEvent(const tolvi::OrderedMap<int32_t, int32_t>& events) {
    if (all_step_events.Has(chapter)) UpdateNextChapterStateEvent(chapter, events);
}

void TowerInfo::UpdateNextChapterStateEvent(int32_t of_chapter,
                                            const tolvi::OrderedMap<int32_t, int32_t>& events) {
    S2C_TowerChapterAllStepEvents& known = all_step_events[of_chapter];
    for (const auto& [node, type] : events) known.chapter_all_step_events[node] = type;
}

void TowerInfo::UpdateRecruit(const S2C_RecruitResult& result) {
    gold = result.gold;
    UpdateRecruitLabelToTimes(result.recruit_lable_to_times);
    UpdateChooseHeros(result.choosed_heroes);
    UpdateBattleArray(result.battle_array);
    EVENT_DEFINE::TOWER_REFRESH_RESOURCE.Raise();
}

void TowerInfo::UpdateSubstitution(const S2C_TowerHeroSubstitution& result) {
    UpdateHeroSubstitutionTimes(result.hero_substitution_times);
    UpdateChooseHeros(result.choosed_heroes, true);
    UpdateBattleArray(result.battle_array);
}

void TowerInfo::UpdateOptions(const S2C_TowerOptionsEventResult& result) {
    current_event.options_event = result.options_event;
    CheckResourceChange(result.resources);
    UpdateTowerResource(result.resources);
    UpdateBattleArray(result.battle_array);
}

void TowerInfo::UpdateGamble(const S2C_GambleResult& result) {
    current_event.gamble_event.current_index = result.current_index;
    CheckResourceChange(result.resources);
    UpdateTowerResource(result.resources);
}

const tolvi::OrderedMap<int32_t, int32_t>& TowerInfo::GetAllStepEvent(int32_t of_chapter) const {
    static const tolvi::OrderedMap<int32_t, int32_t> none;
    const S2C_TowerChapterAllStepEvents* known = all_step_events.Find(of_chapter);
    return known ? known->chapter_all_step_events : none;
}

const std::vector<int32_t>& TowerInfo::GetStepChooseHistory(int32_t of_chapter) const {
    static const std::vector<int32_t> none;
    const S2C_IntArrHolder* known = step_choose_history.Find(of_chapter);
    return known ? known->int_arr : none;
}

TowerOwnedHeroInfo TowerInfo::GetOwnedHeroInfo(int32_t hero) const {
    const TowerOwnedHeroInfo* known = owned_heroes.Find(hero);
    return known ? *known : GetInitHeroInfo(hero);
}

TowerOwnedHeroInfo TowerInfo::GetInitHeroInfo(int32_t hero) {
    return TowerOwnedHeroInfo(S2C_TowerOwnedHeroInfo{.id = hero});
}

int32_t TowerInfo::GetHeroLevel(int32_t hero) const {
    const TowerOwnedHeroInfo* known = owned_heroes.Find(hero);
    return known ? known->level : 0;
}

const TowerHeroSoulInfoItem* TowerInfo::GetHeroSoulInfo(int32_t hero, int32_t slot) const {
    const TowerOwnedHeroInfo* known = owned_heroes.Find(hero);
    return known ? known->soulInfo.hero_soul_item_dict.Find(slot) : nullptr;
}

bool TowerInfo::GetHeroSoulInfo(int32_t hero, TowerHeroSoulInfo& soul) const {
    const TowerOwnedHeroInfo* known = owned_heroes.Find(hero);
    if (known) soul = known->soulInfo;
    return known != nullptr;
}

const TowerHeroAccessoryWearInfo* TowerInfo::GetHeroAccessoryWearInfo(int32_t skin) const {
    const TowerOwnedHeroInfo* known = owned_heroes.Find(HeroUtils::GetHeroConfigId(skin));
    return known ? &known->accessoryInfo : nullptr;
}

bool TowerInfo::CanPay(TowerResourceType resource, int32_t amount) const {
    switch (resource) {
        case TowerResourceType::gold:
            return gold >= amount;
        case TowerResourceType::soul:
            return soul >= amount;
        case TowerResourceType::hp:
            return hp > amount;
        default:
            return true;
    }
}

int32_t TowerInfo::GetCollectShopBuyDiscount() const {
    constexpr int32_t shop_buy_discount = 4;
    int32_t discount = 0;
    for (const int32_t id : collects) {
        const TowerCollectionsVO* collection = TowerConfigManager::Instance().GetCollectConfig(id);
        if (collection && collection->addition_type == shop_buy_discount && !collection->args.empty())
            discount += collection->args[0];
    }
    return discount;
}

// ---- all of it

void TowerDBManager::UpdateTowerInfo(const S2C_TowerInfo& info) {
    team_archive_index = -1;
    towerInfo.UpdateInfo(info, false);
    challengeResultInfo.is_result = false;
}

void TowerDBManager::UpdateTeamTowerInfo(const S2C_TeamTowerInfo& info) {
    team_archive_index = info.archive_index;
    archive_id = info.archive_id;
    teammate_id = info.teammate_id;
    towerInfo.UpdateInfo(info.tower_info, true);
    teammateInfo = info.teammate_progress;
    teammate_image = info.teammate_image;
    challengeResultInfo.is_result = false;
}

void TowerDBManager::ForgetClimb() {
    team_archive_index = alone;
    towerInfo = {};
}

bool HasClimb(const S2C_TeamChallengeInfo& place) {
    enum Mate { none = 0, left = 2 };
    return place.teammate_state != none && place.teammate_state != left;
}

void TowerDBManager::UpdateChallengeInfo(const S2C_TowerChallengeInfo& info) {
    has_single_progress = info.has_single_progress;
    coin = info.coin;
    score = info.score;
    rotate_buff_id = info.rotate_buff_id;
    UpdateTowerShopBought(info.bought_goods_id_to_times);
    received_score_rewards_ids = info.received_score_rewards_ids;
    UpdateTowerUnlockDifficultys(info.unlock_difficultys);
}

void TowerDBManager::UpdateBought(const S2C_BoughtGoodsResult& result) {
    coin = result.coin;
    UpdateTowerShopBought(result.bought_goods_id_to_times);
}

void TowerDBManager::TakeBattleRewards(const S2C_TowerBattleRewards& rewards) {
    towerInfo.is_team = rewards.archive_index != -1;
    team_archive_index = rewards.archive_index;
    towerInfo.gold = rewards.gold;
    towerInfo.soul = rewards.soul;
    towerInfo.hp = rewards.current_hp;
    towerInfo.exp = rewards.current_exp;
    towerInfo.level = rewards.current_level;
    towerInfo.UpdateBuffs(rewards.buffs);
    towerInfo.UpdateChooseHeros(rewards.choosed_heroes, true);
    towerInfo.UpdateCollect(rewards.collections);
    towerInfo.UpdateBattleArray(rewards.battle_array);
    towerInfo.UpdateEquips(rewards.equips);
    towerInfo.UpdateOwnedHeros(rewards.owned_heroes);
}

}  // namespace game
