#include "ui/friends/friend_list_ui.h"

#include <algorithm>
#include <iterator>
#include <string_view>

#include "app/chat/chat_sender.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/people_events.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "engine/templates/fields.h"
#include "engine/ui/keyboard_focus.h"
#include "engine/ui/look.h"
#include "net/messages/friends.h"
#include "ui/base/ui_utils.h"

namespace game {

void FriendItem::ListFields(engine::FieldList& list) {
    FriendRow::ListFields(list);
    list.Add(NAMED_FIELDS(online_dot, chat_button));
}
FIELDS(FriendListUI, inputField, find_button, reset_button, gridAdapter, no_friend_gob,
       Hidden(next_apply_item), findResultUI);

namespace {

bool Contains(std::string_view text, std::string_view part) {
    const auto lower = [](char letter) {
        return letter >= 'A' && letter <= 'Z' ? static_cast<char>(letter - 'A' + 'a') : letter;
    };
    const auto same = [lower](char a, char b) { return lower(a) == lower(b); };
    return std::search(text.begin(), text.end(), part.begin(), part.end(), same) != text.end();
}

// Finds friends by their whole number, or by a part of their name.
std::vector<S2C_FriendVO> FriendsMatching(const std::vector<S2C_FriendVO>& players, std::string_view wanted) {
    std::vector<S2C_FriendVO> found;
    if (wanted.empty()) return found;
    std::ranges::copy_if(players, std::back_inserter(found), [wanted](const S2C_FriendVO& player) {
        return std::to_string(player.pannel.session_id) == wanted || Contains(player.pannel.name, wanted);
    });
    return found;
}

}  // namespace

void FriendItem::OnShow() {
    FriendRow::OnShow();
    Listen(chat_button, [this] { AskToChat(card_); });
}

void FriendItem::SetData(const S2C_FriendVO& player) {
    constexpr float pale = 0.6f;
    card_ = CardOf(player);
    FriendRow::SetData(card_);
    online_dot->SetTint(card_.online == 0 ? engine::look::bad : engine::look::good);
    engine::Area::Of(Object())->SetOpacity(card_.online == 0 ? pale : 1);
}

void FriendListUI::OnCreate() {
    BasicUIScreen::OnCreate();
    list_place_ = engine::Area::Of(gridAdapter->Object())->Layout();
}

void FriendListUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(find_button, Bind<&FriendListUI::Find>(this));
    Listen(reset_button, Bind<&FriendListUI::Reset>(this));
    Listen(EVENT_DEFINE::REFRESH_FRIEND_APPLY_TIPS, Bind<&FriendListUI::ShowNextApply>(this));
    inputField->Object().GetOrAdd<engine::EnterPresses>().button = find_button;
    Listen(S2C_MESSAGE_TYPE::SEARCH_FRIEND_BY_USER_NAME, Bind<&FriendListUI::TakeFound>(this));
    ShowNextApply();
    Reset();
}

void FriendListUI::Open() {
    Object().SetActive(true);
    Ask();
}
void FriendListUI::Ask() {
    Server::Send(C2S_MESSAGE_TYPE::GET_FRIEND_LIST);
}

void FriendListUI::GetFriendList(const std::vector<S2C_FriendVO>& players) {
    const std::vector<S2C_FriendVO> shown = GetSearchState() ? FriendsMatching(players, wanted_) : players;
    no_friend_gob->SetValue(TextOf("SOCIAL_CANTACT_1"));
    no_friend_gob.SetActive(players.empty());
    FillLater(gridAdapter, [list = gridAdapter, shown] { list->SetData(shown); });
}

void FriendListUI::Find() {
    const std::vector<S2C_FriendVO>& all = Store<Friends>().GetFriends();
    const std::string wanted = inputField->Trimmed();
    if (FriendsMatching(all, wanted).empty()) {
        wanted_.clear();  // the list stays until the next one comes
        return UIUtils::ShowTip("SYSTEM_TIPS_239");
    }
    wanted_ = wanted;
    reset_button.SetActive(true);
    GetFriendList(all);
}

void FriendListUI::Reset() {
    wanted_.clear();
    reset_button.SetActive(false);
    inputField->SetValueSilently("");
    GetFriendList(Store<Friends>().GetFriends());
}

void FriendListUI::TakeFound(const S2C_FriendList& found) {
    findResultUI->SetData(found);
}

// The player who waits for an answer takes the place of the last row.
void FriendListUI::ShowNextApply() {
    constexpr float row = 82;
    const std::vector<S2C_NewFriendApply>& waiting = Store<Friends>().friendApplyList;
    next_apply_item.SetActive(!waiting.empty());
    if (!waiting.empty()) next_apply_item->SetData(waiting.front(), waiting.size() - 1);
    engine::Area::Of(gridAdapter->Object())->SetLayout(list_place_.Shortened(waiting.empty() ? 0 : row));
}

}  // namespace game
