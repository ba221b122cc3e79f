#include "ui/battle/chat/quick_chat_message_ui.h"

#include "app/text/text_of.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/players/player_in_game_vo.h"
#include "config/managers/items/item_config_manager.h"
#include "ui/base/player_name.h"
#include "ui/battle/chat/chat_events.h"
#include "ui/battle/chat/user_quick_chat_emoji_show_ui.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/notices/notice_events.h"

namespace game {

FIELDS(QuickChatMessageItem, icon_item, name_text, message_text);
FIELDS(QuickChatMessageUI, item_template);

namespace {

// The player, if his phrases are shown by no bubble and so belong here; else null.
const PlayerInGameVO* Unseen(int32_t session_id) {
    const BattleHud* hud = BattleHud::Current();
    const bool is_seen = hud && hud->userEmojiShowUI->GetItemBySessionid(session_id);
    return is_seen ? nullptr : PlayerInGameManager::GetPlayer(session_id);
}

}  // namespace

void QuickChatMessageItem::SetData(const MsgInfo& info) {
    icon_item->SetIcon(info.image);
    ShowPlayerName(name_text, info.name);
    message_text->SetValue(info.message);
}

void QuickChatMessageUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::BATTLE_SHOW_EMOJI_ID, Bind<&QuickChatMessageUI::HearPhrase>(this));
    Listen(EVENT_DEFINE::SEND_MESSAGE_QUICK_CHAT, Bind<&QuickChatMessageUI::Hear>(this));
    Listen(EVENT_DEFINE::CHAT_MESSAGE_TO_QUICK, Bind<&QuickChatMessageUI::Hear>(this));
}

void QuickChatMessageUI::OnHide() {
    msgQueue_.clear();
    while (!items_.empty()) DropOldest();
    BasicUIScreen::OnHide();
}

void QuickChatMessageUI::HearPhrase(int32_t session_id, int32_t id, int32_t kind) {
    constexpr int32_t is_phrase = 1;
    const PlayerInGameVO* player = kind == is_phrase ? Unseen(session_id) : nullptr;
    if (player) AddMessageById(player->name, id, session_id);
}

void QuickChatMessageUI::Hear(const std::string& text, int32_t session_id) {
    if (const PlayerInGameVO* player = Unseen(session_id)) AddMessage(player->name, text, session_id);
}

void QuickChatMessageUI::AddMessageById(const std::string& name, int32_t phrase, int32_t session_id) {
    const QuickChatInfo* info = ItemConfigManager::Instance().GetQuickChatInfoById(phrase);
    if (info) AddMessage(name, TextOf(info->chat_desc), session_id);
}

void QuickChatMessageUI::AddMessage(const std::string& name, const std::string& text, int32_t session_id) {
    const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(session_id);
    if (!player || player->is_blue_team != BattleUserDBManager::Instance().userDB.is_blue_team) return;
    msgQueue_.push_back({name, text, player->image});
}

void QuickChatMessageUI::OnStep() {
    constexpr float seconds = 5;
    constexpr size_t most = 4;
    if (msgQueue_.empty() || !item_template) return;
    QuickChatMessageItem& item = item_template.Copy();
    item.SetData(msgQueue_.front());
    msgQueue_.pop_front();
    item.Object().SetSiblingIndex(0);
    items_.emplace_back(item.Object());
    if (items_.size() > most) DropOldest();
    CallLater(seconds, [this, shown = items_.back()] {
        if (shown && !items_.empty() && items_.front() == shown) DropOldest();
    });
}

void QuickChatMessageUI::DropOldest() {
    if (items_.front()) items_.front()->Destroy();
    items_.pop_front();
}

}  // namespace game
