#include "app/chat/chat_lists.h"

#include <algorithm>

namespace game {

namespace {

constexpr size_t CHAT_LIMIT_COUNT = 50;

bool IsSame(const ChatMessageVO& a, const ChatMessageVO& b) {
    return a.server_time == b.server_time && a.session_id == b.session_id && a.message == b.message;
}

struct PageList {
    ChatChannelType page;
    ChatList list;
};
constexpr PageList page_lists[] = {
    {ChatChannelType::Chat_Channel_World, ChatList::World},
    {ChatChannelType::Chat_Channel_Friend, ChatList::AllFriends},
    {ChatChannelType::Chat_Channel_Guild, ChatList::Guild},
    {ChatChannelType::Chat_Channel_Temp, ChatList::AllTemps},
    {ChatChannelType::Chat_Channel_System, ChatList::BattleSystem},
    {ChatChannelType::Chat_Channel_Team, ChatList::LobbyRoom},
    {ChatChannelType::Chat_Channel_Pvp_Common_Room, ChatList::PvpCommonRoom},
    {ChatChannelType::Chat_Channel_Mgve_Common, ChatList::MgveCommon},
    {ChatChannelType::Chat_Channel_Mgve_Call, ChatList::MgveCall},
    {ChatChannelType::Chat_Channel_ALL_Call_UP, ChatList::CallUp},
    {ChatChannelType::Chat_Channel_TOWER_COMMON, ChatList::TowerCommon},
    {ChatChannelType::Chat_Channel_GuildWar, ChatList::GuildWar},
    {ChatChannelType::Chat_Channel_Bsyz_Common, ChatList::BsyzCommon},
    {ChatChannelType::Chat_Channel_Bsyz_Call, ChatList::BsyzCall},
    {ChatChannelType::Chat_Channel_Raid_Common, ChatList::RaidCommon},
    {ChatChannelType::Chat_Channel_Raid_Call, ChatList::RaidCall},
    {ChatChannelType::Chat_Channel_Raid_Big_Team, ChatList::BigTeam},
    {ChatChannelType::Chat_Channel_Ylqy_Common, ChatList::YlqyCommon},
    {ChatChannelType::Chat_Channel_Dispatch, ChatList::Dispatch},
};

}  // namespace

bool AddLine(ChatLines& lines, const ChatLine& line) {
    for (auto last = lines.rbegin(); last != lines.rend(); ++last) {
        if ((*last)->server_time < line->server_time) break;
        if ((*last)->server_time > line->server_time || IsSame(**last, *line)) return false;
    }
    if (lines.size() >= CHAT_LIMIT_COUNT) lines.erase(lines.begin());
    lines.push_back(line);
    return true;
}

bool Is(const ChatLine& line, CHAT_MESSAGE_TYPE kind) {
    return line->chat_vo && line->chat_vo->chat_message_type == static_cast<int32_t>(kind);
}

const ChatLines& ChatLists::GetChatListOfType(ChatChannelType page) const {
    static const ChatLines none;
    const auto found = std::ranges::find(page_lists, page, &PageList::page);
    return found == std::end(page_lists) ? none : GetCommonMessageData(found->list);
}

}  // namespace game
