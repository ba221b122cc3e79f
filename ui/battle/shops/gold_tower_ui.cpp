#include "ui/battle/shops/gold_tower_ui.h"

#include <string>

#include "app/services/sound_play_manager.h"
#include "base/string_data.h"
#include "battle/commands/command_tables.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/constants/sound_define.h"
#include "config/managers/items/shop_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/hud/battle_hud.h"

namespace game {

using tolvi::StringData;

FIELDS(GoldTowerItem, btn_choose, txt_name, txt_desc, cost);
FIELDS(GoldTowerUI, close_button, goldTowerItems);
FIELDS(GoldTowerButton, gold_tower_obj, tower_icon, killed_monsters_number);

namespace {

constexpr auto buy = static_cast<int32_t>(FrameSyncActionType::buy_gold_tower);

Price PriceOf(const GoldTowerVO& tower) {
    return {static_cast<BattleCurrencyType>(tower.cost_type), tower.cost};
}

}  // namespace

void GoldTowerItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_choose, Bind<&GoldTowerItem::BuyGoldTower>(this));
}

void GoldTowerItem::SetData(int32_t level) {
    const GoldTowerVO* tower = ShopConfigManager::Instance().GetGoldTowerVOByLevel(level);
    gold_tower_level_ = level;
    Object().SetActive(tower != nullptr);
    if (!tower) return;
    txt_name->SetValue(StringData::Instance().GetString(tower->name));
    txt_desc->SetValue(StringData::Instance().GetString(tower->desc));
    cost->Set(PriceOf(*tower));
}

void GoldTowerItem::BuyGoldTower() {
    const GoldTowerVO* tower = ShopConfigManager::Instance().GetGoldTowerVOByLevel(gold_tower_level_);
    if (!tower) return;
    const Price price = PriceOf(*tower);
    if (!OwnPlayer::CanPay(price))
        return UIUtils::ShowTip(price.type == BattleCurrencyType::soul ? "GVE_WARNING_04" : "GVE_WARNING_07");
    if (!SendCommand({buy, gold_tower_level_})) return;
    SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_goumaizengyi);
    if (BattleHud* hud = BattleHud::Current()) hud->CloseOpenUI();
}

void GoldTowerUI::Open() {
    if (BattleHud* hud = BattleHud::Current()) hud->OpenSidePanel(*this);
    Object().SetActive(true);
}

void GoldTowerUI::OnShow() {
    OwnPlayerView::OnShow();
    Listen(close_button, Bind<&GoldTowerUI::Close>(this));
}

void GoldTowerUI::Refresh(const PlayerInGameVO&) {
    for (size_t level = 0; level < goldTowerItems.size(); ++level)
        goldTowerItems[level]->SetData(static_cast<int32_t>(level));
}

void GoldTowerButton::OnShow() {
    OwnPlayerView::OnShow();
    Listen(gold_tower_obj, Bind<&GoldTowerButton::ShowTowers>());
    gold_tower_obj->SetStyle(Button::Style::Plain);  // what is gold beside it matters more
}

void GoldTowerButton::Refresh(const PlayerInGameVO& me) {
    const auto function =
        BattleUserDBManager::Instance().GetBattleFunctionByType(ButtonFunctionType::GOLDSHOP);
    const bool is_offered = function.state != ButtonFunctionValue::HIDE && CommandsOf(me.game_mode).Find(buy);
    gold_tower_obj.SetActive(is_offered);
    tower_icon.SetActive(is_offered);
    killed_monsters_number.SetActive(is_offered);
    const StringData& texts = StringData::Instance();
    killed_monsters_number->SetValue(
        me.gold_tower_level < 0
            ? texts.GetString("GOLD_TOWER")
            : texts.GetString("GOLD_TOWER_WAITS", {std::to_string(me.killed_monsters_number)}));
}

// One is enough at a time.
void GoldTowerButton::ShowTowers() {
    const BattleHud* hud = BattleHud::Current();
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!hud || !me) return;
    if (me->gold_tower_level >= 0) return UIUtils::ShowTip("GOLD_TOWER_STANDS");
    hud->goldTowerUI->Open();
}

}  // namespace game
