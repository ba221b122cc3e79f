#pragma once

#include <cstdint>
#include <string>

#include "app/chat/chat_channels.h"
#include "app/chat/chat_lists.h"
#include "app/chat/private_chats.h"
#include "app/stores/store.h"
#include "config/constants/game_mode.h"
#include "engine/core/callback.h"

namespace game {

struct BattleTipsInfo;
struct S2C_MessageChatVO;

// All that is said to the player: which channels he hears, and where their lines go. What he says himself
// goes through ChatSender. Main thread only.
//
//     const ChatLines& lines =
//     ChatDataManager::Instance().GetChatListOfType(ChatChannelType::Chat_Channel_World);
//     Listen(EVENT_DEFINE::REFRESH_ALL_CHAT, Bind<&ChatBar::Refresh>(this));
class ChatDataManager : public ChatChannels, public ChatLists, public PrivateChats {
  public:
    static ChatDataManager& Instance() { return Store<ChatDataManager>(); }

    // The chat begins as soon as all of these are known, for each player once.
    enum Known : uint8_t { FRIENDS = 1, GUILD = 2, LEVELS = 4 };
    void TryInit(Known known);
    // Ends it, and forgets the player.
    void Clear();
    // "host:port", from each login, before the chat begins; "" where there is no chat.
    void SetServer(const std::string& server) { current_chat_server_ = server; }

    // ---- where he is. What is joined too early is heard as soon as there is a connection.

    // Battles of the types 1 and 2 are those against other players, before they begin.
    void JoinBattleChannel(int32_t type);
    void QuitBattleChannel();
    // Where those talk who wait in his room.
    void JoinLobbyRoomChannel(RecordChatGameMode mode);
    void QuitLobbyRoomChannel(RecordChatGameMode mode);
    void JoinRaidBigTeamChannel();
    void QuitRaidBigTeamChannel();
    void JoinPvpCommonRoomChannel();
    void QuitPvpCommonRoomChannel() { Leave(ChatChannel::PvpCommonRoom); }
    // While he looks at the climb that he does with somebody else.
    void JoinTowerCommonChannel();
    void QuitTowerCommonChannel() { Leave(ChatChannel::TowerCommon); }
    void JoinGuildChannel();  // with that of its tasks
    void QuitGuildChannel();
    void JoinGuildWarChannel();  // each phase has one of its own
    void QuitGuildWarChannel() { Leave(ChatChannel::GuildWar); }
    // The player has passed a level, or the server has told how far calls go.
    void RefreshChannelAllCallUp();

    // ---- what comes from the server

    void TakeMessage(const S2C_MessageChatVO& message);

    // ---- lines that only he reads

    void SystemTip(const BattleTipsInfo& info);
    void QuickChatMessageToChat(std::string text, int32_t session_id, bool is_only_txt, int32_t emoji_id);
    void SendRoomLefttimeToChat(const std::string& text);

    // ---- the window

    // What is open there counts as read. -1: nobody's chat.
    void SetCurrentChannelType(ChatChannelType page, int32_t session_id = -1);
    ChatChannelType GetCurPageType() const { return curChannelType; }
    int32_t CurrentChooseSessionId = -1;
    // With somebody for whom AskToChat has asked. Where no window is open, the last one opens it.
    void SetTempChat(int32_t session_id, int32_t sender, bool is_open, const engine::Callback<void()>& open);
    ChatUserVO tempChatVo;  // who that is
    // Whether there is a red packet to be opened, as far as is known.
    bool IsHasCanGetRedpack() const;

    // What somebody wears now, as lines carry it.
    static tolvi::OrderedMap<int32_t, int32_t> GetOrnamentMap(
        const tolvi::OrderedMap<int32_t, S2C_AccompanyOrnament>& worn);

  private:
    void Init();
    void Connect() const;
    void OnChannelJoin(const S2C_SendMessages& history);
    void OnChannelMessageReveived(const S2C_SendMessageVO& message);
    // Taking a line answers the page that has it now; Null for one that nobody reads.
    ChatChannelType Take(const S2C_SendMessageVO& message, bool is_history);
    ChatChannelType GetMessage(const ChatLine& line, bool is_history);
    ChatChannelType AddCommonLine(ChatChannel channel, const ChatLine& line, bool is_history);
    ChatChannelType AddPrivateLine(const ChatLine& line, bool is_history);
    void AddBattleCommonMessageData(const ChatLine& line, ChatChannelType page, bool is_show_system);
    bool IsReading(ChatChannelType page, int32_t session_id) const;

    std::string current_chat_server_;
    uint8_t known_ = 0;
    bool is_init_ = false;
    ChatChannelType curChannelType = ChatChannelType::Chat_Channel_Null;
};

}  // namespace game
