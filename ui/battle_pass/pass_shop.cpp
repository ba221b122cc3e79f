#include "ui/battle_pass/pass_shop.h"

#include "app/payment/recharge_manager.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/records/shared.h"
#include "engine/core/text.h"
#include "ui/battle_pass/battle_pass_events.h"
#include "ui/battle_pass/passes.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/rewards/resource_icon.h"

namespace game {

FIELDS(PassPrice, res_icon, price_text);
FIELDS(BattlePassShopUI, btn_close, reward_template, senior_note, luxury_note, btn_buy_senior,
       btn_buy_supersenior, senior_price, luxury_price);
FIELDS(BattlePassGoldCrownTipUI, btn_close, tip1des, tip1value, tip2des, tip2value, curgetNum);

void PassPrice::SetProduct(const std::string& product) {
    constexpr int32_t for_resources = 2;
    const VipShopVO* row = ShopConfigManager::Instance().GetVipShopVO(product);
    const ResourceCountVO* price = row && row->type == for_resources ? RowAt(row->need_resource, 0) : nullptr;
    res_icon.SetActive(price != nullptr);
    if (price) ShowResourceIcon(res_icon, price->type);
    price_text->SetValue(price ? GameUtils::GetFullValue(price->count)
                         : row ? TextOf("PRICE_YUAN", {GameUtils::PriceText(row->need_money)})
                               : "");
}

// ---- the shop

void BattlePassShopUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&BattlePassShopUI::Close>(this));
    Listen(btn_buy_senior, Bind<&BattlePassShopUI::BuySenior>(this));
    Listen(btn_buy_supersenior, Bind<&BattlePassShopUI::BuySuperSenior>(this));
    EVENT_DEFINE::BATTLE_PASS_SET_MASK.Raise(true);
}

void BattlePassShopUI::OnHide() {
    BasicUIScreen::OnHide();
    EVENT_DEFINE::BATTLE_PASS_SET_MASK.Raise(false);
}

void BattlePassShopUI::Open() {
    Object().SetActive(true);
    SetData();
}

void BattlePassShopUI::SetData() {
    const BattlePassConfigVO& pass = PassOfSeason();
    RewardLists::AnyInfos at_once =
        GameUtils::GetAnyInfoList(pass.battlepass_resources_reward, pass.battlepass_item_reward);
    GameUtils::ListMapSkinToMapSkinSmall(at_once);
    item_list_.Show(reward_template, at_once, [](RewardItem& item, const ItemAnyInfo& reward) {
        item.SetData(reward);
        item.item_button->SetInteractable(false);
    });
    const auto offer = [](const std::string& product, const Widget<Text>& note, const Widget<Button>& button,
                          const Widget<PassPrice>& price) {
        const VipShopVO* row = ShopConfigManager::Instance().GetVipShopVO(product);
        button.SetActive(row != nullptr);
        price.SetActive(row != nullptr);
        price->SetProduct(product);
        std::string goods;
        for (size_t i = 0; row && i < row->pay_info_des.size(); ++i)
            goods += (i > 0 ? "\n" : "") + row->pay_info_des[i];
        note->SetValue(goods);
    };
    offer(pass.buy_battlepass_cost, senior_note, btn_buy_senior, senior_price);
    offer(pass.buy_luxury_battlepass_cost, luxury_note, btn_buy_supersenior, luxury_price);
}

void BattlePassShopUI::BuySenior() {
    const MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance();
    if (!hall) return;
    hall->confirmUI->ShowConfirm(TextOf("SYSTEM_TIPS_469"), Bind<&BattlePassShopUI::BuySure>(this),
                                 TextOf("SYSTEM_TIPS_1"));
}

void BattlePassShopUI::SetRecharge(int32_t pay_type) {
    const BattlePassConfigVO& pass = PassOfSeason();
    RechargeManager::Instance().AddRecharge(
        pay_type == senior ? pass.buy_battlepass_cost : pass.buy_luxury_battlepass_cost,
        RechargeType::BUY_BATTLE_PASS, pay_type);
}

// ---- crowns

void BattlePassGoldCrownTipUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&BattlePassGoldCrownTipUI::Close>(this));
}

void BattlePassGoldCrownTipUI::Open(int32_t today) {
    Object().SetActive(true);
    const auto tell = [](int32_t source, const Widget<Text>& name, const Widget<Text>& value) {
        const BattlepassReward* row = RowAt(PassOfSeason().battlepass_reward, source);
        name->SetValue(row ? TextOf(row->quest_desc) : "");
        value->SetValue(row ? std::to_string(row->quest_reward_exp) : "");
    };
    tell(0, tip1des, tip1value);
    tell(1, tip2des, tip2value);
    curgetNum->SetValue(engine::Concat(today, '/', PassOfSeason().every_day_exp_limit));
}

}  // namespace game
