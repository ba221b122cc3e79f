#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "app/stores/belongings/item_any_info.h"
#include "base/serialization/row.h"

namespace game {

struct FinalDamageRewardInfo;
struct ItemRewardConfigVO;
struct ResourceCountVO;
struct S2C_ItemReward;
struct S2C_MailVO;
struct S2C_PvpLevelReward;
struct S2C_UserResourcesVO;
struct S2C_UserReward;

// Whatever players can get, as one list: resources first, then items, each in its order.
struct RewardLists {
    using AnyInfos = std::vector<ItemAnyInfo>;

    static AnyInfos GetAnyInfoList(const tolvi::Rows<ResourceCountVO>& resources,
                                   const tolvi::Rows<ItemRewardConfigVO>& items);
    static AnyInfos GetAnyInfoList(const tolvi::Rows<ResourceCountVO>& resources,
                                   const std::vector<int32_t>& item_ids);  // without counts
    static AnyInfos GetAnyInfoList(const std::vector<S2C_UserResourcesVO>& resources,
                                   const std::vector<S2C_ItemReward>& items);
    static AnyInfos GetAnyInfoList(const S2C_PvpLevelReward& reward);
    // Data: -1 and the state of the mail.
    static AnyInfos GetAnyInfoList(const S2C_MailVO& mail);

    // The data of an item is 1 for a hero that the player did not have, else 0.
    static AnyInfos GetAnyInfoList(const S2C_UserReward& reward);
    static AnyInfos GetAnyInfoList_Offline(const S2C_UserReward& reward);
    // With titles; the first ones are for the first damage.
    static AnyInfos GetFinalDamageAwardAnyInfoList(const S2C_UserReward& reward, int32_t& first_count);
    static AnyInfos GetFinalDamageUIAwardAnyInfoList(const FinalDamageRewardInfo& reward, bool is_first);

    static ITEM_TYPE GetItemType(int32_t item_id) { return static_cast<ITEM_TYPE>(item_id / 100000); }
    // Among rewards map skins show small.
    static void ListMapSkinToMapSkinSmall(AnyInfos& list);
    // The same, and every id only once: its last entry stays. Without pools of equipment.
    static void ListClearRepeat(AnyInfos& list);
    // What weighs more stands before the others.
    static int32_t GetSortWeight(const ItemAnyInfo& info);
    // In which all rewards are shown: heroes, what they are made of, resources, equipment, the rest by kind;
    // of one kind the best first.
    static void SortRewards(AnyInfos& list);
    // Whether the odds of what it holds can be looked up.
    static bool IsShowProbability(const ItemAnyInfo& info);
    // Whether the player brings all heroes of a bond into this battle.
    static bool ComposeFetter(std::string_view fetter_id);
};

}  // namespace game
