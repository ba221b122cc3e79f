#include "ui/battle/shops/gold_tower_ui.h"

#include <algorithm>
#include <string>

#include "app/services/sound_play_manager.h"
#include "app/text/text_of.h"
#include "battle/commands/challenges_commands.h"
#include "battle/commands/command_tables.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "config/constants/sound_define.h"
#include "config/managers/items/shop_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/layout_group.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(GoldTowerItem, btn_choose, txt_name, txt_desc, cost);
FIELDS(GoldTowerUI, In(no_gold_tower, goldTowerItems, buy_button, chosed_cost),
       Hidden(In(has_gold_tower, current_gold_name, current_gold_desc, killed_monsters_number)));
FIELDS(GoldTowerButton, Hidden(In(gold_tower_obj, killed_monsters_number, killed_monsters_number_progress)));

namespace {

std::string TextToWait(const PlayerInGameVO& me) {
    return TextOf("GOLD_TOWER_WAITS", {std::to_string(me.killed_monsters_number)});
}

std::string DescOf(const GoldTowerVO& tower) {
    return TextOf(tower.desc, {std::to_string(tower.killed_monsters_number)});
}

Price TowerPriceOf(const GoldTowerVO& tower) {
    return {static_cast<BattleCurrencyType>(tower.cost_type), tower.cost};
}

}  // namespace

void GoldTowerItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_choose, Bind<&GoldTowerItem::Choose>(this));
}

void GoldTowerItem::SetData(int32_t level, bool is_chosen) {
    const GoldTowerVO* tower = ShopConfigManager::Instance().GetGoldTowerVOByLevel(level);
    gold_tower_level_ = level;
    Object().SetActive(tower != nullptr);
    if (!tower) return;
    txt_name->SetValue(TextOf(tower->name));
    txt_desc->SetValue(DescOf(*tower));
    cost->Set(TowerPriceOf(*tower));
    btn_choose->SetStyle(is_chosen ? Button::Style::Chosen : Button::Style::Row);
}

void GoldTowerItem::Choose() {
    EVENT_DEFINE::CHOOSE_GOLD_TOWER_LEVEL.Raise(gold_tower_level_);
}

void GoldTowerUI::OnShow() {
    chosed_cost->is_on_gold = true;
    OwnPlayerView::OnShow();
    Listen(EVENT_DEFINE::CHOOSE_GOLD_TOWER_LEVEL, Bind<&GoldTowerUI::Choosed>(this));
    Listen(buy_button, Bind<&GoldTowerUI::BuyGoldTower>(this));
}

void GoldTowerUI::Choosed(int32_t level) {
    current_choosed_level_ = level;
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
}

void GoldTowerUI::BuyGoldTower() {
    const GoldTowerVO* tower = ShopConfigManager::Instance().GetGoldTowerVOByLevel(current_choosed_level_);
    if (!tower || !OwnPlayer::CanBuy(TowerPriceOf(*tower))) return;
    if (!SendCommand(command::buy_gold_tower, current_choosed_level_)) return;
    SoundPlayManager::Instance().PlayFunctionSound(SOUND_DEFINE::function_goumaizengyi);
}

void GoldTowerUI::Refresh(const PlayerInGameVO& me) {
    const GoldTowerVO* own = ShopConfigManager::Instance().GetGoldTowerVOByLevel(me.gold_tower_level);
    no_gold_tower.SetActive(!own);
    has_gold_tower.SetActive(own != nullptr);
    if (own) {
        current_gold_name->SetValue(TextOf(own->name));
        current_gold_desc->SetValue(DescOf(*own));
        killed_monsters_number->SetValue(TextToWait(me));
    } else {
        ShowOffers(me);
    }
    // The window around it is no higher than what it shows.
    const Widget<SceneObject>& shown = own ? has_gold_tower : no_gold_tower;
    if (!shown) return;
    engine::Area& area = *engine::Area::Of(Object());
    auto* rows = shown->GetBelow<engine::Stack>();
    area.SetSize(
        {area.Size().x, rows ? rows->NaturalSize(area.Size().x).y : engine::Area::Of(*shown)->Size().y});
}

void GoldTowerUI::ShowOffers(const PlayerInGameVO& me) {
    constexpr int32_t on_offer = 4;
    const int32_t count = on_offer + me.GetBuffValue(TriggerBuffType::add_gold_tower_level).ToInt();
    if (current_choosed_level_ >= count) current_choosed_level_ = 0;
    int32_t level = 0;
    for (const auto& item : goldTowerItems) {
        item->SetData(level < count ? level : -1, level == current_choosed_level_);
        ++level;
    }
    const GoldTowerVO* chosen = ShopConfigManager::Instance().GetGoldTowerVOByLevel(current_choosed_level_);
    const bool can_pay = chosen && chosed_cost->Set(TowerPriceOf(*chosen));
    // A second one would be paid, too, and take the place of the first.
    buy_button->SetInteractable(can_pay && !OwnPlayer::Current().IsOnItsWay(command::buy_gold_tower));
}

void GoldTowerButton::Refresh(const PlayerInGameVO& me) {
    const GoldTowerVO* tower = ShopConfigManager::Instance().GetGoldTowerVOByLevel(me.gold_tower_level);
    gold_tower_obj.SetActive(tower != nullptr);
    if (!tower) return;
    const int32_t left = me.killed_monsters_number, whole = std::max(tower->killed_monsters_number, 1);
    killed_monsters_number->SetValue(engine::Concat(left, '/', whole));
    killed_monsters_number_progress->SetValue(static_cast<float>(left) / static_cast<float>(whole));
}

}  // namespace game
