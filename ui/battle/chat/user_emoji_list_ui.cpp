#include "ui/battle/chat/user_emoji_list_ui.h"

#include "app/stores/belongings/belongings_events.h"
#include "app/stores/belongings/offers.h"
#include "app/stores/belongings/own_emojis.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "battle/commands/chatter_commands.h"
#include "battle/commands/command_tables.h"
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

FIELDS(EmojiSendItem, send_button, icon, text_num);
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
    text_num->SetValue(EmojiCount(emoji_id));
}

namespace {

bool IsVersus() {
    return IsMode(BattleUserDBManager::Instance().userDB.current_game_mode, ModeFamily::versus);
}

}  // namespace

void EmojiSendItem::Send() {
    if (emoji_id_ < 1) return;
    if (is_cd_) return UIUtils::ShowTip("SYSTEM_TIPS_449");
    if (!OwnsEmoji(emoji_id_, !IsVersus())) return;
    if (SendCommand(command::pet_emoji, emoji_id_, ItemOfEmoji(emoji_id_)))
        EVENT_DEFINE::BATTLE_EMOJI_CD.Raise(true);
}

void UserEmojiListUI::OnShow() {
    BasicUIScreen::OnShow();
    if (BattleHud* hud = BattleHud::Current()) hud->OpenSidePanel(*this);
    Listen(btn_close, Bind<&UserEmojiListUI::Close>(this));
    Listen(btn_emoji, [this] { SetPage(0); });
    Listen(btn_quick_chat, [this] { SetPage(1); });
    Listen(EVENT_DEFINE::BATTLE_EMOJI_CD, Bind<&UserEmojiListUI::RefreshCDState>(this));
    Listen(EVENT_DEFINE::REFRESH_USER_CARDBACKPACK, Bind<&UserEmojiListUI::SetEmojiList>(this));
    Listen(btn_edit, [this] {
        if (const BattleHud* hud = BattleHud::Current()) {
            hud->quickChatUI->Open();
            hud->quickChatUI->EditClick();
        }
        Close();
    });
    const GameMode mode = BattleUserDBManager::Instance().userDB.current_game_mode;
    btn_quick_chat.SetActive(CommandsOf(mode).Find(command::quick_chat));
    SetEmojiList();
    SetMessageList();
    SetPage(0);
}

void UserEmojiListUI::SetEmojiList() {
    const Offers& offers = Store<Offers>();
    const std::vector<int32_t>& emojis =
        IsVersus() ? offers.pvp_emoji_config_manual_list : offers.gve_emoji_config_manual_list;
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
