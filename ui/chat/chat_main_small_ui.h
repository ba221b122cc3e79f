#pragma once

#include <string>

#include "app/chat/chat_lists.h"
#include "config/constants/chat_from_ui.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/lists/list_adapter.h"

namespace game {

struct ChatBarLine {
    ChatLine line;
    ChatChannelType page;
};

// A line of the bar: who says what.
class ChatMainUIItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(const ChatBarLine& shown);

    Widget<Text> player_message;
};
struct ChatMainUIAdapter : ListOf<ChatBarLine, ChatMainUIItem> {};

// The latest lines of a page, on screens where one passes by: the hall, home, the guild. A touch opens the
// whole chat.
class ChatMainSmallUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetChatPage(ChatChannelType page);
    ChatChannelType Page() const { return curChatType; }

    ChatFromUI chatFromUI = ChatFromUI::MAIN;  // where it stands
    Widget<Button> open_chat;
    Widget<ChatMainUIAdapter> chatMainUIAdapter;
    Widget<Button> hide_chat_button;  // shows the tabs, or puts them away
    Widget<SceneObject> button_gob;
    Widget<Button> chat_callup_button, chat_world_button, chat_friend_button, chat_guild_button,
        chat_temp_button;

  private:
    struct Tab;
    static const Tab tabs[];

    void RefreshChat(bool, ChatChannelType page);
    void Fill();
    void SetUnreadNum();
    void HideChatButton();
    void OpenChatUI();

    ChatChannelType curChatType = ChatChannelType::Chat_Channel_Null;
};

}  // namespace game
