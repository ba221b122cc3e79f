#include "app/chat/chat_sender.h"

#include <algorithm>
#include <vector>

#include "app/chat/chat_data_manager.h"
#include "app/chat/chat_events.h"
#include "app/rooms/room_rules.h"
#include "app/scenes/scene_dialogs.h"
#include "app/services/setting_manager.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/guild.h"
#include "app/stores/people/player_card.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "base/storage/json_manager.h"
#include "base/string_data.h"
#include "config/constants/game_function.h"
#include "engine/core/text.h"
#include "net/chat_socket_manager.h"
#include "net/messages/chat.h"
#include "net/messages/shared_records.h"

namespace game {

namespace {

// A line and the page that it's written on.
struct Addressed {
    std::string channel;
    ChatVO sender;
    std::string text;
};

ChatVO SetChatVo(ChatChannelType page, const std::string& channel, const ChatSaying& saying) {
    const UserCurrentDBVO& self = Store<UserCurrentDBVO>();
    const Guild& guild = Store<Guild>();
    return {.name = self.name,
            .session_id = self.session_id,
            .chat_message_type = static_cast<int32_t>(saying.kind),
            .level = self.level,
            .vip_level = self.peerage_hide ? 0 : self.noble_level,
            .guildName = guild.HasGuild() ? guild.guild_info.guild_name : "",
            .guildIcon = guild.HasGuild() ? guild.guild_info.icon : "",
            .channel_id = channel,
            .chat_channel_type = static_cast<int32_t>(page),
            .parameter = saying.parameter,
            .ornament_map = ChatDataManager::GetOrnamentMap(Store<Backpack>().GetUseOrnament()),
            .image = self.image,
            .room_info = saying.room_info,
            .dispatch_info = saying.dispatch_info};
}

constexpr int64_t SEND_LIMIT_TIME = 1000;  // ms
int64_t last_send_message_time = -SEND_LIMIT_TIME;

// All of them, or none. What the game says for the player doesn't keep him waiting.
enum class By { Player, Game };
std::string_view SendMessage(const std::vector<Addressed>& lines, By by = By::Player) {
    ChatSocketManager& server = ChatSocketManager::Instance();
    if (!server.IsConnected() || std::ranges::any_of(lines, &std::string::empty, &Addressed::channel))
        return "CHAT_PROHIBIT_TIPS";
    if (by == By::Player) {
        if (ChatSender::IsTooEarly()) {
            EVENT_DEFINE::CHAT_TIME_LIMIT.Raise();
            return "SYSTEM_TIPS_241";
        }
        last_send_message_time = ServerConnection::SteadyMilliseconds();
    }
    for (const Addressed& line : lines) {
        server.SendMessage({.channel_id = line.channel,
                            .message = line.text,
                            .parameter = tolvi::JsonManager::JsonVoToString(line.sender),
                            .is_check_message = line.sender.chat_message_type == 0 ? 1 : 0,
                            .check_lib = "local",
                            .check_parameter = "empty",
                            .session_id = line.sender.session_id});
    }
    return {};
}

Addressed Address(ChatChannelType page, const ChatSaying& saying) {
    const std::string channel = ChatDataManager::Instance().ChannelOf(page);
    return {channel, SetChatVo(page, channel, saying), saying.text};
}

std::string RandomCall() {
    return tolvi::StringData::Instance().GetStringRandom("RANK_01", "RANK_05");
}

// Why two don't talk alone.
std::string_view WhyNotWith(int32_t session_id) {
    if (session_id < 1) return "CHAT_PROHIBIT_TIPS";
    if (Store<Friends>().IsHasBlackPlayer(session_id)) return "CHAT_BLACKLIST_SOMEONE";
    return ChatDataManager::Instance().IsBannedByUser(session_id) ? "CHAT_BLACKLIST_ONESELF" : "";
}

}  // namespace

bool ChatSender::IsTooEarly() {
    return ServerConnection::SteadyMilliseconds() - last_send_message_time <= SEND_LIMIT_TIME;
}

std::string ChatSender::WhyNot(const ChatAddress& to) {
    using enum ChatChannelType;
    if (!ChatSocketManager::Instance().IsConnected()) return "CHAT_PROHIBIT_TIPS";
    const bool is_for_strangers =
        to.page == Chat_Channel_World || to.page == Chat_Channel_Temp || to.page == Chat_Channel_Raid_Common;
    if (std::string tip;
        is_for_strangers && !Store<FunctionOpening>().IsFunctionTipsOpen(GameFunction::chat, tip))
        return tip;
    return std::string(to.IsPrivate() ? WhyNotWith(to.session_id) : "");
}

std::string_view ChatSender::Send(ChatChannelType page, const ChatSaying& saying) {
    return SendMessage({Address(page, saying)});
}

std::string_view ChatSender::SendMessageFriendOrTempChat(int32_t session_id, const ChatSaying& saying) {
    if (const std::string_view why_not = WhyNotWith(session_id); !why_not.empty()) return why_not;
    const ChatDataManager& chats = ChatDataManager::Instance();
    const ChatChannelType page = Store<Friends>().IsHasFriend(session_id)
                                     ? ChatChannelType::Chat_Channel_Friend
                                     : ChatChannelType::Chat_Channel_Temp;
    const std::string own = chats.GetSelfChannelId();
    const std::string other = chats.GetOtherChannelId(session_id);
    // Each names the channel under which its reader has the chat.
    const std::string_view why_not = SendMessage({{own, SetChatVo(page, other, saying), saying.text},
                                                  {other, SetChatVo(page, own, saying), saying.text}});
    if (why_not.empty()) Server::Send(C2S_MESSAGE_TYPE::CONTACT, {.session_id = session_id});
    return why_not;
}

std::string_view ChatSender::SendSystemMessage(ChatChannelType page, const std::string& text) {
    const ChatVO system{.chat_message_type = static_cast<int32_t>(CHAT_MESSAGE_TYPE::SYSTEM),
                        .chat_channel_type = static_cast<int32_t>(page)};
    return SendMessage({{ChatDataManager::Instance().ChannelOf(page), system, text}}, By::Game);
}

std::string_view ChatSender::SendCallUp(bool is_for_guild, const RoomInfoVO& room, const RoomCalls& calls) {
    ChatSaying call{.kind = CHAT_MESSAGE_TYPE::GAME_INVATE};
    call.room_info.Create() = room;
    const auto address = [&](ChatChannelType page) {
        call.text = RandomCall();
        return Address(page, call);
    };
    if (is_for_guild) return SendMessage({address(ChatChannelType::Chat_Channel_Guild)});
    std::vector<Addressed> lines = {address(ChatChannelType::Chat_Channel_ALL_Call_UP)};
    if (calls.to_all_levels)
        lines.front().channel = lines.front().sender.channel_id = ChatChannels::GetFixedChannelAllCallUp();
    if (calls.page != ChatChannelType::Chat_Channel_Null) lines.push_back(address(calls.page));
    return SendMessage(lines);
}

std::string_view ChatSender::SendHelpmeToChat(const DispatchInfoVO& task) {
    ChatSaying call{.text = TextOf("RANK_01"), .kind = CHAT_MESSAGE_TYPE::DISPATCH};
    call.dispatch_info.Create() = task;
    const std::string_view why_not = Send(ChatChannelType::Chat_Channel_Dispatch, call);
    if (why_not.empty()) SceneDialogs::ShowTip("SYSTEM_TIPS_1404");
    return why_not;
}

bool ChatSender::IsEmojiUnicode(std::string_view text) {
    // UTF-8 has the order of the code points.
    for (size_t at = 0; at < text.size(); ++at) {
        const std::string_view sign = text.substr(at, 3);
        if (static_cast<uint8_t>(sign.front()) >= 0xF0 || (sign >= "\uE000" && sign <= "\uF8FF") ||
            (sign >= "\u2702" && sign <= "\u27B0"))
            return true;
    }
    return false;
}

bool WantsChatsWith(int32_t session_id) {
    return Store<Friends>().IsHasFriend(session_id) ||
           !SettingManager::Instance().Is(Option::is_hide_chat_temp);
}

void AskToChat(const PlayerCard& player) {
    constexpr int32_t to_open_it = 0;
    ChatDataManager& chats = ChatDataManager::Instance();
    if (player.session_id < 1) return;
    if (player.session_id == Store<UserCurrentDBVO>().session_id)
        return SceneDialogs::ShowError(TextOf("SYSTEM_TIPS_147"));
    chats.tempChatVo = {.pannel = {.ornament_map = player.ornaments,
                                   .guild_icon = player.guild_icon,
                                   .guild_name = player.guild_name,
                                   .level = player.level,
                                   .image = player.image,
                                   .name = player.name,
                                   .session_id = player.session_id,
                                   .peerage_info = {.peerage_level = player.vip}}};
    Server::Send(C2S_MESSAGE_TYPE::CHAT_TEMP_CHECK_CHANNEL,
                 {.session_id = player.session_id, .type = to_open_it});
}

}  // namespace game
