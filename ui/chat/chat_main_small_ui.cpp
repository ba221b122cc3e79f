#include "ui/chat/chat_main_small_ui.h"

#include <algorithm>
#include <iterator>
#include <utility>
#include <variant>
#include <vector>

#include "app/chat/chat_data_manager.h"
#include "app/chat/chat_events.h"
#include "app/chat/chat_states.h"
#include "app/services/red_dot_manager.h"
#include "app/stores/people/friends.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "ui/chat/chat_ui.h"
#include "ui/chat/line_texts.h"

namespace game {

FIELDS(ChatMainUIItem, player_message, row_button);
FIELDS(ChatMainSmallUI, open_chat, chatMainUIAdapter, hide_chat_button,
       In(button_gob, chat_room_button, chat_callup_button, chat_world_button, chat_friend_button,
          chat_guild_button, chat_guild_war_button, chat_dispatch_button, chat_raid_button,
          chat_raid_callup_button, chat_bsyz_button, chat_temp_button));

void ChatMainUIItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(row_button, [this] {
        if (auto* bar = Object().GetAbove<ChatMainSmallUI>()) bar->OpenChatUI();
    });
}

void ChatMainUIItem::SetData(const ChatMainItemModel& shown) {
    player_message->SetValue(LineTexts::Whole(*shown.line, shown.page));
}

struct ChatMainSmallUI::Tab {
    Widget<Button> ChatMainSmallUI::*button;
    ChatChannelType page;
};
using enum ChatChannelType;
const ChatMainSmallUI::Tab ChatMainSmallUI::tabs[] = {
    {&ChatMainSmallUI::chat_room_button, Chat_Channel_Team},
    {&ChatMainSmallUI::chat_callup_button, Chat_Channel_ALL_Call_UP},
    {&ChatMainSmallUI::chat_world_button, Chat_Channel_World},
    {&ChatMainSmallUI::chat_friend_button, Chat_Channel_Friend},
    {&ChatMainSmallUI::chat_guild_button, Chat_Channel_Guild},
    {&ChatMainSmallUI::chat_guild_war_button, Chat_Channel_GuildWar},
    {&ChatMainSmallUI::chat_dispatch_button, Chat_Channel_Dispatch},
    {&ChatMainSmallUI::chat_raid_button, Chat_Channel_Raid_Common},
    {&ChatMainSmallUI::chat_raid_callup_button, Chat_Channel_Raid_Call},
    {&ChatMainSmallUI::chat_bsyz_button, Chat_Channel_Bsyz_Common},
    {&ChatMainSmallUI::chat_temp_button, Chat_Channel_Temp},
};

// Lets touches between the lines through to what lies behind them.
void ChatMainSmallUI::OnCreate() {
    BasicUIScreen::OnCreate();
    if (auto* list = chatMainUIAdapter->Object().Get<engine::ListView>()) list->SetBlocksTouches(false);
}

void ChatMainSmallUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(open_chat, Bind<&ChatMainSmallUI::OpenChatUI>(this));
    Listen(hide_chat_button, Bind<&ChatMainSmallUI::HideChatButton>(this));
    for (const Tab& tab : tabs) Listen(this->*tab.button, [this, page = tab.page] { SetChatPage(page); });
    Listen(EVENT_DEFINE::REFRESH_ALL_CHAT, Bind<&ChatMainSmallUI::RefreshChat>(this));
    for (const auto& changed : {EVENT_DEFINE::REFRESH_TEMP_CHANNEL_UNREAD, EVENT_DEFINE::REFRESH_REDPACK_TAG})
        Listen(changed, Bind<&ChatMainSmallUI::SetUnreadNum>(this));
    // Watches red packets of the guild: their tab is marked while one has something left.
    const auto watch_packets = [this](bool are_all_new, ChatChannelType page) {
        if (page != Chat_Channel_Guild) return;
        const ChatLines& lines = ChatDataManager::Instance().GetChatListOfType(page);
        for (auto line = are_all_new || lines.empty() ? lines.begin() : lines.end() - 1; line != lines.end();
             ++line) {
            const auto& packet = (*line)->chat_vo->redpack_info;
            if (!packet) continue;
            RedpackStates::Instance().Watch(packet->redpack_id);
            WhenItEnds([id = packet->redpack_id] { RedpackStates::Instance().Ignore(id); });
        }
    };
    Listen(EVENT_DEFINE::REFRESH_ALL_CHAT, Callback<void(bool, ChatChannelType)>(watch_packets));
    watch_packets(true, Chat_Channel_Guild);
    SetUnreadNum();
    // With what was said while it was hidden.
    goes_to_end_ = true;
    if (curChatType != Chat_Channel_Null) FillLater(chatMainUIAdapter, Bind<&ChatMainSmallUI::Fill>(this));
}

