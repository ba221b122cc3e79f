#include "ui/battle/chat/user_emoji_list_ui.h"

#include "app/stores/belongings/offers.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "battle/commands/chatter_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "config/managers/items/item_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"
#include "ui/base/ui_utils.h"
#include "ui/battle/chat/chat_events.h"
#include "ui/battle/chat/quick_chat_ui.h"
#include "ui/battle/hud/battle_hud.h"
#include "ui/battle/hud/own_player.h"

namespace game {

FIELDS(EmojiSendItem, send_button, icon);
FIELDS(UserEmojiListUI, btn_emoji, btn_quick_chat, btn_edit, btn_close, In(emoji_obj, emoji_send_list),
       quickChatListUI);

void EmojiSendItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(send_button, Bind<&EmojiSendItem::Send>(this));
}

void EmojiSendItem::SetData(int32_t emoji_id) {
    emoji_id_ = emoji_id;
    const ExpressionInfo* emoji = ItemConfigManager::Instance().GetEmojiConfig(emoji_id);
    icon.SetActive(emoji);
    if (emoji) ShowAsset(icon, emoji->preview);
}

void EmojiSendItem::Send() {
    constexpr int32_t no_item = -1;
    if (emoji_id_ == 0) return;
    if (is_cd_) return UIUtils::ShowTip("SYSTEM_TIPS_449");
    if (SendCommand(command::pet_emoji, emoji_id_, no_item)) EVENT_DEFINE::BATTLE_EMOJI_CD.Raise(true);
}

void UserEmojiListUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&UserEmojiListUI::Close>(this));
    Listen(btn_emoji, [this] { SetPage(0); });
    Listen(btn_quick_chat, [this] { SetPage(1); });
    Listen(EVENT_DEFINE::BATTLE_EMOJI_CD, Bind<&UserEmojiListUI::RefreshCDState>(this));
    Listen(btn_edit, [this] {
        if (const BattleHud* hud = BattleHud::Current()) {
            hud->quickChatUI->Open();
            hud->quickChatUI->EditClick();
        }
        Close();
    });
    SetEmojiList();
    SetMessageList();
    SetPage(0);
}

void UserEmojiListUI::SetEmojiList() {
    const Offers& offers = Store<Offers>();
    const bool is_versus =
        IsMode(BattleUserDBManager::Instance().userDB.current_game_mode, ModeFamily::versus);
    const std::vector<int32_t>& emojis =
        is_versus ? offers.pvp_emoji_config_manual_list : offers.gve_emoji_config_manual_list;
    for (size_t i = 0; i < emoji_send_list.size(); ++i)
        emoji_send_list[i]->SetData(ItemAt(emojis, static_cast<int32_t>(i)));
}

void UserEmojiListUI::SetPage(int32_t page) {
    emoji_obj.SetActive(page == 0);
    quickChatListUI.SetActive(page == 1);
    btn_edit.SetActive(page == 1);
    btn_emoji->SetStyle(page == 0 ? Button::Style::Chosen : Button::Style::Row);
    btn_quick_chat->SetStyle(page == 1 ? Button::Style::Chosen : Button::Style::Row);
}

void UserEmojiListUI::RefreshCDState(bool is_cd) {
    constexpr float rest = 3;  // seconds
    for (const auto& item : emoji_send_list) item->SetCd(is_cd);
    CancelCall(Bind<&UserEmojiListUI::EndCD>(this));
    if (is_cd) CallLater(rest, Bind<&UserEmojiListUI::EndCD>(this));
}

}  // namespace game
