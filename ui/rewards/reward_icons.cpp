#include "ui/rewards/reward_icons.h"

#include "app/services/red_dot_manager.h"
#include "net/messages/shared_records.h"
#include "ui/base/ui_utils.h"
#include "ui/rewards/reward_events.h"

namespace game {

FIELDS(RewardIcons, is_show_item_effect, show_reward_animation, is_show_name, is_color_name,
       In(reward_parent, reward_template));
FIELDS(RewardGridIcons, mailRewardBasicGridAdapter);

namespace {

using AnyInfos = std::vector<ItemAnyInfo>;

void Arrange(AnyInfos& list) {
    RewardLists::ListMapSkinToMapSkinSmall(list);
    RewardLists::SortRewards(list);
}

// Marks the rewards as new on the pages that show what the player has.
void TellNew(const AnyInfos& list) {
    for (const ItemAnyInfo& info : list) {
        if (info.item_type == ITEM_TYPE::pet_equip) RedDotManager::SetHasNewPetItemReddot(true);
        if (info.item_type == ITEM_TYPE::pet) RedDotManager::SetHasNewPetSkinReddot(true);
        EVENT_DEFINE::RECEIVE_NEW_ITEM.Raise();
    }
}

}  // namespace

void RewardIcons::SetData(AnyInfos list) {
    Arrange(list);
    if (mailRewardBasicGridAdapter) {
        Count = static_cast<int32_t>(list.size());
        StartRoutine(FillGrid(std::move(list)));
    } else {
        SetRewardList(list, Extra::No);
        TellNew(list);
    }
}

void RewardIcons::SetListed(AnyInfos list) {
    RewardLists::ListMapSkinToMapSkinSmall(list);
    SetRewardList(list, Extra::No);
}

void RewardIcons::SetDataExtra(const S2C_UserReward& reward) {
    AnyInfos list = RewardLists::GetAnyInfoList_Offline(reward);
    if (list.empty()) return;
    Arrange(list);
    SetRewardList(list, Extra::Yes);
    TellNew(list);
}

void RewardIcons::SetRewardList(const AnyInfos& list, Extra extra) {
    constexpr float pause = 0.2f;  // seconds, also before the first one
    if (!reward_template) return;  // some layouts have no place for rewards
    HideAll();
    Count = static_cast<int32_t>(list.size());
    for (size_t i = 0; i < list.size(); ++i) {
        RewardItem& item = TakeCell(i);
        item.SetData(list[i]);
        if (list[i].item_count == 0) item.HideNum();  // only the kind is known; a price of 0 would be free
        item.SetExtra(extra == Extra::Yes);
        item.ShowName(is_show_name);
        if (is_color_name && list[i].item_type != ITEM_TYPE::hero)
            item.SetNameColor(UIUtils::GetColorByItemAnyInfo(list[i]));
        item.root_gob.SetActive(!show_reward_animation);
        if (show_reward_animation)
            item.CallLater(pause * static_cast<float>(i + 1), Bind<&RewardItem::DelayShow>(&item));
        if (is_show_item_effect) item.ShowEffect();
    }
}

engine::Routine RewardIcons::FillGrid(AnyInfos list) {
    co_await engine::EndOfFrame();
    mailRewardBasicGridAdapter->SetData(list);
    TellNew(list);
    co_await engine::EndOfFrame();
    if (!list.empty()) mailRewardBasicGridAdapter->ScrollTo(0);
}

void RewardIcons::HideAll() {
    for (const Widget<RewardItem>& item : item_list) {
        item.SetActive(false);
        item->CancelCalls();
    }
}

RewardItem& RewardIcons::TakeCell(size_t index) {
    if (index == item_list.size()) item_list.emplace_back(reward_template.Copy(reward_parent.Get()));
    item_list[index].SetActive(true);
    item_list[index]->item_button.SetActive(true);
    return *item_list[index];
}

}  // namespace game
