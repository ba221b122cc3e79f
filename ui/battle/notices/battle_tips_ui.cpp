#include "ui/battle/notices/battle_tips_ui.h"

#include <algorithm>

#include "app/chat/chat_data_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "ui/battle/notices/notice_events.h"
#include "ui/chat/chat_battle_bg_ui.h"

namespace game {

FIELDS(BattleTipsUI, item_template);

void BattleTipsUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::BATTLE_TIPS, Bind<&BattleTipsUI::Take>(this));
}

void BattleTipsUI::OnHide() {
    while (!items_.empty()) DropOldest();
    BasicUIScreen::OnHide();
}

void BattleTipsUI::Take(const BattleTipsInfo& tip) {
    constexpr int32_t on_screen = 1;
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    // Where lines of the chat pass over the battle, these are among them.
    const bool is_in_chat = IsMode(battle.current_game_mode, ChatBattleBGUI::modes) &&
                            ChatDataManager::Instance().Hears(ChatChannel::Battle);
    if (tip.text_type == on_screen && tip.is_blue_team == battle.is_blue_team && !is_in_chat)
        ShowTips(tip.tips_text);
}

void BattleTipsUI::ShowTips(const std::string& text) {
    constexpr float seconds = 5;
    if (!item_template) return;
    SceneObject& item = item_template.Copy();
    if (auto* label = item.GetBelow<Text>(true)) {
        label->SetValue(text);
        engine::Area& area = *engine::Area::Of(item);
        constexpr float sides = 24;
        area.SetSize({std::min(label->PreferredWidth() + sides, area.Size().x), area.Size().y});
    }
    items_.emplace_back(item);
    Arrange();
    CallLater(seconds, [this, shown = engine::Ref<SceneObject>(item)] {
        if (shown && !items_.empty() && items_.front() == shown) DropOldest();
    });
}

void BattleTipsUI::DropOldest() {
    if (items_.front()) items_.front()->Destroy();
    items_.pop_front();
}

void BattleTipsUI::Arrange() const {
    constexpr float step = 32;
    float y = 0;
    for (auto item = items_.rbegin(); item != items_.rend(); ++item, y += step) {
        if (!*item) continue;
        engine::Area& area = *engine::Area::Of(**item);
        area.SetLayout(engine::AreaLayout::At(0, y, area.Size().x, area.Size().y));
    }
}

}  // namespace game
