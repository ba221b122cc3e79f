#include "ui/tips/item_info_tips_ui.h"

#include <algorithm>

#include "config/managers/heroes/hero_config_manager.h"
#include "ui/canvases/hall_screens.h"
#include "ui/rewards/reward_events.h"
#include "ui/tips/hand_book_equip_ui.h"
#include "ui/tips/hero_tips_ui.h"
#include "ui/tips/item_tip_rows.h"

namespace game {

FIELDS(ItemInfoTipsUI, outside_button, item, name_text, num_text, label_icon, btn_close,
       In(scroll, desc_text, showcase, prop_items, iumpInfoUI), subPropTipsUI);
FIELDS(SubPropTipsUI, item, name_text, num_text, label_icon, btn_close,
       In(scroll, desc_text, showcase, prop_items, iumpInfoUI));

void OpenItemTip(const ItemAnyInfo& info) {
    if (info.item_type == ITEM_TYPE::map_skin_small && EVENT_DEFINE::OPEN_MAPSKIN_VIDEO.IsHeard()) {
        EVENT_DEFINE::OPEN_MAPSKIN_VIDEO.Raise(info.item_id);
    } else if (info.item_type == ITEM_TYPE::hero) {
        if (!HeroConfigManager::Instance().GetHeroData(info.item_id)) return;
        HallScreens::OpenAnywhere<HeroTipsUI>([skin = info.item_id](HeroTipsUI& tip) { tip.OpenMax(skin); });
    } else if (info.item_type == ITEM_TYPE::equip_formula) {
        const int32_t level = info.data.empty() ? 0 : std::max(0, static_cast<int32_t>(info.data[0]));
        HallScreens::OpenAnywhere<HandBookEquipFormulaInfoUI>(
            [id = info.item_id, level](HandBookEquipFormulaInfoUI& tip) { tip.Open(id, level); });
    } else if (TellOf(info)) {
        HallScreens::OpenAnywhere<ItemInfoTipsUI>([info](ItemInfoTipsUI& tip) { tip.Open(info); });
    }
}

void ItemInfoTipsUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&ItemInfoTipsUI::Close>(this));
    Listen(outside_button, Bind<&ItemInfoTipsUI::Close>(this));
}

void ItemInfoTipsUI::Open(const ItemAnyInfo& info) {
    const bool is_prop = info.item_type == ITEM_TYPE::prop;
    if (Object().Active() && shows_prop_ && is_prop) return subPropTipsUI->Open(info);
    subPropTipsUI.SetActive(false);
    Object().SetActive(true);
    shows_prop_ = is_prop;
    Show(info);
}

void SubPropTipsUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&SubPropTipsUI::Close>(this));
}

void SubPropTipsUI::Open(const ItemAnyInfo& prop) {
    Object().SetActive(true);
    Show(prop);
    prop_items.SetActive(false);  // a bag within a bag isn't opened
}

}  // namespace game
