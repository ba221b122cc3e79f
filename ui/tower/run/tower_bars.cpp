#include "ui/tower/run/tower_bars.h"

#include "app/stores/tower/tower_db_manager.h"
#include "app/text/text_of.h"
#include "config/managers/levels/tower_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/chat/chat_ui.h"
#include "ui/tower/tower_ui_events.h"

namespace game {

FIELDS(TowerTopUI, hp_text, lv_text, exp_bar, exp_Text, soul_text, gold_text);
FIELDS(TowerRelicIcon, icon);
FIELDS(TowerButtomUI, hykes_button, hero_button, hero_num_text, collect_button, collect_num_text, chat_button,
       item_template);
FIELDS(TowerRoomUI, two_challenge_btn, one_challenge_btn);

using engine::Concat;

void ShowTowerResource(const Widget<Picture>& icon, TowerResourceType type) {
    static constexpr struct {
        const char* icon;
        engine::Color color;
    } signs[] = {{"two-coins", engine::look::gold},
                 {"spectre", engine::Hex(0xb58cff)},
                 {"hearts", engine::Hex(0xff7a6e)},
                 {"upgrade", engine::look::good}};
    const auto place = static_cast<size_t>(type) - 1;
    icon.SetActive(place < std::size(signs));
    if (place >= std::size(signs)) return;
    icon->SetSprite({.name = signs[place].icon});
    icon->SetTint(signs[place].color);
}

void TowerTopUI::OnShow() {
    TowerScreen::OnShow();
    Listen(EVENT_DEFINE::TOWER_REFRESH_RESOURCE, Bind<&TowerTopUI::UpdateInfo>(this));
}

void TowerTopUI::UpdateInfo() {
    const TowerInfo& climb = Climb();
    hp_text->SetValue(Concat(climb.hp));
    lv_text->SetValue(Concat(climb.level));
    soul_text->SetValue(Concat(climb.soul));
    gold_text->SetValue(Concat(climb.gold));
    const TowerConfigManager& table = TowerConfigManager::Instance();
    const TowerBattleExp* now = table.GetBattleExpVO(climb.level);
    if (!now) return;
    const TowerBattleExp* next = table.GetBattleExpVO(climb.level + 1);
    const int32_t needed = next ? next->battle_exp - now->battle_exp : 0;
    exp_bar->SetValue(
        needed > 0 ? static_cast<float>(climb.exp - now->battle_exp) / static_cast<float>(needed) : 1);
    exp_Text->SetValue(next ? Concat(climb.exp, '/', next->battle_exp) : TextOf("SYSTEM_TIPS_24"));
}

void TowerRelicIcon::SetData(int32_t relic) {
    const TowerCollectionsVO* row = TowerConfigManager::Instance().GetCollectConfig(relic);
    icon.SetActive(row != nullptr);
    if (row) ShowSign(icon, row->collection_icon);
}

void TowerButtomUI::OnShow() {
    TowerScreen::OnShow();
    const auto raise = [](const tolvi::Event<>& event) { return [event] { event.Raise(); }; };
    Listen(hykes_button, engine::Callback<void()>(raise(EVENT_DEFINE::TOWER_SHOW_HYKES_TIPS)));
    Listen(collect_button, engine::Callback<void()>(raise(EVENT_DEFINE::TOWER_OPEN_COLLECT_UI)));
    Listen(hero_button, engine::Callback<void()>(raise(EVENT_DEFINE::TOWER_OPEN_WAR_HERO_UI)));
    Listen(chat_button, [] {
        const bool is_team = TowerDBManager::Instance().towerInfo.is_team;
        ChatUI::OpenChatUIToPage(
            is_team ? ChatFromUI::TOWER_COMMON : ChatFromUI::TOWER_SINGLE,
            is_team ? ChatChannelType::Chat_Channel_TOWER_COMMON : ChatChannelType::Chat_Channel_World, -1);
    });
    Listen(EVENT_DEFINE::TOWER_REFRESH_RESOURCE, Bind<&TowerButtomUI::UpdateInfo>(this));
}

void TowerButtomUI::UpdateInfo() {
    hero_num_text->SetValue(Concat(Climb().choosed_heroes.Count()));
    collect_num_text->SetValue(Concat(Climb().collects.size()));
    collect_item_list_.Show(item_template, Climb().collects, &TowerRelicIcon::SetData);
}

}  // namespace game
