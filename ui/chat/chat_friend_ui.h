#pragma once

#include <cstdint>
#include <vector>

#include "ui/lists/list_adapter.h"
#include "ui/players/player_icon_item.h"

namespace game {

// A player in the list beside the lines of a page.
struct ChatPartner {
    PlayerCard player;
    bool is_chosen = false;
    bool is_there = false, is_away = false;  // not told of strangers
    bool has_unread = false;
};

class ChatFriendItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const ChatPartner& partner);

    Widget<Button> choose_button;
    Widget<PlayerIconItem> icon_item;
    Widget<Picture> online;
    Widget<Text> name_text, offline_txt;

  private:
    void Choose();

    int32_t session_id_ = PlayerCard::nobody;
};
using ChatGuildUserItem = ChatFriendItem;
struct FriendChatIconBasicGridAdapter : ListOf<ChatPartner, ChatFriendItem> {};
using GuildChatIconBasicGridAdapter = FriendChatIconBasicGridAdapter;

// The players beside the lines: friends or strangers, with one of whom the player talks alone, or the members
// of his guild.
class ChatFriendUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Opens the list of friends with this one chosen; -1 for the first one.
    void OpenFriend(int32_t session_id);
    // Opens the list of strangers. `is_check_banned`: asks the server whether the chosen one has blocked the
    // player.
    void OpenTemp(int32_t session_id, bool is_check_banned);
    void OpenGuild();
    void Close() { Object().SetActive(false); }
    // Chooses a player, and raises CHOOSE_FRIEND or CHOOSE_TEMP.
    void Choose(int32_t session_id);

    int32_t current_choose_friend_session_id = PlayerCard::nobody;

    Widget<Text> friend_count;
    // All friends, or those of the last day. A press on the one whose list is open closes that, and nobody is
    // chosen.
    Widget<Button> friend_button, friend_lately_button;
    Widget<FriendChatIconBasicGridAdapter> friendChatIconBasicGridAdapter;
    Widget<Button> remove_button;  // the chat with a stranger

  private:
    enum class People { Friends, LatelyFriends, Strangers, Guild, Folded };

    void Open(People people, int32_t session_id);
    void Unfold(People people, int32_t session_id);
    void TakeFriends();
    bool IsChosenSeen() const;
    void Reload();
    void Show();
    void CheckBanned();

    People people_ = People::Friends;
    std::vector<PlayerCard> players_;  // in the order in which they were when they came
    bool is_check_banned_ = false;
    // Scrolls to the chosen player. Later the list stays where it is, as he may be looking for another one.
    bool looks_for_chosen_ = false;
    bool has_asked_ = false;  // for the friends, as the page was opened
};
using ChatGuildUI = ChatFriendUI;

}  // namespace game
