#include "ui/rewards/currency_item.h"

#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/belongings/hero_step.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/reward_look.h"
#include "config/managers/items/item_config_manager.h"
#include "engine/assets/placeholder.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/base/number_text.h"
#include "ui/rewards/resource_icon.h"
#include "ui/tips/item_info_tips_ui.h"

namespace game {

FIELDS(CurrencyItem, raw_icon, count_text, btn_click);

namespace {

std::string CountText(int64_t count, bool is_simple) {
    return is_simple ? GameUtils::GetSimpleValue(count) : GameUtils::GetFullValue(count);
}

int64_t Owned(const ItemAnyInfo& info) {
    if (info.item_type == ITEM_TYPE::resource) return Store<Backpack>().GetResourceNum(info.item_id);
    if (info.item_id == HeroStep::experience_item) return Store<HeroCollection>().GetHeroExpPool();
    return Store<Backpack>().GetItemNumByConfigyID(info.item_id);
}

}  // namespace

void CurrencyItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_click, Bind<&CurrencyItem::OnClick>(this));
    for (const auto& changed : {EVENT_DEFINE::REFRESH_USER_INFO, EVENT_DEFINE::REFRESH_USER_CARDBACKPACK,
                                EVENT_DEFINE::REFRESH_USER_GVE_CARDBACKPACK})
        Listen(changed, Bind<&CurrencyItem::TakeNews>(this));
    TakeNews();
}

void CurrencyItem::TakeNews() {
    if (meaning_ != Meaning::Reward) ShowCount();
}

bool CurrencyItem::Show(const ItemAnyInfo& info, Meaning meaning, bool is_simple) {
    item_info_ = info;
    meaning_ = meaning;
    is_simple_ = is_simple;
    if (info.item_type == ITEM_TYPE::resource) {
        ShowResourceIcon(raw_icon, info.item_id);
    } else {
        // Pictures of items have a margin, as they mostly lie in cells: it's cut off, so that they are as
        // large as resources.
        const std::string path = RewardLook::GetIconPath(info);
        SetAddressableRawImage(
            raw_icon, path,
            {.name = engine::PlaceholderFor(path).icon, .color = RewardLook::GetColorByItemAnyInfo(info)});
    }
    return ShowCount();
}

// Returns whether the player has as much.
bool CurrencyItem::ShowCount() {
    const int64_t owned = Owned(item_info_);
    if (meaning_ == Meaning::Owned) item_info_.item_count = owned;
    const bool is_enough = owned >= item_info_.item_count;
    const auto text = [&](bool is_simple) {
        const std::string count = CountText(item_info_.item_count, is_simple);
        return meaning_ == Meaning::PriceOfOwned ? engine::Concat(CountText(owned, is_simple), '/', count)
                                                 : count;
    };
    ShowNumber(count_text, text(is_simple_), text(true));
    count_text->SetColor(is_enough || meaning_ == Meaning::Reward ? engine::look::text : engine::look::bad);
    return is_enough;
}

bool CurrencyItem::SetCostData(int32_t type, int64_t cost) {
    return Show(ItemAnyInfo::OfResource(type, cost), Meaning::PriceOfOwned, true);
}
bool CurrencyItem::SetCostDataWithOut(int32_t type, int64_t cost, bool is_show_possess) {
    return Show(ItemAnyInfo::OfResource(type, cost), is_show_possess ? Meaning::PriceOfOwned : Meaning::Price,
                false);
}
bool CurrencyItem::SetCostItemData(int32_t item_id, int64_t cost, bool is_show_possess) {
    return Show(ItemAnyInfo::OfItem(item_id, cost), is_show_possess ? Meaning::PriceOfOwned : Meaning::Price,
                false);
}

bool CurrencyItem::SetCostData(const ResourceCountVO& cost) {
    return SetCostData(cost.type, cost.count);
}
bool CurrencyItem::SetCostDataWithOut(const ResourceCountVO& cost, bool is_show_possess) {
    return SetCostDataWithOut(cost.type, cost.count, is_show_possess);
}
bool CurrencyItem::SetCostItemData(const ItemRewardConfigVO& cost, bool is_show_possess) {
    return SetCostItemData(cost.id, cost.count, is_show_possess);
}

void CurrencyItem::SetHasData(int32_t type, bool is_simple) {
    Show(ItemAnyInfo::OfResource(type, 0), Meaning::Owned, is_simple);
}
void CurrencyItem::SetHasItemData(int32_t item_id) {
    Show(ItemAnyInfo::OfItem(item_id, 0), Meaning::Owned, false);
}

void CurrencyItem::SetReward(int32_t type, int64_t count, bool is_simple) {
    SetReward(ItemAnyInfo::OfResource(type, count), is_simple);
}
void CurrencyItem::SetReward(const ItemAnyInfo& info, bool is_simple) {
    Show(info, Meaning::Reward, is_simple);
}

void CurrencyItem::OnClick() {
    OpenItemTip(item_info_);
}

}  // namespace game
