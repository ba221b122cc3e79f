#include "app/chat/chat_data_manager.h"

#include <algorithm>
#include <set>

#include "app/chat/chat_events.h"
#include "app/chat/chat_states.h"
#include "app/services/setting_manager.h"
#include "app/stores/people/friends.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/server.h"
#include "app/text/game_utils.h"
#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "base/storage/json_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "config/constants/define.h"
#include "config/managers/items/item_config_manager.h"
#include "engine/core/text.h"
#include "engine/core/utf8.h"
#include "net/chat_socket_manager.h"
#include "net/messages/chat.h"
#include "ui/battle/chat/chat_events.h"
#include "ui/battle/notices/notice_events.h"

namespace game {

namespace {

bool IsInBattle() {
    return BattleUserDBManager::Instance().userDB.current_game_mode != GameMode::no_in_game;
}

// Where the lines of a channel go, and who hears of them.
struct Filing {
    ChatChannel channel;
    ChatChannelType page;
    ChatList list;
    tolvi::Event<> changed;
    // Calls into rooms.
    enum { AsOthers, Dropped, Apart } calls = AsOthers;
    ChatChannelType call_page = ChatChannelType::Chat_Channel_Null;
    ChatList call_list = ChatList::Count;
};
using enum ChatChannelType;
constexpr tolvi::Event<> in_modes = EVENT_DEFINE::REFRESH_BATTLE_NOSYSTEM_CHAT;
constexpr Filing filings[] = {
    {ChatChannel::LobbyRoom, Chat_Channel_Team, ChatList::LobbyRoom, in_modes},
    {ChatChannel::BigTeam, Chat_Channel_Raid_Big_Team, ChatList::BigTeam, in_modes},
    {ChatChannel::PvpCommonRoom, Chat_Channel_Pvp_Common_Room, ChatList::PvpCommonRoom, in_modes},
    {ChatChannel::MgveCommon, Chat_Channel_Mgve_Common, ChatList::MgveCommon, in_modes, Filing::Apart,
     Chat_Channel_Mgve_Call, ChatList::MgveCall},
    {ChatChannel::RaidCommon, Chat_Channel_Raid_Common, ChatList::RaidCommon, in_modes, Filing::Apart,
     Chat_Channel_Raid_Call, ChatList::RaidCall},
    {ChatChannel::BsyzCommon, Chat_Channel_Bsyz_Common, ChatList::BsyzCommon, in_modes, Filing::Dropped},
    {ChatChannel::YlqyCommon, Chat_Channel_Ylqy_Common, ChatList::YlqyCommon, in_modes, Filing::Dropped},
    {ChatChannel::TowerCommon, Chat_Channel_TOWER_COMMON, ChatList::TowerCommon, in_modes},
    {ChatChannel::Lobby, Chat_Channel_World, ChatList::World, EVENT_DEFINE::REFRESH_LOBBY_ONE_CHAT,
     Filing::Dropped},
    {ChatChannel::Horn, Chat_Channel_World, ChatList::World, EVENT_DEFINE::REFRESH_LOBBY_ONE_CHAT},
    {ChatChannel::CallUp, Chat_Channel_ALL_Call_UP, ChatList::CallUp,
     EVENT_DEFINE::REFRESH_ALL_CALL_UP_ONE_CHAT},
    {ChatChannel::Guild, Chat_Channel_Guild, ChatList::Guild, EVENT_DEFINE::REFRESH_GUILD_ONE_CHAT},
    {ChatChannel::GuildWar, Chat_Channel_GuildWar, ChatList::GuildWar,
     EVENT_DEFINE::REFRESH_GUILD_WAR_ONE_CHAT, Filing::Dropped},
    {ChatChannel::Dispatch, Chat_Channel_Dispatch, ChatList::Dispatch,
     EVENT_DEFINE::REFRESH_DISPATCH_ONE_CHAT},
};

// What the guild's own lines say: "6#", a name, "#" and a number.
std::string GuildSpecialMarkTextTransformer(const std::string& message) {
    const std::string_view text = message;
    const std::string_view rest = text.substr(std::min<size_t>(2, text.size()));
    if (text.starts_with("5#")) return engine::Concat(rest, TextOf("SYSTEM_TIPS_297"));
    if (text.starts_with("7#")) return engine::Concat(rest, TextOf("SYSTEM_TIPS_299"));
    if (!text.starts_with("6#")) return message;
    const size_t mark = rest.find('#');
    const std::string said = engine::Concat(rest.substr(0, mark), TextOf("SYSTEM_TIPS_298"));
    return mark == rest.npos ? said : engine::Concat(said, '(', rest.substr(mark + 1), ')');
}

// One that this client makes, with the clock that all others have.
ChatLine OwnLine(const std::string& channel, const std::string& text, const ChatVO& sender) {
    ChatLine line;
    ChatMessageVO& said = line.Create();
    said.project_id = DEFINE::CHAT_PROJECT_ID;
    said.channel_id = channel;
    said.server_time = static_cast<int32_t>(Server::Now() / 1000);
    said.message = text;
    said.session_id = sender.session_id;
    said.chat_vo.Create() = sender;
    return line;
}
ChatVO OfTheSystem(ChatChannelType page) {
    return {.chat_channel_type = static_cast<int32_t>(page), .parameter = std::string(DEFINE::SYSTEM)};
}

}  // namespace

// ---- its life

void ChatDataManager::TryInit(Known known) {
    constexpr uint8_t all = FRIENDS | GUILD | LEVELS;
    known_ |= known;
    if (known_ != all) return;
    if (is_init_) {
        if (known == GUILD) JoinGuildChannel();
    } else {
        Init();
    }
}

void ChatDataManager::Init() {
    is_init_ = true;
    InitTempPlayerList();
    Hear(ChatChannel::Lobby, DEFINE::CHAT_LOBBY_CHANNLE_ID());
    Hear(ChatChannel::Horn, DEFINE::CHAT_LOBBY_HORN_CHANNLE_ID());
    RefreshChannelAllCallUp();
    Hear(ChatChannel::MgveCommon, GetMGVECommonChannelID());
    Hear(ChatChannel::BsyzCommon, GetBSYZCommonChannelID());
    Hear(ChatChannel::YlqyCommon, GetYLQYCommonChannelID());
    Hear(ChatChannel::RaidCommon, GetRaidCommonChannelID());
    JoinTowerCommonChannel();
    JoinGuildChannel();
    Hear(ChatChannel::Self, GetSelfChannelId());
    Connect();
}

void ChatDataManager::Connect() const {
    const std::string_view server = current_chat_server_;
    const size_t colon = server.rfind(':');
    int32_t port = 0;
    if (colon == server.npos || !engine::ParseNumber(server.substr(colon + 1), port)) return;
    ChatSocketManager::Instance().DoConnect(std::string(server.substr(0, colon)), port,
                                            DEFINE::CHAT_PROJECT_ID);
}

void ChatDataManager::Clear() {
    SaveChanges();
    ChatSocketManager::Instance().QuitClear();
    *this = ChatDataManager();
}

// ---- where he is

void ChatDataManager::JoinBattleChannel(int32_t type) {
    if (BattleReadyManager::Instance().room_id < 0) return;
    QuitBattleChannel();
    Hear(ChatChannel::Battle, GameUtils::GetBattleChannelID(type));
    if (IsMode(BattleUserDBManager::Instance().userDB.current_game_mode, ModeFamily::raid))
        JoinRaidBigTeamChannel();
}
void ChatDataManager::QuitBattleChannel() {
    for (const ChatList list : {ChatList::BattleRoom, ChatList::BattleSystem, ChatList::BattleDynamic})
        RemoveCommonMessageData(list);
    Leave(ChatChannel::Battle);
    QuitRaidBigTeamChannel();
}
void ChatDataManager::JoinLobbyRoomChannel(RecordChatGameMode mode) {
    recordChatGameMode = mode;
    RemoveCommonMessageData(ChatList::LobbyRoom);
    Hear(ChatChannel::LobbyRoom, GetLobbyRoomChannelID());
}
void ChatDataManager::QuitLobbyRoomChannel(RecordChatGameMode) {
    recordChatGameMode = RecordChatGameMode::none;
    RemoveCommonMessageData(ChatList::LobbyRoom);
    Leave(ChatChannel::LobbyRoom);
}
void ChatDataManager::JoinRaidBigTeamChannel() {
    RemoveCommonMessageData(ChatList::BigTeam);
    Hear(ChatChannel::BigTeam, GetRaidBigTeamChannelID());
}
void ChatDataManager::QuitRaidBigTeamChannel() {
    RemoveCommonMessageData(ChatList::BigTeam);
    Leave(ChatChannel::BigTeam);
}
void ChatDataManager::JoinPvpCommonRoomChannel() {
    RemoveCommonMessageData(ChatList::PvpCommonRoom);
    Hear(ChatChannel::PvpCommonRoom, GetPvpCommonRoomChannelID());
}
void ChatDataManager::JoinTowerCommonChannel() {
    const std::string id = GetTowerCommonChannelID();
    const ChatLines& said = GetCommonMessageData(ChatList::TowerCommon);
    // Who comes back to his climb still reads what was said there.
    if (!said.empty() && said.back()->channel_id != id) RemoveCommonMessageData(ChatList::TowerCommon);
    Hear(ChatChannel::TowerCommon, id);
}
void ChatDataManager::JoinGuildChannel() {
    Hear(ChatChannel::Guild, GetGuildChannelID());
    Hear(ChatChannel::Dispatch, GetDispatchChannelID());
}
void ChatDataManager::QuitGuildChannel() {
    // In another guild nobody reads what was said in this one.
    for (const ChatList list : {ChatList::Guild, ChatList::Dispatch}) RemoveCommonMessageData(list);
    RemoveUnreadNum(guild_unread);
    Leave(ChatChannel::Guild);
    Leave(ChatChannel::Dispatch);
    for (const ChatChannelType page : {Chat_Channel_Guild, Chat_Channel_Dispatch})
        EVENT_DEFINE::REFRESH_ALL_CHAT.Raise(true, page);
}
void ChatDataManager::JoinGuildWarChannel() {
    const std::string id = GetGuildWarChannelID();
    if (Find(id, false)) return;
    RemoveCommonMessageData(ChatList::GuildWar);  // other guilds have spoken in the phase before
    Hear(ChatChannel::GuildWar, id);
}
void ChatDataManager::RefreshChannelAllCallUp() {
    if (is_init_) Hear(ChatChannel::CallUp, CallUpChannels());
}

// ---- what comes from the server

void ChatDataManager::TakeMessage(const S2C_MessageChatVO& message) {
    if (message.code != 0) return;
    if (message.type == S2C_ChatMessageType::join_channel) OnChannelJoin(message.GetData<S2C_SendMessages>());
    if (message.type == S2C_ChatMessageType::send_message)
        OnChannelMessageReveived(message.GetData<S2C_SendMessageVO>());
}

void ChatDataManager::OnChannelJoin(const S2C_SendMessages& history) {
    std::set<ChatChannelType> pages;  // a channel may have several: talk and calls, friends and strangers
    for (const S2C_SendMessageVO& said : history.messages) pages.insert(Take(said, true));
    pages.erase(Chat_Channel_Null);
    for (const ChatChannelType page : pages) EVENT_DEFINE::REFRESH_ALL_CHAT.Raise(true, page);
}
void ChatDataManager::OnChannelMessageReveived(const S2C_SendMessageVO& message) {
    const ChatChannelType page = Take(message, false);
    if (page != Chat_Channel_Null) EVENT_DEFINE::REFRESH_ALL_CHAT.Raise(false, page);
}

// What others have written may be anything: a line that makes no sense is dropped, and nothing else.
ChatChannelType ChatDataManager::Take(const S2C_SendMessageVO& message, bool is_history) {
    constexpr size_t longest = 1000,
                     longest_signature = 10'000;  // UTF-16 units, and bytes: much more than any
    if (message.parameter.size() > longest_signature || engine::Utf16Units(message.message) > longest)
        return Chat_Channel_Null;
    const auto sender = tolvi::JsonManager::ReadVO<ChatVO>("a line of the chat", message.parameter);
    if (!sender || sender->session_id != message.session_id) return Chat_Channel_Null;
    constexpr std::string_view taken_away = "SYSTEM_TIPS_1274";  // by the server, which says so in its place
    ChatLine line;
    ChatMessageVO& said = line.Create();
    said.project_id = message.project_id;
    said.channel_id = message.channel_id;
    said.server_time = message.server_time;
    said.server_channel_id = message.server_channel_id;
    said.message =
        message.message == taken_away ? TextOf(taken_away) : QualityColors::ClearColor(message.message);
    said.session_id = message.session_id;
    said.chat_vo.Create() = *sender;
    if (Find(message.channel_id, true) == ChatChannel::Guild)
        said.message = GuildSpecialMarkTextTransformer(said.message);
    return GetMessage(line, is_history);
}

ChatChannelType ChatDataManager::GetMessage(const ChatLine& line, bool is_history) {
    const std::optional<ChatChannel> channel = Find(line->channel_id, IsInBattle());
    if (!channel) return Chat_Channel_Null;
    if (channel == ChatChannel::Self) return AddPrivateLine(line, is_history);
    if (Store<Friends>().IsHasBlackPlayer(line->session_id)) return Chat_Channel_Null;
    switch (*channel) {
        case ChatChannel::Battle:
            AddBattleCommonMessageData(line, Chat_Channel_Team, false);
            if (!is_history && Is(line, CHAT_MESSAGE_TYPE::NORMAL))
                EVENT_DEFINE::CHAT_MESSAGE_TO_QUICK.Queue(line->message, line->session_id);
            return Chat_Channel_Team;
        case ChatChannel::LobbyRoom:
            // Whoever comes into a room hears only what is said from then on.
            if (is_history || Is(line, CHAT_MESSAGE_TYPE::SYSTEM)) return Chat_Channel_Null;
            break;
        case ChatChannel::BigTeam:
            if (is_history || Is(line, CHAT_MESSAGE_TYPE::QUICK)) return Chat_Channel_Null;
            EVENT_DEFINE::SEND_BATTLE_CHAT_TIPS.Raise(line);
            break;
        case ChatChannel::Guild:
            AddUnreadNum(guild_unread, line->server_time,
                         line->session_id == Store<UserCurrentDBVO>().session_id ||
                             curChannelType == Chat_Channel_Guild);
            if (!is_history && Is(line, CHAT_MESSAGE_TYPE::REDPACK) && line->chat_vo->redpack_info)
                EVENT_DEFINE::GUILD_NEW_REDPACK.Raise(line->chat_vo->redpack_info->redpack_id);
            break;
        default:
            break;
    }
    return AddCommonLine(*channel, line, is_history);
}

ChatChannelType ChatDataManager::AddCommonLine(ChatChannel channel, const ChatLine& line, bool is_history) {
    const Filing& filing = *std::ranges::find(filings, channel, &Filing::channel);
    const bool is_call = Is(line, CHAT_MESSAGE_TYPE::GAME_INVATE);
    if (is_call && filing.calls == Filing::Dropped) return Chat_Channel_Null;
    const bool is_apart = is_call && filing.calls == Filing::Apart;
    if (!AddCommonMessageData(is_apart ? filing.call_list : filing.list, line)) return Chat_Channel_Null;
    if (!is_history) (is_apart ? EVENT_DEFINE::REFRESH_ALL_CALL_UP_ONE_CHAT : filing.changed).Raise();
    return is_apart ? filing.call_page : filing.page;
}

// Into the chat with whoever has written it. Only the player's own copies name another one.
ChatChannelType ChatDataManager::AddPrivateLine(const ChatLine& line, bool is_history) {
    const int32_t sender = line->session_id;
    const bool is_own = sender == Store<UserCurrentDBVO>().session_id;
    const int32_t other = is_own ? GetSessionidByChannel(line->chat_vo->channel_id) : sender;
    if (other < 1 || other == Store<UserCurrentDBVO>().session_id) return Chat_Channel_Null;
    const std::string chat = GetOtherChannelId(other);
    if (Store<Friends>().IsHasFriend(other)) {
        if (!is_history) {
            if (!is_own) SetBannedByUser(other, false);
            AddBattleCommonMessageData(line, Chat_Channel_Friend, false);
        }
        AddFriendMessageData(chat, line);
        AddLatelyFriend(sender);
        AddCommonMessageData(ChatList::AllFriends, line);
        // Who has become a friend is still read on the page of strangers, until it's left.
        const bool is_open_as_stranger = IsReading(Chat_Channel_Temp, other);
        if (is_open_as_stranger) AddTempMessageData(chat, line);
        AddUnreadNum(sender, line->server_time, is_open_as_stranger || IsReading(Chat_Channel_Friend, other));
        if (!is_history) EVENT_DEFINE::REFRESH_FRIEND_ONE_CHAT.Raise(chat);
        if (!is_history && is_open_as_stranger) EVENT_DEFINE::REFRESH_TEMP_ONE_CHAT.Raise(chat);
        return Chat_Channel_Friend;
    }
    const bool is_hidden = SettingManager::Instance().Is(Option::is_hide_chat_temp);
    if (is_hidden || Store<Friends>().IsHasBlackPlayer(other) || IsForgotten(other, line))
        return Chat_Channel_Null;
    AddTempPlayerList(CreateFriendVOByChatVO(*line->chat_vo));
    AddTempMessageData(chat, line);
    AddCommonMessageData(ChatList::AllTemps, line);
    AddUnreadNum(sender, line->server_time, IsReading(Chat_Channel_Temp, other));
    if (!is_history) EVENT_DEFINE::REFRESH_TEMP_ONE_CHAT.Raise(chat);
    return Chat_Channel_Temp;
}

// Lines of the system are shown apart; some pass over the battle, as all other lines but phrases do.
void ChatDataManager::AddBattleCommonMessageData(const ChatLine& line, ChatChannelType page,
                                                 bool is_show_system) {
    if (page == Chat_Channel_Team) {
        AddCommonMessageData(ChatList::BattleRoom, line);
        EVENT_DEFINE::REFRESH_BATTLE_NOSYSTEM_CHAT.Raise();
    }
    if (page == Chat_Channel_System) AddCommonMessageData(ChatList::BattleSystem, line);
    const bool is_shown = page != Chat_Channel_System || is_show_system;
    if (is_shown && !Is(line, CHAT_MESSAGE_TYPE::QUICK)) {
        AddCommonMessageData(ChatList::BattleDynamic, line);
        EVENT_DEFINE::SEND_BATTLE_CHAT_TIPS.Raise(line);
    }
    EVENT_DEFINE::REFRESH_BATTLE_CHAT.Raise();
}

// ---- lines that only he reads

void ChatDataManager::SystemTip(const BattleTipsInfo& info) {
    if (!Hears(ChatChannel::Battle) ||
        info.is_blue_team != BattleUserDBManager::Instance().userDB.is_blue_team)
        return;
    constexpr int32_t passes_over = 1;
    AddBattleCommonMessageData(
        OwnLine(ChannelOf(Chat_Channel_Team), info.tips_text, OfTheSystem(Chat_Channel_System)),
        Chat_Channel_System, info.text_type == passes_over);
}

void ChatDataManager::QuickChatMessageToChat(std::string text, int32_t session_id, bool is_only_txt,
                                             int32_t emoji_id) {
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    if (!players || !Hears(ChatChannel::Battle) ||
        players->IsBuleTeam(session_id) != BattleUserDBManager::Instance().userDB.is_blue_team)
        return;
    ChatVO sender{.session_id = session_id,
                  .chat_message_type =
                      static_cast<int32_t>(is_only_txt ? CHAT_MESSAGE_TYPE::QUICK : CHAT_MESSAGE_TYPE::EMOJI),
                  .chat_channel_type = static_cast<int32_t>(Chat_Channel_Team),
                  .parameter = "empty"};
    for (const auto& player : players->player_info_list.GetReadOnlyArray()) {
        if (player->session_id != session_id) continue;
        sender.name = player->name;
        sender.image = player->image;
        sender.ornament_map = GetOrnamentMap(player->ornament_map);
    }
    const ExpressionInfo* emoji = ItemConfigManager::Instance().GetEmojiConfig(emoji_id);
    if (!is_only_txt && emoji) {
        sender.parameter = emoji->gif;
        text = emoji->expression_name;
    }
    AddBattleCommonMessageData(OwnLine(ChannelOf(Chat_Channel_Team), text, sender), Chat_Channel_Team, false);
}

// Counts down in one line, and leaves the others where they are read.
void ChatDataManager::SendRoomLefttimeToChat(const std::string& text) {
    const auto without_digits = [](std::string line) {
        std::erase_if(line, [](char c) { return c >= '0' && c <= '9'; });
        return line;
    };
    ChatLines said = GetCommonMessageData(ChatList::LobbyRoom);
    std::erase_if(said, [&](const ChatLine& line) {
        return line->session_id == 0 && without_digits(line->message) == without_digits(text);
    });
    RemoveCommonMessageData(ChatList::LobbyRoom);
    for (const ChatLine& line : said) AddCommonMessageData(ChatList::LobbyRoom, line);
    AddCommonMessageData(ChatList::LobbyRoom,
                         OwnLine(GetLobbyRoomChannelID(), text, OfTheSystem(Chat_Channel_Team)));
    EVENT_DEFINE::REFRESH_BATTLE_NOSYSTEM_CHAT.Raise();
    EVENT_DEFINE::REFRESH_ALL_CHAT.Raise(false, Chat_Channel_Team);
}

tolvi::OrderedMap<int32_t, int32_t> ChatDataManager::GetOrnamentMap(
    const tolvi::OrderedMap<int32_t, S2C_AccompanyOrnament>& worn) {
    tolvi::OrderedMap<int32_t, int32_t> ids;
    for (const auto& [kind, ornament] : worn) {
        if (ornament.expire_time < 1 || ornament.expire_time >= Server::Now()) ids.Add(kind, ornament.id);
    }
    return ids;
}

// ---- the window

void ChatDataManager::SetCurrentChannelType(ChatChannelType page, int32_t session_id) {
    curChannelType = page;
    CurrentChooseSessionId = session_id;
}
bool ChatDataManager::IsReading(ChatChannelType page, int32_t session_id) const {
    return curChannelType == page && CurrentChooseSessionId == session_id;
}

void ChatDataManager::SetTempChat(int32_t session_id, int32_t sender, bool is_open,
                                  const engine::Callback<void()>& open) {
    const bool is_friend = Store<Friends>().IsHasFriend(session_id);
    if (!is_friend) {
        if (session_id == sender || session_id != tempChatVo.pannel.session_id) return;
        AddTempPlayerList(tempChatVo);
    }
    if (!is_open) return open();
    (is_friend ? EVENT_DEFINE::SHOW_FRIEND_CHAT : EVENT_DEFINE::SHOW_TEMP_CHAT).Raise(session_id);
}

bool ChatDataManager::IsHasCanGetRedpack() const {
    return std::ranges::any_of(GetCommonMessageData(ChatList::Guild), [](const ChatLine& line) {
        const auto& packet = line->chat_vo->redpack_info;
        const S2C_RedPacketStateInfo* state =
            packet ? RedpackStates::Instance().Find(packet->redpack_id) : nullptr;
        return state && RedpackStates::IsOpen(*state);
    });
}

}  // namespace game
