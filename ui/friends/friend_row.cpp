#include "ui/friends/friend_row.h"

#include "engine/templates/fields.h"
#include "ui/friends/friend_ui.h"

namespace game {

void FriendRow::ListFields(engine::FieldList& list) {
    list.Add(NAMED_FIELDS(row_button));
    PlayerRow::ListFields(list);
    list.Add(NAMED_FIELDS(rank_icon_item));
}

void FriendRow::OnShow() {
    PlayerRow::OnShow();
    Listen(row_button, [this] { Choose(); });
    Listen(EVENT_DEFINE::SHOW_MEMBER_INFO_FRIEND, Bind<&FriendRow::ShowChosen>(this));
}

void FriendRow::SetData(const PlayerCard& card) {
    PlayerRow::SetData(card);
    rank_icon_item.SetActive(card.rank.has_value());
    if (card.rank) rank_icon_item->SetRankLine(*card.rank);
    const FriendUI* window = Object().GetAbove<FriendUI>();
    const bool shows_somebody = window && window->friendInfoUI.Active();
    ShowChosen(shows_somebody ? window->member_sessionid : PlayerCard::nobody);
}

void FriendRow::ShowChosen(int32_t player) {
    row_button->SetStyle(player == Player() ? Button::Style::Chosen : Button::Style::Row);
}

}  // namespace game
