#pragma once

#include "ui/chat/chat_page.h"

namespace game {

// Invitations into rooms of one mode, beside the list in which players choose a room.
class ChatCallsUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void Open(ChatChannelType calls);
    void Close() { Object().SetActive(false); }

    Widget<ChatPage> pageUI;

  private:
    void RefreshChat(bool, ChatChannelType page) { has_news_ |= page == calls_; }

    ChatChannelType calls_ = ChatChannelType::Chat_Channel_Null;
    bool has_news_ = false;
    bool is_empty_ = true;  // nothing has been shown yet
};
using ChatMGVEBGUI = ChatCallsUI;
using ChatBSYZUI = ChatCallsUI;

}  // namespace game
