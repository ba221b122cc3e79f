#include "ui/chat/chat_friend_ui.h"

#include <algorithm>
#include <utility>

#include "app/chat/chat_data_manager.h"
#include "app/chat/chat_events.h"
#include "app/services/red_dot_manager.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/guild.h"
#include "app/stores/people/people_events.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/chat.h"
#include "net/messages/friends.h"
#include "ui/base/stands_for.h"
#include "ui/base/ui_utils.h"
#include "ui/players/worn_name.h"

namespace game {

FIELDS(ChatFriendItem, choose_button, icon_item, online, name_text, offline_txt);
FIELDS(ChatFriendUI, friend_count, friend_button, friend_lately_button, friendChatIconBasicGridAdapter,
       remove_button);

// ---- one of them

void ChatFriendItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, Bind<&ChatFriendItem::Choose>(this));
}

void ChatFriendItem::SetData(const ChatPartner& partner) {
    constexpr float pale = 0.5f;
    session_id_ = partner.player.session_id;
    StandsFor::On(this)->Set(session_id_);
    icon_item->SetData(partner.player);
    ShowPlayerName(name_text, partner.player.name, partner.player.ornaments);
    online.SetActive(partner.is_there);
    offline_txt.SetActive(partner.is_away);
    choose_button->SetStyle(partner.is_chosen ? Button::Style::Chosen : Button::Style::Quiet);
    engine::Area::Of(Object())->SetOpacity(partner.is_away && !partner.is_chosen ? pale : 1);
    RedDotManager::ShowRedDot(Object(), partner.has_unread, {-8, -8});
}

void ChatFriendItem::Choose() {
    if (auto* page = Object().GetAbove<ChatFriendUI>()) page->Choose(session_id_);
}

// ---- all

void ChatFriendUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(friend_button, [this] { Unfold(People::Friends, current_choose_friend_session_id); });
    Listen(friend_lately_button, [this] { Unfold(People::LatelyFriends, PlayerCard::nobody); });
    Listen(remove_button, [this] {
        const int32_t removed = std::exchange(current_choose_friend_session_id, PlayerCard::nobody);
        ChatDataManager::Instance().RemoveTempPlayerAndRefresh(removed);
    });
    Listen(EVENT_DEFINE::UPDATE_RRIEND, Bind<&ChatFriendUI::TakeFriends>(this));
    Listen(EVENT_DEFINE::REFRESH_TEMP_USER_LIST, Bind<&ChatFriendUI::Reload>(this));
    const Callback<void()> show_guild = [this] {
        if (people_ == People::Guild) Reload();
    };
    for (const auto& changed : {EVENT_DEFINE::UPDATE_GUILD_INFO, EVENT_DEFINE::GUILD_REFRESH_UPDATE_MEMBER,
                                EVENT_DEFINE::GUILD_NONE})
        Listen(changed, show_guild);
    Listen(EVENT_DEFINE::REFRESH_TEMP_CHANNEL_UNREAD, Bind<&ChatFriendUI::Show>(this));
}

void ChatFriendUI::OpenFriend(int32_t session_id) {
    ChatDataManager::Instance().RefreshLatelyFriendList();
    Server::Send(C2S_MESSAGE_TYPE::GET_FRIEND_LIST);
    has_asked_ = true;
    Open(People::Friends, session_id);
}
void ChatFriendUI::OpenTemp(int32_t session_id, bool is_check_banned) {
    is_check_banned_ = is_check_banned;
    Open(People::Strangers, session_id);
}
void ChatFriendUI::OpenGuild() {
    Store<Guild>().AskForMembers();
    Open(People::Guild, PlayerCard::nobody);
}

void ChatFriendUI::Open(People people, int32_t session_id) {
    people_ = people;
    current_choose_friend_session_id = session_id;
    looks_for_chosen_ = true;
    Object().SetActive(true);
    Reload();
}

void ChatFriendUI::Unfold(People people, int32_t session_id) {
    people_ == people ? Open(People::Folded, PlayerCard::nobody) : Open(people, session_id);
}

// Who has moved on to look for somebody else isn't taken back.
void ChatFriendUI::TakeFriends() {
    looks_for_chosen_ |= std::exchange(has_asked_, false) && IsChosenSeen();
    Reload();
}

bool ChatFriendUI::IsChosenSeen() const {
    const auto* list = friendChatIconBasicGridAdapter->Object().Get<engine::ListView>();
    const auto chosen =
        std::ranges::find(players_, current_choose_friend_session_id, &PlayerCard::session_id);
    return list && chosen != players_.end() && list->RowOf(static_cast<int>(chosen - players_.begin()));
}

