#include "ui/chat/chat_main_small_ui.h"

#include <algorithm>
#include <vector>

#include "app/chat/chat_data_manager.h"
#include "app/chat/chat_events.h"
#include "app/services/red_dot_manager.h"
#include "app/services/setting_manager.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/guild.h"
#include "engine/templates/fields.h"
#include "ui/chat/chat_ui.h"
#include "ui/chat/line_texts.h"

namespace game {

FIELDS(ChatMainUIItem, player_message);
FIELDS(ChatMainSmallUI, chatMainUIAdapter, open_chat, hide_chat_button,
       Hidden(In(button_gob, chat_callup_button, chat_world_button, chat_friend_button, chat_guild_button,
                 chat_temp_button)));

void ChatMainUIItem::SetData(const ChatBarLine& shown) {
    player_message->SetValue(LineTexts::Whole(*shown.line, shown.page));
}

struct ChatMainSmallUI::Tab {
    Widget<Button> ChatMainSmallUI::*button;
    ChatChannelType page;
};
const ChatMainSmallUI::Tab ChatMainSmallUI::tabs[] = {
    {&ChatMainSmallUI::chat_callup_button, ChatChannelType::Chat_Channel_ALL_Call_UP},
    {&ChatMainSmallUI::chat_world_button, ChatChannelType::Chat_Channel_World},
    {&ChatMainSmallUI::chat_friend_button, ChatChannelType::Chat_Channel_Friend},
    {&ChatMainSmallUI::chat_guild_button, ChatChannelType::Chat_Channel_Guild},
    {&ChatMainSmallUI::chat_temp_button, ChatChannelType::Chat_Channel_Temp},
};

void ChatMainSmallUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(open_chat, Bind<&ChatMainSmallUI::OpenChatUI>(this));
    Listen(hide_chat_button, Bind<&ChatMainSmallUI::HideChatButton>(this));
    for (const Tab& tab : tabs) Listen(this->*tab.button, [this, page = tab.page] { SetChatPage(page); });
    Listen(EVENT_DEFINE::REFRESH_ALL_CHAT, Bind<&ChatMainSmallUI::RefreshChat>(this));
    Listen(EVENT_DEFINE::REFRESH_TEMP_CHANNEL_UNREAD, Bind<&ChatMainSmallUI::SetUnreadNum>(this));
    chat_guild_button.SetActive(Store<Guild>().HasGuild());
    chat_temp_button.SetActive(!SettingManager::Instance().Is(Option::is_hide_chat_temp));
    SetUnreadNum();
}

void ChatMainSmallUI::SetChatPage(ChatChannelType page) {
    curChatType = page;
    for (const Tab& tab : tabs)
        (this->*tab.button)->SetStyle(tab.page == page ? Button::Style::Chosen : Button::Style::Row);
    FillLater(chatMainUIAdapter, Bind<&ChatMainSmallUI::Fill>(this));
}

// However many lines come in a frame, the list is filled once.
void ChatMainSmallUI::RefreshChat(bool, ChatChannelType page) {
    if (page == curChatType) FillLater(chatMainUIAdapter, Bind<&ChatMainSmallUI::Fill>(this));
}

void ChatMainSmallUI::Fill() {
    std::vector<ChatBarLine> lines;
    for (const ChatLine& line : ChatDataManager::Instance().LinesOf(curChatType))
        lines.push_back({line, curChatType});
    const int last = static_cast<int>(lines.size()) - 1;
    chatMainUIAdapter->SetData(std::move(lines));
    constexpr engine::ItemSpot at_end = {1, 1};
    if (last >= 0) chatMainUIAdapter->ScrollTo(last, at_end);
}

void ChatMainSmallUI::SetUnreadNum() {
    ChatDataManager& chats = ChatDataManager::Instance();
    const auto is_unread = [&chats](const auto& player) {
        return chats.UnreadOf(player.pannel.session_id) > 0;
    };
    bool is_any = false;
    const auto mark = [&is_any](const Widget<Button>& tab, bool has_unread) {
        if (!tab) return;
        RedDotManager::ShowRedDot(tab->Object(), has_unread);
        is_any |= has_unread && tab.Active();
    };
    mark(chat_friend_button, std::ranges::any_of(Store<Friends>().GetFriends(), is_unread));
    mark(chat_temp_button, std::ranges::any_of(chats.GetTempChatList(), is_unread));
    mark(chat_guild_button, chats.UnreadOf(ChatDataManager::guild_unread) > 0);
    // While the tabs are away.
    if (hide_chat_button)
        RedDotManager::ShowRedDot(hide_chat_button->Object(), is_any && !button_gob.Active());
}

void ChatMainSmallUI::HideChatButton() {
    button_gob.SetActive(!button_gob.Active());
    SetUnreadNum();
}

// The latest of those with whom he talks alone.
void ChatMainSmallUI::OpenChatUI() {
    ChatDataManager& chats = ChatDataManager::Instance();
    int32_t session_id = -1;
    const auto take_first = [&session_id](const auto& players) {
        if (!players.empty()) session_id = players.front().pannel.session_id;
    };
    if (curChatType == ChatChannelType::Chat_Channel_Friend) take_first(chats.GetCustomSortFriends());
    if (curChatType == ChatChannelType::Chat_Channel_Temp) take_first(chats.GetTempChatList());
    ChatUI::OpenChatUIToPage(chatFromUI, curChatType, session_id);
}

}  // namespace game
