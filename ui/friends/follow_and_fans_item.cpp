#include "ui/friends/follow_and_fans_item.h"

#include "app/chat/chat_sender.h"
#include "app/states/state_events.h"
#include "app/stores/people/friends.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "engine/templates/fields.h"

namespace game {

void FollowAndFansItem::ListFields(engine::FieldList& list) {
    FriendRow::ListFields(list);
    list.Add(NAMED_FIELDS(special_gob, new_gob, counts_text, more_button, chat_button));
}

void FollowAndFansItem::OnShow() {
    FriendRow::OnShow();
    Listen(more_button, [this] { EVENT_DEFINE::INDIVIDUA_OPEN_FOLLOW_BUTTON_LIST.Raise(engine::Ref(this)); });
    Listen(chat_button, [this] { AskToChat(card_); });
}

void FollowAndFansItem::SetData(const RelationRow& row) {
    const S2C_Relation& player = row.player;
    const bool is_followed = row.kind == Relation::Follows;
    card_ = CardOf(player);
    FriendRow::SetData(card_);
    if (row.is_in_profile) guild_icon.SetActive(false);
    guild_name.SetActive(!row.is_in_profile);
    special_gob.SetActive(is_followed && player.special_follow);
    new_gob.SetActive(row.is_new);
    online_text.SetActive(is_followed || row.is_in_profile);
    counts_text.SetActive(!is_followed && !row.is_in_profile);
    counts_text->SetValue(TextOf("FRIEND_COUNTS", {GameUtils::GetSimpleValue(player.fans_count),
                                                   GameUtils::GetSimpleValue(player.follow_count)}));
    more_button.SetActive(is_followed && row.is_own);
    chat_button.SetActive(!Store<Friends>().IsHasBlackPlayer(player.session_id));
    chat_button->SetInteractable(WantsChatsWith(player.session_id));
}

void FollowAndFansItem::Choose() {
    EVENT_DEFINE::INDIVIDUA_OPEN_MAIN_PAGE_UI.Raise(Player(), false);
}

}  // namespace game