void ChatMainSmallUI::SetChatPage(ChatChannelType page) {
    curChatType = page;
    goes_to_end_ = true;
    ShowTabs();
    FillLater(chatMainUIAdapter, Bind<&ChatMainSmallUI::Fill>(this));
}

void ChatMainSmallUI::ShowTabs() {
    for (const Tab& tab : tabs) {
        const Widget<Button>& button = this->*tab.button;
        button.SetActive(ChatUI::HasTab(chatFromUI, tab.page));
        if (tab.page == Chat_Channel_Team) button->SetLabel(ChatUI::NameOf(chatFromUI, tab.page));
        button->SetStyle(tab.page == curChatType ? Button::Style::Chosen : Button::Style::Row);
    }
    ShowEmptyText();
    SetUnreadNum();  // only pages with a tab count
}

void ChatMainSmallUI::ShowEmptyText() {
    auto* list = chatMainUIAdapter->Object().Get<engine::ListView>();
    const auto* tab = std::ranges::find(tabs, curChatType, &Tab::page);
    if (!list || tab == std::end(tabs)) return;
    list->SetEmptyText(
        engine::Concat((this->*tab->button)->Label(), "：", TextOf(LineTexts::Nothing(curChatType))));
}

// Shows a new line at once, and collects those of the next moment, since each fill draws the whole bar.
void ChatMainSmallUI::RefreshChat(bool, ChatChannelType page) {
    constexpr float pause = 0.2f;  // seconds
    const auto fill = Bind<&ChatMainSmallUI::Fill>(this);
    if (page != curChatType || IsCallPending(fill)) return;
    FillLater(chatMainUIAdapter, fill);
    CallLater(pause, fill);
}

void ChatMainSmallUI::Fill() {
    std::vector<std::variant<ChatMainItemModel, ChatLine>> lines;
    for (const ChatLine& line : ChatDataManager::Instance().GetChatListOfType(curChatType)) {
        // Invitations into rooms are left out, as nobody should leave a guild war.
        if (chatFromUI == ChatFromUI::GUILD_WAR && Is(line, CHAT_MESSAGE_TYPE::GAME_INVATE)) continue;
        const bool is_call =
            Is(line, CHAT_MESSAGE_TYPE::GAME_INVATE) && ChatRoomItem::CanShow(*line->chat_vo);
        is_call ? lines.emplace_back(line) : lines.emplace_back(ChatMainItemModel{line, curChatType});
    }
    // New lines don't disturb whoever has moved back to read older ones.
    const bool follows = std::exchange(goes_to_end_, false) || IsAtEnd();
    const int last = static_cast<int>(lines.size()) - 1;
    chatMainUIAdapter->SetData(std::move(lines));
    constexpr engine::ItemSpot at_end = {1, 1};
    if (follows && last >= 0) chatMainUIAdapter->ScrollTo(last, at_end);
}

bool ChatMainSmallUI::IsAtEnd() const {
    const auto* list = chatMainUIAdapter->Object().Get<engine::ListView>();
    return !list || list->Count() == 0 || list->RowOf(list->Count() - 1);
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
    mark(chat_guild_button, chats.UnreadOf(ChatDataManager::guild_unread) > 0 || chats.IsHasCanGetRedpack());
    mark(chat_temp_button, std::ranges::any_of(chats.GetTempChatList(), is_unread));
    mark(chat_friend_button, std::ranges::any_of(Store<Friends>().GetFriends(), is_unread));
    // The button that brings the tabs back is marked in their place.
    if (hide_chat_button)
        RedDotManager::ShowRedDot(hide_chat_button->Object(), is_any && !button_gob.Active());
}

void ChatMainSmallUI::HideChatButton() {
    button_gob.SetActive(!button_gob.Active());
    SetUnreadNum();
}

// On the pages where the player talks to one person alone, it opens the chat with the first one of the list.
void ChatMainSmallUI::OpenChatUI() {
    ChatDataManager& chats = ChatDataManager::Instance();
    int32_t session_id = -1;
    const auto take_first = [&session_id](const auto& players) {
        if (!players.empty()) session_id = players.front().pannel.session_id;
    };
    if (curChatType == Chat_Channel_Friend) take_first(chats.GetCustomSortFriends());
    if (curChatType == Chat_Channel_Temp) take_first(chats.GetTempChatList());
    ChatUI::OpenChatUIToPage(chatFromUI, curChatType, session_id);
}

// ---- where players wait

void ChatCreatRoomSmallUI::Open(ChatFromUI from) {
    chatFromUI = from;
    Object().SetActive(true);
    const ChatChannelType first[] = {Chat_Channel_Team, Chat_Channel_Mgve_Common, Chat_Channel_Bsyz_Common,
                                     Chat_Channel_Raid_Common, Chat_Channel_ALL_Call_UP};
    const auto page =
        std::ranges::find_if(first, [from](ChatChannelType one) { return ChatUI::HasTab(from, one); });
    SetChatPage(page == std::end(first) ? Chat_Channel_World : *page);
}

}  // namespace game