void ChatFriendUI::Reload() {
    const ChatDataManager& chats = ChatDataManager::Instance();
    players_.clear();
    const auto add = [this](const auto& players) {
        for (const auto& player : players) players_.push_back(CardOf(player));
    };
    if (people_ == People::Friends) add(chats.GetCustomSortFriends());
    if (people_ == People::LatelyFriends) add(chats.GetLatelyFriendData());
    if (people_ == People::Strangers) add(chats.GetTempChatList());
    if (people_ == People::Guild) {
        add(Store<Guild>().guild_info.members);
        std::erase_if(players_, [](const PlayerCard& player) { return player.online == 0; });
        return Show();
    }
    // When the chosen player has gone, nobody takes his place, as the text that is being typed was for him
    // alone.
    const bool is_there =
        std::ranges::count(players_, current_choose_friend_session_id, &PlayerCard::session_id) > 0;
    const bool takes_first = current_choose_friend_session_id == PlayerCard::nobody && !players_.empty();
    if (!is_there) {
        current_choose_friend_session_id = takes_first ? players_.front().session_id : PlayerCard::nobody;
        looks_for_chosen_ = true;
    }
    Choose(current_choose_friend_session_id);
}

void ChatFriendUI::Choose(int32_t session_id) {
    // The list of the guild only shows who is there: nobody can be chosen.
    if (people_ == People::Guild) return;
    const bool is_friend = people_ != People::Strangers;
    current_choose_friend_session_id = session_id;
    ChatDataManager& chats = ChatDataManager::Instance();
    chats.SetCurrentChannelType(
        is_friend ? ChatChannelType::Chat_Channel_Friend : ChatChannelType::Chat_Channel_Temp, session_id);
    chats.RemoveUnreadNum(session_id);
    if (is_friend) {
        EVENT_DEFINE::CHOOSE_FRIEND.Raise(session_id, UIUtils::GetBattleCanvas() != nullptr);
    } else {
        EVENT_DEFINE::CHOOSE_TEMP.Raise(session_id);
        if (is_check_banned_ && session_id > 0) CheckBanned();
    }
    Show();
}

// Asks the server whether this stranger has blocked the player. The answer is only needed when he writes to
// him.
void ChatFriendUI::CheckBanned() {
    constexpr int32_t only_to_know = -1;
    Server::Send(C2S_MESSAGE_TYPE::CHAT_TEMP_CHECK_CHANNEL,
                 {.session_id = current_choose_friend_session_id, .type = only_to_know});
}

void ChatFriendUI::Show() {
    const bool is_of_friends = people_ != People::Strangers && people_ != People::Guild;
    const ChatDataManager& chats = ChatDataManager::Instance();
    friend_button.SetActive(is_of_friends);
    friend_lately_button.SetActive(is_of_friends);
    friend_button->SetStyle(people_ == People::Friends ? Button::Style::Chosen : Button::Style::Quiet);
    friend_lately_button->SetStyle(people_ == People::LatelyFriends ? Button::Style::Chosen
                                                                    : Button::Style::Quiet);
    remove_button.SetActive(people_ == People::Strangers && current_choose_friend_session_id > 0);
    friend_count.SetActive(!is_of_friends);
    friend_count->SetValue(TextOf(people_ == People::Guild ? "CHAT_ONLINE" : "CHAT_STRANGERS",
                                  {std::to_string(players_.size())}));
    const std::vector<S2C_FriendVO>& friends = Store<Friends>().GetFriends();
    const auto online = std::ranges::count_if(friends, [](const S2C_FriendVO& one) { return one.state > 0; });
    friend_button->SetLabel(engine::Concat(TextOf("CHAT_ALL_FRIENDS"), ' ', online, '/', friends.size()));
    std::vector<ChatPartner> partners;
    for (const PlayerCard& player : players_) {
        partners.push_back({.player = player,
                            .is_chosen = player.session_id == current_choose_friend_session_id,
                            // The server doesn't tell whether strangers are online.
                            .is_there = people_ != People::Strangers && player.online != 0,
                            .is_away = people_ != People::Strangers && player.online == 0,
                            .has_unread = people_ != People::Guild && chats.UnreadOf(player.session_id) > 0});
    }
    // In the order of People.
    static constexpr const char* nobody[] = {"CHAT_ROOM_TIPS_1", "CHAT_NOT_LATELY", "CHAT_ROOM_TIPS_3",
                                             "CHAT_ROOM_TIPS_2", ""};
    if (auto* list = friendChatIconBasicGridAdapter->Object().Get<engine::ListView>())
        list->SetEmptyText(TextOf(nobody[static_cast<size_t>(people_)]));
    FillLater(friendChatIconBasicGridAdapter, [this, partners] {
        friendChatIconBasicGridAdapter->SetData(partners);
        const auto chosen = std::ranges::find(partners, true, &ChatPartner::is_chosen);
        if (std::exchange(looks_for_chosen_, false) && chosen != partners.end())
            friendChatIconBasicGridAdapter->ScrollTo(static_cast<int>(chosen - partners.begin()));
    });
}

}  // namespace game
