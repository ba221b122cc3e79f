#pragma once

#include <cstdint>
#include <string>

#include "config/constants/chat_channel_type.h"
#include "config/constants/chat_from_ui.h"
#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/chat/chat_friend_ui.h"
#include "ui/chat/chat_laba_pop_ui.h"
#include "ui/chat/chat_page.h"
#include "ui/chat/chat_send_group.h"

namespace game {

// The tab of a page: its name, its latest line, and how much of it the player hasn't read.
class ChatTab : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    ChatChannelType page = ChatChannelType::Chat_Channel_Null;
    Widget<Button> tab_button;
    Widget<Picture> icon;
    Widget<Text> name_text, last_text;
    Widget<SceneObject> red_dot;
    Widget<Text> unread_text;
};

// The window of the chat. Where it's opened from decides which pages it has.
//
//     ChatUI::OpenChatUIToPage(ChatFromUI::ROOM, ChatChannelType::Chat_Channel_Team, -1);
class ChatUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    // Opens the chat in any scene, with that of this player; -1 for none.
    static void OpenChatUIToPage(ChatFromUI from, ChatChannelType page, int32_t session_id);
    static void SetRaidChat() {
        OpenChatUIToPage(ChatFromUI::RAID_COMMON, ChatChannelType::Chat_Channel_Raid_Common, -1);
    }
    static bool IsOpen();
    // Whether the chat has this page when it's opened from there.
    static bool HasTab(ChatFromUI from, ChatChannelType page);
    static std::string NameOf(ChatFromUI from, ChatChannelType page);  // what its tab is called

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;
    void OnStep() override;

    void Open(ChatFromUI from, ChatChannelType page, int32_t session_id);
    void Close() { Object().SetActive(false); }
    // `is_check_banned`: asks the server whether the stranger of that page has blocked the player.
    void SetChatPage(ChatChannelType page, bool is_check_banned);

    Widget<Text> current_name;  // the page, or with whom he talks
    Widget<Button> close_button;
    engine::Template<ChatTab> tab_template;
    Widget<ChatPage> pageUI;
    Widget<ChatFriendUI> friendUI;
    Widget<ChatSendGroup> chat_send_group_obj;
    Widget<ChatLabaPopUI> chatLabaPopUI;

    ChatChannelType curChatType = ChatChannelType::Chat_Channel_Null;
    ChatFromUI curChatFromUI = ChatFromUI::Null;

  private:
    struct Page;
    static const Page pages[];

    void OpenChat(int32_t session_id);
    void ShowChat(int32_t session_id);
    void NoteNews() { has_news_ = true; }
    ChatLines Lines() const;
    void ShowTabs();
    void DrawTab(ChatTab& tab, const Page& page);

    RowPool<ChatTab> tabs_;
    int32_t partner_ = -1;
    bool is_new_ = false;    // other lines than those that are seen
    bool has_news_ = false;  // since the last frame
};

}  // namespace game
