#include "ui/battle/shops/soul_level_button.h"

#include "app/services/sound_play_manager.h"
#include "app/text/text_of.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/soul_shop.h"
#include "battle/commands/soul_shop_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_vo.h"
#include "config/constants/sound_define.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lobby/system_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/long_press.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/frame_countdown.h"

namespace game {

FIELDS(SoulLevelButton, Hidden(In(soul_level_gob, soul_shop_level_up_button, txt_soul_shop_extra_soul, cost,
                                  Hidden(In(soul_shop_level_up_mask, txt_soul_shop_can_level_up)))));

namespace {

// The frame from which on the level can be raised.
int32_t FirstFrame() {
    return FieldOf(
        SystemConfigManager::Instance().GetSystemVOByIndex(SYSTEMCONFIG_ID::CAN_SOUL_LEVEL_UP_TIME_INDEX),
        &SystemVO::intvalue);
}

// Duels of beginners go without this level.
bool IsGrownUp(const PlayerInGameVO& me) {
    const SystemVO* level =
        SystemConfigManager::Instance().GetSystemVOByIndex(SYSTEMCONFIG_ID::PVP_SOUL_LEVEL_UP_ACTIVE);
    return !IsMode(me.game_mode, ModeFamily::versus) ||
           me.player_level >= FieldOf(level, &SystemVO::intvalue);
}

// By how much the next level raises the income.
int32_t Gain(const PlayerInGameVO& me) {
    const ShopConfigManager& shop = ShopConfigManager::Instance();
    const SoulShop* next = shop.GetSoulShopDataByLevel(me.soul_shop_level + 1);
    const SoulShop* now = shop.GetSoulShopDataByLevel(me.soul_shop_level);
    return next && now ? next->soul_up - now->soul_up : 0;
}

}  // namespace

void SoulLevelButton::OnShow() {
    OwnPlayerView::OnShow();
    Listen(soul_shop_level_up_button, Bind<&SoulLevelButton::SoulShopLevelUP>(this));
    LongPress::On(soul_shop_level_up_button)->held = Bind<&SoulLevelButton::Explain>(this);
}

void SoulLevelButton::OnStep() {
    OwnPlayerView::OnStep();
    const int32_t first = FirstFrame();
    soul_shop_level_up_mask.SetActive(first > TimeUtils::GetCurrentTimeIndex());
    if (soul_shop_level_up_mask.Active()) FrameCountdown::On(txt_soul_shop_can_level_up)->Until(first);
}

void SoulLevelButton::Refresh(const PlayerInGameVO& me) {
    const bool is_used = BattleUserDBManager::Instance().HasFunction(ButtonFunctionType::SOUL_LEVELUP);
    const std::optional<int32_t> price = InGameShopManager::SoulLevelPrice(me);
    const bool is_known = CommandsOf(me.game_mode).Find(command::soul_shop_level_up);
    soul_level_gob.SetActive(is_known && is_used && IsGrownUp(me));
    if (!price) {
        soul_shop_level_up_button->SetInteractable(false);
        txt_soul_shop_extra_soul->SetValue("-");
        return cost->SetNone("-");
    }
    txt_soul_shop_extra_soul->SetValue(engine::Concat('+', Gain(me)));
    const SoulShop* now = ShopConfigManager::Instance().GetSoulShopDataByLevel(me.soul_shop_level);
    const auto currency = static_cast<BattleCurrencyType>(FieldOf(now, &SoulShop::res_cost_type));
    soul_shop_level_up_button->SetInteractable(cost->Set({currency, *price}));
}

void SoulLevelButton::Explain() const {
    const BattleHud* hud = BattleHud::Current();
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!hud || !me) return;
    const int32_t income = me->SoulIncome();
    hud->Explain(TextOf("SOUL_INCOME"),
                 TextOf("SOUL_INCOME_RISES", {std::to_string(income), std::to_string(income + Gain(*me))}),
                 "icon/spectre", soul_shop_level_up_button);
}

void SoulLevelButton::SoulShopLevelUP() const {
    constexpr int32_t upgraded_sound = SOUND_DEFINE::function_yingxiongshengji;
    if (soul_shop_level_up_mask.Active()) return;
    const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    if (SendCommand(command::soul_shop_level_up) && IsMode(mode, ModeFamily::gve))
        SoundPlayManager::Instance().PlayFunctionSound(upgraded_sound);
}

}  // namespace game
