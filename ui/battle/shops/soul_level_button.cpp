#include "ui/battle/shops/soul_level_button.h"

#include "app/services/sound_play_manager.h"
#include "battle/commands/soul_shop.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_vo.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/constants/system_config_id.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lobby/system_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/battle/hud/frame_countdown.h"

namespace game {

FIELDS(SoulLevelButton, Hidden(In(soul_level_gob, soul_shop_level_up_button, txt_soul_shop_extra_soul, cost,
                                  Hidden(In(soul_shop_level_up_mask, txt_soul_shop_can_level_up)))));

void SoulLevelButton::OnShow() {
    OwnPlayerView::OnShow();
    Listen(soul_shop_level_up_button, Bind<&SoulLevelButton::SoulShopLevelUP>(this));
}

void SoulLevelButton::OnStep() {
    OwnPlayerView::OnStep();
    const SystemVO* from =
        SystemConfigManager::Instance().GetSystemVOByIndex(SYSTEMCONFIG_ID::CAN_SOUL_LEVEL_UP_TIME_INDEX);
    const int32_t begin = FieldOf(from, &SystemVO::intvalue);  // frame
    const bool waits = begin > TimeUtils::GetCurrentTimeIndex();
    soul_shop_level_up_mask.SetActive(waits);
    if (waits) FrameCountdown::On(txt_soul_shop_can_level_up)->Until(begin);
}

void SoulLevelButton::Refresh(const PlayerInGameVO& me) {
    const auto function =
        BattleUserDBManager::Instance().GetBattleFunctionByType(ButtonFunctionType::SOUL_LEVELUP);
    const std::optional<int32_t> price = InGameShopManager::SoulLevelPrice(me);
    soul_level_gob.SetActive(price && function.state != ButtonFunctionValue::HIDE);
    if (!price) return;
    const ShopConfigManager& shop = ShopConfigManager::Instance();
    const SoulShop* now = shop.GetSoulShopDataByLevel(me.soul_shop_level);
    const SoulShop* next = shop.GetSoulShopDataByLevel(me.soul_shop_level + 1);
    price_ = {static_cast<BattleCurrencyType>(FieldOf(now, &SoulShop::res_cost_type)), *price};
    cost->Set(price_);
    txt_soul_shop_extra_soul->SetValue(
        engine::Concat('+', FieldOf(next, &SoulShop::soul_up) - FieldOf(now, &SoulShop::soul_up), "/10s"));
}

void SoulLevelButton::SoulShopLevelUP() {
    constexpr int32_t upgraded_sound = 339;
    if (soul_shop_level_up_mask.Active() || !OwnPlayer::CanBuy(price_)) return;
    if (SendCommand({static_cast<int32_t>(FrameSyncActionType::soul_shop_level_up)}))
        SoundPlayManager::Instance().PlayFunctionSound(upgraded_sound);
}

}  // namespace game
