#include "ui/rewards/currency_item.h"

#include "app/stores/belongings/backpack.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/reward_look.h"
#include "config/managers/items/item_config_manager.h"
#include "engine/assets/placeholder.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/rewards/resource_icon.h"
#include "ui/tips/item_info_tips_ui.h"

namespace game {

FIELDS(CurrencyItem, raw_icon, count_text, btn_click);

using engine::Concat;

namespace {

std::string CountText(int64_t count, bool is_simple) {
    return is_simple ? GameUtils::GetSimpleValue(count) : GameUtils::GetFullValue(count);
}

std::string CostText(int64_t owned, int64_t cost, bool is_show_possess, bool is_simple = false) {
    const std::string text = CountText(cost, is_simple);
    return is_show_possess ? Concat(CountText(owned, is_simple), '/', text) : text;
}

}  // namespace

void CurrencyItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_click, Bind<&CurrencyItem::OnClick>(this));
}

void CurrencyItem::Show(const ItemAnyInfo& info) {
    item_info_ = info;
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
    count_text->SetColor(engine::look::text);
}

bool CurrencyItem::ShowCost(const ItemAnyInfo& info, int64_t owned, const std::string& text) {
    Show(info);
    const bool is_enough = owned >= info.item_count;
    count_text->SetValue(text);
    count_text->SetColor(is_enough ? engine::look::text : engine::look::bad);
    return is_enough;
}

bool CurrencyItem::SetCostData(int32_t type, int64_t cost) {
    const int64_t owned = Store<Backpack>().GetResourceNum(type);
    return ShowCost(ItemAnyInfo::OfResource(type, cost), owned, CostText(owned, cost, true, true));
}
bool CurrencyItem::SetCostDataWithOut(int32_t type, int64_t cost, bool is_show_possess) {
    const int64_t owned = Store<Backpack>().GetResourceNum(type);
    return ShowCost(ItemAnyInfo::OfResource(type, cost), owned, CostText(owned, cost, is_show_possess));
}
bool CurrencyItem::SetCostItemData(int32_t item_id, int64_t cost, bool is_show_possess) {
    const int64_t owned = Store<Backpack>().GetItemNumByConfigyID(item_id);
    return ShowCost(ItemAnyInfo::OfItem(item_id, cost), owned, CostText(owned, cost, is_show_possess));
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
    SetReward(type, Store<Backpack>().GetResourceNum(type), is_simple);
}

void CurrencyItem::SetHasItemData(int32_t item_id) {
    const int64_t owned = Store<Backpack>().GetItemNumByConfigyID(item_id);
    Show(ItemAnyInfo::OfItem(item_id, owned));
    count_text->SetValue(CountText(owned, false));
}

void CurrencyItem::SetReward(int32_t type, int64_t count, bool is_simple) {
    Show(ItemAnyInfo::OfResource(type, count));
    count_text->SetValue(CountText(count, is_simple));
}

void CurrencyItem::OnClick() {
    OpenItemTip(item_info_);
}

}  // namespace game
