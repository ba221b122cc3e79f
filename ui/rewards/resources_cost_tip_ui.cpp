#include "ui/rewards/resources_cost_tip_ui.h"

#include "app/stores/belongings/backpack.h"
#include "app/stores/belongings/item_any_info.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "config/records/shared.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/payment/vip_shop_ui.h"

namespace game {

namespace {

void Ask(const std::string& text, const engine::Callback<void()>& confirm,
         const engine::Callback<void()>& cancel) {
    const MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance();
    if (!hall) return;
    hall->confirmUI->ShowConfirm(text, confirm, TextOf("SYSTEM_TIPS_1"), cancel);
}

}  // namespace

void ResourcesCostTipUI::ShowTips(const ResourceCountVO& cost, const Action& confirm, const Action& cancel) {
    const auto missing = [type = cost.type, count = cost.count] {
        return count - Store<Backpack>().GetResourceNum(type);
    };
    const std::string rest = GameUtils::GetFullValue(missing());
    Ask(
        TextOf("SYSTEM_TIPS_538", {GameUtils::GetFullValue(cost.count), rest, rest}),
        [missing, confirm, cancel] {
            constexpr auto premium = static_cast<int32_t>(UserResourcesType::gou_yu);
            if (Store<Backpack>().GetResourceNum(premium) < missing()) return ShowEnoughTips(cancel);
            if (confirm) confirm();
        },
        cancel);
}

void ResourcesCostTipUI::ShowEnoughTips(const Action& cancel) {
    Ask(TextOf("SYSTEM_TIPS_537"), &VipShopUI::OpenHere, cancel);
}

}  // namespace game
