#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "app/chat/chat_lists.h"
#include "base/ordered_map.h"
#include "base/ordered_set.h"
#include "net/messages/friends_records.h"

namespace game {

// The writer of a line, as somebody to have a chat with. CardOf makes a PlayerCard of him.
ChatUserVO CreateFriendVOByChatVO(const ChatVO& sender);

// What the player has said with others alone, what of it he hasn't read, and with whom he has talked lately.
// The device keeps all but the lines of friends, which the server still has. Each chat has the name of the
// other one's own channel (ChatChannels::GetOtherChannelId).
class PrivateChats {
  public:
    // What the player has left here the last time.
    void InitTempPlayerList();
    // Writes what has changed: once a frame.
    void SaveChanges();

    // ---- with those who are no friends: the eleven latest

    void AddTempPlayerList(const ChatUserVO& player);
    void AddTempMessageData(const std::string& channel_id, const ChatLine& line);
    const ChatLines& GetTempMessageData(const std::string& channel_id) const;
    // The player deletes a chat, which doesn't come back with the history of his channel.
    void RemoveTempPlayerAndRefresh(int32_t session_id);
    // A player who has become a friend has his chat among those of friends.
    void RefreshTempChatData();
    // Unread ones first, then the latest.
    std::vector<ChatUserVO> GetTempChatList() const;
    // Deleted, or from before he has hidden such chats or shown them again.
    bool IsForgotten(int32_t session_id, const ChatLine& line) const;
    void SaveTempHideChatTime();

    // ---- with friends

    void AddFriendMessageData(const std::string& channel_id, const ChatLine& line);
    const ChatLines& GetFriendMessageData(const std::string& channel_id) const;
    // Without those who are no longer friends.
    void RefreshFriendMessageData();
    // Unread ones first, then those who are in the game.
    std::vector<S2C_FriendVO> GetCustomSortFriends() const;
    void AddLatelyFriend(int32_t session_id);
    void RemoveLatelyFriend(int32_t session_id);
    // Leaves those of the last day, the latest first.
    void RefreshLatelyFriendList();
    std::vector<S2C_FriendVO> GetLatelyFriendData() const;
    bool LatelyFriendIsOuttime(int32_t session_id) const;

    // ---- with both

    // "" for somebody unknown.
    std::string GetUserName(const std::string& channel_id, ChatChannelType page) const;
    // The guild's page, in place of a player: no account has this number.
    static constexpr int32_t guild_unread = 2;
    // What he is reading just now counts as read.
    void AddUnreadNum(int32_t session_id, int32_t server_time, bool is_read);
    void RemoveUnreadNum(int32_t session_id);
    int32_t UnreadOf(int32_t session_id) const;
    // Players who have this one on their black list, as far as the server has told.
    void SetBannedByUser(int32_t session_id, bool is_banned);
    bool IsBannedByUser(int32_t session_id) const { return banned_by_user->Has(session_id); }

  private:
    // What the device keeps of a player.
    template <class T>
    class Kept {
      public:
        explicit Kept(std::string_view name) : name_(name) {}
        const T& operator*() const { return value_; }
        const T* operator->() const { return &value_; }
        T& Change() {
            has_changed_ = true;
            return value_;
        }
        void Read(int32_t player);
        void Save(int32_t player);

      private:
        std::string_view name_;
        T value_{};
        bool has_changed_ = false;
    };
    template <class Use>
    void ForAllKept(const Use& use);
    // As if the player had deleted it.
    void RemoveTempPlayerOfList(int32_t session_id);

    int32_t owner_ = 0;
    using Chats = tolvi::OrderedMap<std::string, ChatLines>;
    Kept<Chats> temp_message_data{"TempChatData_v5"};
    Kept<std::vector<ChatUserVO>> temp_user_list{"TempChatList_v5"};
    Kept<tolvi::OrderedMap<int32_t, int64_t>> delete_temp_user{
        "DeleteTempChatList_v5"};  // time of the last line
    Kept<tolvi::OrderedSet<int32_t>> banned_by_user{"BannedByUserList_v5"};
    Kept<tolvi::OrderedMap<int32_t, UnreadInfo>> chat_unread{"chatUnread_v5"};
    Kept<std::vector<int32_t>> lately_friend_list{"LatelyFriendList_v5"};
    Kept<int32_t> temp_hide_chat_time{"tempHideChat_v5"};
    Chats friend_message_data;
};

}  // namespace game
