#pragma once

#include <string>

#include "app/chat/chat_lists.h"
#include "config/constants/chat_from_ui.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/lists/list_adapter.h"
#include "ui/rooms/chat_room_item.h"

namespace game {

struct ChatMainItemModel {
    ChatLine line;
    ChatChannelType page;
};

// A line of the bar, with its speaker.
class ChatMainUIItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void SetData(const ChatMainItemModel& shown);

    Widget<Text> player_message;
    Widget<Button> row_button;
};
// Invitations into rooms have a row of their own, with a button that leads there.
struct ChatMainUIAdapter
    : MixedListOf<Kind<ChatMainItemModel, ChatMainUIItem>, Kind<ChatLine, ChatMainRoomItem>> {};

// The latest lines of a page, on screens where one passes by: the hall, home, the guild. A touch opens the
// whole chat.
class ChatMainSmallUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;

    void SetChatPage(ChatChannelType page);
    ChatChannelType Page() const { return curChatType; }
    void OpenChatUI();

    ChatFromUI chatFromUI = ChatFromUI::MAIN;  // where it stands
    Widget<Button> open_chat;
    Widget<ChatMainUIAdapter> chatMainUIAdapter;
    Widget<Button> hide_chat_button;  // shows the tabs, or puts them away
    Widget<SceneObject> button_gob;
    Widget<Button> chat_callup_button, chat_world_button, chat_friend_button, chat_guild_button,
        chat_guild_war_button, chat_dispatch_button, chat_temp_button, chat_room_button, chat_raid_button,
        chat_raid_callup_button, chat_bsyz_button;

  private:
    void ShowTabs();
    void ShowEmptyText();
    struct Tab;
    static const Tab tabs[];

    void RefreshChat(bool, ChatChannelType page);
    void Fill();
    bool IsAtEnd() const;
    void SetUnreadNum();
    void HideChatButton();

    ChatChannelType curChatType = ChatChannelType::Chat_Channel_Null;
    bool goes_to_end_ = true;  // with the next fill, wherever the list is
};

// The same bar for places where players wait: higher, with its tabs always there. It begins with the chat of
// that place.
class ChatCreatRoomSmallUI final : public ChatMainSmallUI {
  public:
    static constexpr bool starts_hidden = true;

    void Open(ChatFromUI from);
    ChatFromUI GetChatFromUI() const { return chatFromUI; }
};

}  // namespace game
