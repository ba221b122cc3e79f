#include "ui/battle/shops/gold_tower_ui.h"

#include <string>

#include "app/services/sound_play_manager.h"
#include "base/string_data.h"
#include "battle/commands/challenges_commands.h"
#include "battle/commands/command_tables.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "config/constants/sound_define.h"
#include "config/managers/items/shop_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/hud/battle_hud.h"

namespace game {

using tolvi::StringData;

FIELDS(GoldTowerItem, btn_choose, txt_name, txt_desc, cost);
FIELDS(GoldTowerUI, In(no_gold_tower, goldTowerItems),
       Hidden(In(has_gold_tower, current_gold_name, current_gold_desc, killed_monsters_number)));
FIELDS(GoldTowerButton, Hidden(In(gold_tower_obj, killed_monsters_number)));

namespace {

std::string TextToWait(const PlayerInGameVO& me) {
    return StringData::Instance().GetString("GOLD_TOWER_WAITS", {std::to_string(me.killed_monsters_number)});
}

std::string DescOf(const GoldTowerVO& tower) {
    return StringData::Instance().GetString(tower.desc, {std::to_string(tower.killed_monsters_number)});
}

Price TowerPriceOf(const GoldTowerVO& tower) {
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
    txt_desc->SetValue(DescOf(*tower));
    cost->Set(TowerPriceOf(*tower));
}

void GoldTowerItem::BuyGoldTower() {
    const GoldTowerVO* tower = ShopConfigManager::Instance().GetGoldTowerVOByLevel(gold_tower_level_);
    if (!tower) return;
    EVENT_DEFINE::CHOOSE_GOLD_TOWER_LEVEL.Raise(gold_tower_level_);
    if (!OwnPlayer::CanBuy(TowerPriceOf(*tower))) return;
    if (!SendCommand(command::buy_gold_tower, gold_tower_level_)) return;
    SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_goumaizengyi);
    if (BattleHud* hud = BattleHud::Current()) hud->CloseOpenUI();
}

void GoldTowerUI::Refresh(const PlayerInGameVO& me) {
    constexpr int32_t on_offer = 4;
    const GoldTowerVO* own = ShopConfigManager::Instance().GetGoldTowerVOByLevel(me.gold_tower_level);
    no_gold_tower.SetActive(!own);
    has_gold_tower.SetActive(own != nullptr);
    if (own) {
        current_gold_name->SetValue(StringData::Instance().GetString(own->name));
        current_gold_desc->SetValue(DescOf(*own));
        return killed_monsters_number->SetValue(TextToWait(me));
    }
    const int32_t count = on_offer + me.GetBuffValue(TriggerBuffType::add_gold_tower_level).ToInt();
    int32_t level = 0;
    for (const auto& item : goldTowerItems) {
        item->SetData(level < count ? level : -1);
        ++level;
    }
}

void GoldTowerButton::Refresh(const PlayerInGameVO& me) {
    gold_tower_obj.SetActive(me.gold_tower_level >= 0);
    killed_monsters_number->SetValue(std::to_string(me.killed_monsters_number));
}

}  // namespace game
