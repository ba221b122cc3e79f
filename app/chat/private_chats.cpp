#include "app/chat/private_chats.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "app/chat/chat_channels.h"
#include "app/chat/chat_events.h"
#include "app/services/setting_manager.h"
#include "app/stores/lookups.h"
#include "app/stores/people/friends.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "base/storage/json_manager.h"
#include "base/storage/save_queue.h"
#include "engine/core/text.h"

namespace game {

namespace {

constexpr int64_t day = 24 * 60 * 60;  // seconds

int64_t Now() {
    return Server::Now() / 1000;
}
int32_t Self() {
    return Store<UserCurrentDBVO>().session_id;
}

const ChatLines& LinesIn(const tolvi::OrderedMap<std::string, ChatLines>& chats,
                         const std::string& channel_id) {
    static const ChatLines none;
    const ChatLines* lines = chats.Find(channel_id);
    return lines ? *lines : none;
}
int64_t LastTime(const ChatLines& lines) {
    return lines.empty() ? 0 : lines.back()->server_time;
}
const S2C_FriendVO* FindFriend(int32_t session_id) {
    const std::vector<S2C_FriendVO>& friends = Store<Friends>().GetFriends();
    const auto found = std::ranges::find(
        friends, session_id, [](const S2C_FriendVO& friend_vo) { return friend_vo.pannel.session_id; });
    return found == friends.end() ? nullptr : &*found;
}

}  // namespace

ChatUserVO CreateFriendVOByChatVO(const ChatVO& sender) {
    ChatUserVO user{.pannel = {.guild_icon = sender.guildIcon,
                               .guild_name = sender.guildName,
                               .image = sender.image,
                               .name = sender.name,
                               .session_id = sender.session_id,
                               .peerage_info = {.peerage_level = sender.vip_level}}};
    for (const auto& [kind, id] : sender.ornament_map)
        user.pannel.ornament_map.Add(kind, {.id = id, .type = kind});
    return user;
}

// ---- what the device keeps

template <class T>
void PrivateChats::Kept<T>::Read(int32_t player) {
    const std::string key = engine::Concat(player, name_);
    const std::string text = tolvi::SaveQueue::Instance().ReadEncryptionDB(key).value_or("");
    value_ = tolvi::JsonManager::ReadVO<T>(key, text).value_or(T());
    has_changed_ = false;
}
template <class T>
void PrivateChats::Kept<T>::Save(int32_t player) {
    if (!std::exchange(has_changed_, false)) return;
    tolvi::SaveQueue::Instance().SaveEncryptionDB(engine::Concat(player, name_),
                                                  tolvi::JsonManager::JsonVoToString(value_));
}

template <class Use>
void PrivateChats::ForAllKept(const Use& use) {
    use(temp_message_data);
    use(temp_user_list);
    use(delete_temp_user);
    use(banned_by_user);
    use(chat_unread);
    use(lately_friend_list);
    use(temp_hide_chat_time);
}

void PrivateChats::InitTempPlayerList() {
    owner_ = Self();
    ForAllKept([this](auto& kept) { kept.Read(owner_); });
}
void PrivateChats::SaveChanges() {
    ForAllKept([this](auto& kept) { kept.Save(owner_); });
}

// ---- with those who are no friends

void PrivateChats::AddTempPlayerList(const ChatUserVO& player) {
    constexpr size_t most = 11;
    const int32_t session_id = player.pannel.session_id;
    const auto is_he = [session_id](const ChatUserVO& user) { return user.pannel.session_id == session_id; };
    if (session_id < 1 || session_id == Self() || std::ranges::any_of(*temp_user_list, is_he)) return;
    if (temp_user_list->size() >= most) RemoveTempPlayerOfList(temp_user_list->front().pannel.session_id);
    temp_user_list.Change().push_back(player);
    EVENT_DEFINE::REFRESH_TEMP_USER_LIST.Raise();
}

void PrivateChats::AddTempMessageData(const std::string& channel_id, const ChatLine& line) {
    AddLine(temp_message_data.Change()[channel_id], line);
}
const ChatLines& PrivateChats::GetTempMessageData(const std::string& channel_id) const {
    return LinesIn(*temp_message_data, channel_id);
}

void PrivateChats::RemoveTempPlayerOfList(int32_t session_id) {
    constexpr size_t most = 101;
    const std::string channel_id = ChatChannels::GetOtherChannelId(session_id);
    const int64_t last = LastTime(GetTempMessageData(channel_id));
    tolvi::OrderedMap<int32_t, int64_t>& deleted = delete_temp_user.Change();
    deleted[session_id] = std::max(deleted[session_id], last);
    if (deleted.Count() > most) deleted.Remove(int32_t(deleted.Keys().front()));
    temp_message_data.Change().Remove(channel_id);
    std::erase_if(temp_user_list.Change(),
                  [session_id](const ChatUserVO& user) { return user.pannel.session_id == session_id; });
}
void PrivateChats::RemoveTempPlayerAndRefresh(int32_t session_id) {
    RemoveTempPlayerOfList(session_id);
    EVENT_DEFINE::REFRESH_TEMP_USER_LIST.Raise();
}
void PrivateChats::RefreshTempChatData() {
    const std::vector<ChatUserVO> users = *temp_user_list;
    for (const ChatUserVO& user : users) {
        if (FindFriend(user.pannel.session_id)) RemoveTempPlayerOfList(user.pannel.session_id);
    }
}

// Nobody while the player wants to see no strangers.
std::vector<ChatUserVO> PrivateChats::GetTempChatList() const {
    if (SettingManager::Instance().Is(Option::is_hide_chat_temp)) return {};
    std::vector<ChatUserVO> users = *temp_user_list;
    std::ranges::stable_sort(users, std::greater(), [this](const ChatUserVO& user) {
        const int32_t id = user.pannel.session_id;
        return std::pair(UnreadOf(id) > 0, LastTime(GetTempMessageData(ChatChannels::GetOtherChannelId(id))));
    });
    return users;
}

bool PrivateChats::IsForgotten(int32_t session_id, const ChatLine& line) const {
    return line->server_time <=
           std::max<int64_t>(*temp_hide_chat_time, ValueOr(*delete_temp_user, session_id, -1));
}
void PrivateChats::SaveTempHideChatTime() {
    temp_hide_chat_time.Change() = static_cast<int32_t>(Now());
}

// ---- with friends

void PrivateChats::AddFriendMessageData(const std::string& channel_id, const ChatLine& line) {
    AddLine(friend_message_data[channel_id], line);
}
const ChatLines& PrivateChats::GetFriendMessageData(const std::string& channel_id) const {
    return LinesIn(friend_message_data, channel_id);
}
void PrivateChats::RefreshFriendMessageData() {
    const std::vector<std::string> channels = friend_message_data.Keys();
    for (const std::string& channel : channels) {
        if (!FindFriend(ChatChannels::GetSessionidByChannel(channel))) friend_message_data.Remove(channel);
    }
}

std::vector<S2C_FriendVO> PrivateChats::GetCustomSortFriends() const {
    constexpr int64_t online = 1000;  // later than nobody, earlier than any line
    std::vector<S2C_FriendVO> friends = Store<Friends>().GetFriends();
    std::ranges::stable_sort(friends, std::greater(), [this](const S2C_FriendVO& player) {
        const UnreadInfo* unread = chat_unread->Find(player.pannel.session_id);
        if (unread && unread->unread_num > 0) return unread->last_time;
        return player.state > 0 ? online : 0;
    });
    return friends;
}

void PrivateChats::AddLatelyFriend(int32_t session_id) {
    constexpr size_t most = 51;
    if (session_id < 1 || session_id == Self() || std::ranges::count(*lately_friend_list, session_id)) return;
    std::vector<int32_t>& lately = lately_friend_list.Change();
    if (lately.size() >= most) lately.erase(lately.begin());
    lately.push_back(session_id);
    EVENT_DEFINE::REFRESH_LATELY_FRIEND_LIST.Raise();
}
void PrivateChats::RemoveLatelyFriend(int32_t session_id) {
    std::erase(lately_friend_list.Change(), session_id);
}
void PrivateChats::RefreshLatelyFriendList() {
    std::vector<int32_t>& lately = lately_friend_list.Change();
    std::erase_if(lately, [this](int32_t id) { return !FindFriend(id) || LatelyFriendIsOuttime(id); });
    std::ranges::stable_sort(lately, std::greater(), [this](int32_t id) {
        return LastTime(GetFriendMessageData(ChatChannels::GetOtherChannelId(id)));
    });
}
std::vector<S2C_FriendVO> PrivateChats::GetLatelyFriendData() const {
    std::vector<S2C_FriendVO> friends;
    for (const int32_t id : *lately_friend_list) {
        if (const S2C_FriendVO* player = FindFriend(id)) friends.push_back(*player);
    }
    return friends;
}
bool PrivateChats::LatelyFriendIsOuttime(int32_t session_id) const {
    return Now() - LastTime(GetFriendMessageData(ChatChannels::GetOtherChannelId(session_id))) > day;
}

// ---- with both

std::string PrivateChats::GetUserName(const std::string& channel_id, ChatChannelType page) const {
    const int32_t session_id = ChatChannels::GetSessionidByChannel(channel_id);
    if (page == ChatChannelType::Chat_Channel_Friend) {
        const S2C_FriendVO* player = FindFriend(session_id);
        return player ? player->pannel.name : "";
    }
    const auto user = std::ranges::find(*temp_user_list, session_id,
                                        [](const ChatUserVO& user) { return user.pannel.session_id; });
    const bool is_known = page == ChatChannelType::Chat_Channel_Temp && user != temp_user_list->end();
    return is_known ? user->pannel.name : "";
}

void PrivateChats::AddUnreadNum(int32_t session_id, int32_t server_time, bool is_read) {
    if (session_id == Self()) return;
    const UnreadInfo* known = chat_unread->Find(session_id);
    if (known && server_time <= known->last_time) return;
    UnreadInfo& unread = chat_unread.Change()[session_id];
    unread.last_time = server_time;
    if (!is_read) ++unread.unread_num;
    EVENT_DEFINE::REFRESH_TEMP_CHANNEL_UNREAD.Raise();
}
void PrivateChats::RemoveUnreadNum(int32_t session_id) {
    if (UnreadOf(session_id) == 0) return;
    chat_unread.Change()[session_id].unread_num = 0;
    EVENT_DEFINE::REFRESH_TEMP_CHANNEL_UNREAD.Raise();
}
int32_t PrivateChats::UnreadOf(int32_t session_id) const {
    const UnreadInfo* unread = chat_unread->Find(session_id);
    return unread ? unread->unread_num : 0;
}

void PrivateChats::SetBannedByUser(int32_t session_id, bool is_banned) {
    if (IsBannedByUser(session_id) == is_banned) return;
    is_banned ? banned_by_user.Change().Add(session_id) : banned_by_user.Change().Remove(session_id);
}

}  // namespace game
