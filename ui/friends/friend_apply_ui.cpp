#include "ui/friends/friend_apply_ui.h"

#include <algorithm>

#include "app/services/player_actions.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/people_events.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "engine/templates/fields.h"
#include "net/messages/friends.h"
#include "ui/lists/pull_for_more.h"

namespace game {

void FriendApplyItem::ListFields(engine::FieldList& list) {
    FriendRow::ListFields(list);
    list.Add(NAMED_FIELDS(refuse_button, agree_button));
}
void NextApplyItem::ListFields(engine::FieldList& list) {
    FriendApplyItem::ListFields(list);
    list.Add(NAMED_FIELDS(others_text));
}
FIELDS(FriendApplyUI, gridAdapter, no_friend_gob);

void FriendApplyItem::OnShow() {
    FriendRow::OnShow();
    Listen(refuse_button, [this] { PlayerActions::Instance().Answer(Player(), false); });
    Listen(agree_button, [this] { PlayerActions::Instance().Answer(Player(), true); });
}

void NextApplyItem::SetData(const S2C_NewFriendApply& player, size_t others) {
    FriendRow::SetData(CardOf(player));
    others_text->SetValue(others == 0 ? "" : TextOf("FRIEND_OTHERS_ASK", {std::to_string(others)}));
}

void FriendApplyUI::OnCreate() {
    BasicUIScreen::OnCreate();
    player_list_.ask = Bind<&FriendApplyUI::Ask>(this);
    gridAdapter->drawn = Bind<&FriendApplyUI::OnDrawn>(this);
    PullForMore(gridAdapter, player_list_);
    ListenForLife(S2C_MESSAGE_TYPE::GET_APPLY_FRIEND_LIST, Bind<&FriendApplyUI::GetedFriendList>(this));
}

void FriendApplyUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::AGREE_REFUSE_FRIEND_ID, Bind<&FriendApplyUI::SetAgreeRefuseFriend>(this));
    Listen(S2C_MESSAGE_TYPE::BE_APPLYED_FRIEND, Bind<&FriendApplyUI::TakeNews>(this));
    // Whoever is blocked has been answered, too, and so has a player whom he himself has asked.
    Listen(S2C_MESSAGE_TYPE::BAN_USER_FRIEND,
           [this](const S2C_FriendList& blocked) { TakeSettled(blocked.friend_list); });
    Listen(EVENT_DEFINE::UPDATE_RRIEND,
           Callback<void()>([this] { TakeSettled(Store<Friends>().GetFriends()); }));
}

void FriendApplyUI::Open() {
    Object().SetActive(true);
    answered_.clear();
    player_list_.Start();
}

// Fewer rows are there than players have come.
void FriendApplyUI::OnDrawn(int row) {
    constexpr int rows_before_end = 10;
    if (row + rows_before_end >= gridAdapter->GetItemsCount()) player_list_.More();
}

// Players who have been answered are gone from the server's pages, so the next page follows from how many
// still wait. If that one has brought nobody new, it's the one behind it.
void FriendApplyUI::Ask(int64_t behind_it) {
    page_ = static_cast<int32_t>(brings_nobody_ ? behind_it : Waiting().size() / rows_ + 1);
    Server::Send(C2S_MESSAGE_TYPE::GET_APPLY_FRIEND_LIST, {.int_value = page_});
}

void FriendApplyUI::GetedFriendList(const S2C_FriendList& list) {
    const size_t before = Waiting().size();
    if (!player_list_.Take(list.friend_list, page_ < list.all_page ? page_ + 1 : 0)) return;
    brings_nobody_ = Waiting().size() == before;
    if (page_ == 1 && list.all_page > 1) rows_ = std::max<size_t>(list.friend_list.size(), 1);
    Show();
}

void FriendApplyUI::SetAgreeRefuseFriend(int32_t player, bool) {
    answered_.insert(player);
    Show();
}

// Where more players wait than there are on a page, others come with the next ones, if there are any.
void FriendApplyUI::TakeNews(const S2C_NewFriendApply& player) {
    constexpr int64_t no_more = 0;
    answered_.erase(player.session_id);
    if (Waiting().size() < rows_ || player_list_.Page() == no_more) player_list_.Start();
}

void FriendApplyUI::TakeSettled(const std::vector<S2C_FriendVO>& players) {
    const size_t before = Waiting().size();
    for (const S2C_FriendVO& player : players) answered_.insert(player.pannel.session_id);
    if (Waiting().size() != before) Show();
}

// The pages may overlap, so each player gets only one row.
std::vector<S2C_FriendVO> FriendApplyUI::Waiting() const {
    std::set<int32_t> known = answered_;
    std::vector<S2C_FriendVO> waiting;
    for (const S2C_FriendVO& player : player_list_.Items()) {
        if (known.insert(player.pannel.session_id).second) waiting.push_back(player);
    }
    return waiting;
}

void FriendApplyUI::Show() {
    const std::vector<S2C_FriendVO> waiting = Waiting();
    no_friend_gob->SetValue(TextOf("SOCIAL_CANTACT_5"));
    no_friend_gob.SetActive(waiting.empty());
    if (waiting.empty()) player_list_.More();
    FillLater(gridAdapter, [list = gridAdapter, waiting] { list->SetData(waiting); });
}

}  // namespace game
