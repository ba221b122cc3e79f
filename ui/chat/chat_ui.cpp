#include "ui/chat/chat_ui.h"

#include <string>
#include <string_view>

#include "app/chat/chat_data_manager.h"
#include "app/chat/chat_sender.h"
#include "base/string_data.h"
#include "ui/base/text_dialog.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/hall_screens.h"

namespace game {

void ChatUI::OpenChatUIToPage(ChatFromUI, ChatChannelType page, int32_t session_id) {
    constexpr int longest = 60;
    const tolvi::StringData& texts = tolvi::StringData::Instance();
    // Calls have buttons of their own.
    if (page == ChatChannelType::Chat_Channel_ALL_Call_UP) page = ChatChannelType::Chat_Channel_World;
    const bool is_private =
        page == ChatChannelType::Chat_Channel_Friend || page == ChatChannelType::Chat_Channel_Temp;
    if (is_private && session_id < 1) return UIUtils::ShowTip("CHAT_NOBODY");
    std::string title =
        texts.GetString(page == ChatChannelType::Chat_Channel_Guild ? "CHAT_GUILD" : "CHAT_WORLD");
    if (session_id > 0) {
        ChatDataManager& chats = ChatDataManager::Instance();
        const std::string channel = ChatChannels::GetOtherChannelId(session_id);
        std::string name = chats.GetUserName(channel, ChatChannelType::Chat_Channel_Friend);
        if (name.empty()) name = chats.GetUserName(channel, ChatChannelType::Chat_Channel_Temp);
        title = texts.GetString("SYSTEM_TIPS_686", {name});
        chats.RemoveUnreadNum(session_id);
    }
    const auto send = [page, session_id](const std::string& text) {
        const std::string_view why_not = session_id > 0 ? ChatSender::SendPrivate(session_id, {.text = text})
                                                        : ChatSender::Send(page, {.text = text});
        if (!why_not.empty()) UIUtils::ShowTip(why_not);
    };
    HallScreens::OpenAnywhere<TextDialog>([title, send](TextDialog& dialog) {
        dialog.Open({.title = title, .limit = longest, .keeps_spaces = true}, send);
    });
}

}  // namespace game
