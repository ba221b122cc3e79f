#include "app/text/reward_lists.h"

#include <algorithm>
#include <set>

#include "app/text/reward_look.h"
#include "app/text/text_of.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/items/item_config_manager.h"
#include "config/managers/lookup.h"
#include "config/records/campaign.h"
#include "config/records/shared.h"
#include "net/messages/mail_records.h"
#include "net/messages/pvp_records.h"
#include "net/messages/shared_records.h"

namespace game {

namespace {

using AnyInfos = RewardLists::AnyInfos;
using Resources = std::vector<S2C_UserResourcesVO>;
using Items = std::vector<S2C_ItemReward>;

void Add(AnyInfos& list, const Resources& resources, const Items& items) {
    for (const auto& resource : resources)
        list.push_back(ItemAnyInfo::OfResource(resource.type, resource.count));
    for (const auto& item : items) list.push_back(ItemAnyInfo::OfItem(item.id, item.count));
}

// Tells which heroes are new.
void Add(AnyInfos& list, const Resources& resources, const Items& items,
         const std::vector<int32_t>& new_heroes) {
    const auto begin = static_cast<ptrdiff_t>(list.size() + resources.size());
    Add(list, resources, items);
    std::for_each(list.begin() + begin, list.end(), [&](ItemAnyInfo& item) {
        const bool is_new = item.item_type == ITEM_TYPE::hero &&
                            std::find(new_heroes.begin(), new_heroes.end(), item.item_id) != new_heroes.end();
        item.data = {is_new};
    });
}

}  // namespace

AnyInfos RewardLists::GetAnyInfoList(const tolvi::Rows<ResourceCountVO>& resources,
                                     const tolvi::Rows<ItemRewardConfigVO>& items) {
    AnyInfos list;
    for (const ResourceCountVO& resource : resources) {
        list.push_back(ItemAnyInfo::OfResource(resource.type, resource.count));
    }
    for (const ItemRewardConfigVO& item : items) {
        list.push_back(ItemAnyInfo::OfItem(item.id, item.count));
    }
    return list;
}

AnyInfos RewardLists::GetAnyInfoList(const tolvi::Rows<ResourceCountVO>& resources,
                                     const std::vector<int32_t>& item_ids) {
    AnyInfos list = GetAnyInfoList(resources, tolvi::Rows<ItemRewardConfigVO>());
    for (const int32_t id : item_ids) list.push_back(ItemAnyInfo::OfItem(id, 0));
    return list;
}

AnyInfos RewardLists::GetAnyInfoList(const Resources& resources, const Items& items) {
    AnyInfos list;
    Add(list, resources, items);
    return list;
}

AnyInfos RewardLists::GetAnyInfoList(const S2C_PvpLevelReward& reward) {
    return GetAnyInfoList(reward.resources, reward.item_rewards);
}

AnyInfos RewardLists::GetAnyInfoList(const S2C_MailVO& mail) {
    AnyInfos list = GetAnyInfoList(mail.resources, mail.item_rewards);
    for (ItemAnyInfo& info : list) info.data = {-1, mail.state};
    return list;
}

AnyInfos RewardLists::GetAnyInfoList(const S2C_UserReward& reward) {
    AnyInfos list;
    Add(list, reward.resources, reward.items, reward.new_heroes);
    return list;
}

AnyInfos RewardLists::GetAnyInfoList_Offline(const S2C_UserReward& reward) {
    AnyInfos list;
    Add(list, reward.offline_resource, reward.offline_item, reward.new_heroes);
    return list;
}

AnyInfos RewardLists::GetFinalDamageAwardAnyInfoList(const S2C_UserReward& reward, int32_t& first_count) {
    AnyInfos list;
    Add(list, reward.first_damage_resource, reward.first_damage_item, reward.new_heroes);
    first_count = static_cast<int32_t>(list.size());
    Add(list, reward.damage_resource, reward.damage_item, reward.new_heroes);
    const std::string first = TextOf("FINAL_DAMAGE_FIRST");
    const std::string usual = TextOf("FINAL_DAMAGE_USUAL");
    for (size_t i = 0; i < list.size(); ++i) {
        list[i].is_first_damage = i < static_cast<size_t>(first_count);
        list[i].title_name = list[i].is_first_damage ? first : usual;
    }
    return list;
}

AnyInfos RewardLists::GetFinalDamageUIAwardAnyInfoList(const FinalDamageRewardInfo& reward, bool is_first) {
    AnyInfos list = is_first ? GetAnyInfoList(reward.first_resource_rewards, reward.first_item_rewards)
                             : GetAnyInfoList(reward.resource_rewards, reward.item_rewards);
    for (ItemAnyInfo& info : list) {
        if (info.item_type != ITEM_TYPE::resource) info.data = {false};
    }
    return list;
}

void RewardLists::ListMapSkinToMapSkinSmall(AnyInfos& list) {
    for (ItemAnyInfo& info : list) {
        if (info.item_type == ITEM_TYPE::map_skin) info.item_type = ITEM_TYPE::map_skin_small;
    }
}

void RewardLists::ListClearRepeat(AnyInfos& list) {
    ListMapSkinToMapSkinSmall(list);
    std::erase_if(list, [](const ItemAnyInfo& info) { return info.item_type == ITEM_TYPE::pet_equip_pool; });
    std::set<int32_t> seen;
    AnyInfos kept;
    for (auto info = list.rbegin(); info != list.rend(); ++info) {
        if (seen.insert(info->item_id).second) kept.push_back(std::move(*info));
    }
    list.assign(std::make_move_iterator(kept.rbegin()), std::make_move_iterator(kept.rend()));
}

int32_t RewardLists::GetSortWeight(const ItemAnyInfo& info) {
    switch (info.item_type) {
        case ITEM_TYPE::hero:
            return 5;
        case ITEM_TYPE::chip:
            return 4;
        case ITEM_TYPE::resource:
            return 3;
        case ITEM_TYPE::pet_equip:
        case ITEM_TYPE::hero_equip:
            return 2;
        default:
            return 1;
    }
}

void RewardLists::SortRewards(AnyInfos& list) {
    const auto place_of = [](const ItemAnyInfo& info) {
        constexpr int64_t group = 1'000'000;
        const int64_t weight = GetSortWeight(info);
        return (weight == 1 ? static_cast<int64_t>(info.item_type) : -weight) * group +
               info.item_id % 10'000 + RewardLook::GetItemQualitySortNum(info, -100'000, 10'000);
    };
    std::stable_sort(list.begin(), list.end(),
                     [&](const ItemAnyInfo& a, const ItemAnyInfo& b) { return place_of(a) < place_of(b); });
}

bool RewardLists::IsShowProbability(const ItemAnyInfo& info) {
    if (info.item_type != ITEM_TYPE::prop) return false;
    const auto& use =
        FieldOf(ItemConfigManager::Instance().GetItemInfoByID(info.item_id), &ItemInfo::knapsack_use);
    return !use.empty() && (use[0] == 16 || use[0] == 25);
}

bool RewardLists::ComposeFetter(std::string_view fetter_id) {
    const std::set<int32_t>& heroes = BattleUserDBManager::Instance().userDB.season_heroes;
    const auto& needed =
        FieldOf(HeroConfigManager::Instance().GetFettersData(fetter_id), &FettersDataVO::hero_compose);
    return std::all_of(needed.begin(), needed.end(), [&](int32_t hero) { return heroes.contains(hero); });
}

}  // namespace game
