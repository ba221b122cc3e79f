#include "ui/battle/shops/battle_buy_first_charge_ui.h"

#include "app/payment/recharge_manager.h"
#include "app/services/setting_manager.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/belongings/offers.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "app/text/time_texts.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/players/player_events.h"
#include "config/constants/game_names.h"
#include "config/constants/system_config_id.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lobby/system_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/render/display.h"
#include "engine/templates/fields.h"
#include "ui/base/drag_item.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/shops/offer_price.h"
#include "ui/battle/shops/shop_ui.h"
#include "ui/canvases/hall_screens.h"

namespace game {

FIELDS(BattleBuyFirstChargeUI, btn_close, first_charge_reward_item, Hidden(playHeroVideo), keeps_text,
       btn_buy, priceItem, Hidden(In(gob_down_time, txt_down_time)),
       Hidden(In(gob_pay_half, txt_pay_half_name, txt_pay_name)));
FIELDS(FirstChargeButton, Hidden(btn_open_buy_first_charge));

namespace {

int32_t Setting(SYSTEMCONFIG_ID index) {
    return FieldOf(SystemConfigManager::Instance().GetSystemVOByIndex(index), &SystemVO::intvalue);
}

std::string PayIdOf(std::string_view offer) {
    return FieldOf(ShopConfigManager::Instance().GetOtherPayInfoById(offer), &OtherPayIdVO::pay_id);
}

// In which levels it comes, and from which wave on.
const SystemVO& Beginning() {
    static const SystemVO never;
    const SystemVO* from =
        SystemConfigManager::Instance().GetSystemVOByIndex(SYSTEMCONFIG_ID::IN_GVE_BATTLE_OPEN_FIRST_CHARGE);
    return from ? *from : never;
}

// It opens by itself once, and doesn't disturb a player who is busy with something else.
bool HasOpened() {
    return !SettingManager::Instance().Is(Option::can_show_battle_first_charge);
}
bool MayOpenByItself() {
    const BaseGameDataInBattleManager* battle =
        BaseGameDataInBattleManager::Of(BattleUserDBManager::Instance().userDB.current_game_mode);
    const BattleHud* hud = BattleHud::Current();
    return !HasOpened() && !DragItem::IsDragging() && battle && hud &&
           battle->current_wave() >= Beginning().intvalue && !hud->shop_new_ui->IsOpening() &&
           !hud->HasBackpackOpen();
}

}  // namespace

// ---- the offer

bool BattleBuyFirstChargeUI::IsOnOffer() {
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    return battle.current_game_mode == GameMode::gve && Has(Beginning().param, battle.battle_level) &&
           Store<FunctionOpening>().IsOpenFirstPayRewardBattle() && !Store<Offers>().battle_has_bought;
}

void BattleBuyFirstChargeUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&BattleBuyFirstChargeUI::Close>(this));
    Listen(btn_buy, Bind<&BattleBuyFirstChargeUI::Buy>(this));
}

void BattleBuyFirstChargeUI::Open() {
    constexpr int64_t an_hour = 3'600'000;  // ms
    end_time_ = Store<UserCurrentDBVO>().create_time + Setting(SYSTEMCONFIG_ID::NOVICE_HALF_TIME) * an_hour;
    Object().SetActive(true);
    const int32_t skin = Setting(SYSTEMCONFIG_ID::BATTLE_FIRST_CHARGE);
    first_charge_reward_item->ShowSkin(skin);
    const bool is_owned = Store<HeroCollection>().HasGveHero(skin);
    keeps_text->SetValue(TextOf(is_owned ? "FIRST_HERO_IS_OWNED" : "FIRST_HERO_STAYS"));
    const SkinDataVO* look = HeroConfigManager::Instance().GetSkinData(skin);
    playHeroVideo.SetActive(look && look->hero_preview_video != "empty");
    if (playHeroVideo.Active()) playHeroVideo->SetData(skin);
    ShowPrice();
}

void BattleBuyFirstChargeUI::OnStep() {
    if (!is_down_time_) return;
    const int64_t left = end_time_ - Server::Now();
    if (left <= 0) return ShowPrice();
    txt_down_time->SetValue(TimeTexts::GetTimeDownWithDay(left / 1000, TimeTexts::Form::Short));
}

void BattleBuyFirstChargeUI::ShowPrice() {
    is_down_time_ = Server::Now() < end_time_;
    const std::string price = PriceOf(PayIdOf(OTHER_PAY_ID::BATTLE_PAY_LVBU));
    priceItem.SetActive(!is_down_time_);
    priceItem->SetValue(price);
    gob_down_time.SetActive(is_down_time_);
    gob_pay_half.SetActive(is_down_time_);
    txt_pay_name->SetValue(price);
    txt_pay_half_name->SetValue(PriceOf(PayIdOf(OTHER_PAY_ID::BATTLE_PAY_LVBU_DISCOUNT)));
}

void BattleBuyFirstChargeUI::Buy() const {
    RechargeManager::Instance().AddRecharge(
        PayIdOf(is_down_time_ ? OTHER_PAY_ID::BATTLE_PAY_LVBU_DISCOUNT : OTHER_PAY_ID::BATTLE_PAY_LVBU),
        RechargeType::FIRST_PAY_REWARD_BATTLE, -1);
}

// ---- the button

void FirstChargeButton::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_open_buy_first_charge, Bind<&FirstChargeButton::OpenFirstCharge>());
    Listen(EVENT_DEFINE::BUY_FIRST_CHARGE_SUCCESS(BattleUserDBManager::Instance().current_session_id),
           Bind<&FirstChargeButton::BuySuccess>());
}

void FirstChargeButton::OnStep() {
    const bool is_on_offer = BattleBuyFirstChargeUI::IsOnOffer();
    btn_open_buy_first_charge.SetActive(is_on_offer && HasOpened());
    const bool is_under_finger = engine::Display::Current().CurrentInput().held;
    if (!is_on_offer || is_under_finger || !MayOpenByItself()) return;
    SettingManager::Instance().Change(Option::can_show_battle_first_charge, 0);
    OpenFirstCharge();
}

void FirstChargeButton::OpenFirstCharge() {
    HallScreens::OpenAnywhere<BattleBuyFirstChargeUI>([](BattleBuyFirstChargeUI& screen) { screen.Open(); });
}

// The lobby may tell of the purchase only after the battle.
void FirstChargeButton::BuySuccess() {
    Store<Offers>().battle_has_bought = true;
    UIUtils::ShowTip("GVE_WARNING_02");
    if (const auto offer = HallScreens::Held<BattleBuyFirstChargeUI>()) offer->Close();
}

}  // namespace game
