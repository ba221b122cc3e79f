#include "ui/friends/interest_friend_ui.h"

#include <string>

#include "app/stores/user_db_manager.h"
#include "app/text/player_texts.h"
#include "app/text/text_of.h"
#include "config/managers/lobby/player_config_manager.h"
#include "engine/templates/fields.h"
#include "net/messages/friends.h"
#include "ui/friends/friend_add_ui.h"

namespace game {

void InterestFriendItem::ListFields(engine::FieldList& list) {
    list.Add(NAMED_FIELDS(coverImage));
    FriendRow::ListFields(list);
    list.Add(NAMED_FIELDS(follow_num, fans_num, type_text));
}
FIELDS(InterestFriendUI, item_list, btn_batch, no_friend_gob);

void InterestFriendItem::SetData(const S2C_RecommondFriend& player) {
    FriendRow::SetData(CardOf(player));
    if (PlayerTexts::IsTold(player.cover)) {
        SetUrlRawImage(coverImage, UserDBManager::Instance().domain + player.cover);
    } else {
        SetAddressableRawImage(coverImage, PlayerConfigManager::Instance().UsualCover());
    }
    follow_num->SetValue(std::to_string(player.follow_count));
    fans_num->SetValue(std::to_string(player.fans_count));
    type_text->SetValue(ReasonFor(player));
}

void InterestFriendUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_batch, Bind<&InterestFriendUI::OnBatch>(this));
}

void InterestFriendUI::Open() {
    Object().SetActive(true);
    Ask();
}

void InterestFriendUI::Ask() {
    players_.Ask(*this, C2S_MESSAGE_TYPE::RECOMMOND_FRIENTS, {}, S2C_MESSAGE_TYPE::RECOMMOND_FRIENTS,
                 Bind<&InterestFriendUI::GetedRecommondFriends>(this));
}

void InterestFriendUI::OnBatch() {
    first_ += item_list.size();
    if (first_ >= recommond_friends_.size()) return Ask();
    UpdateList();
}

void InterestFriendUI::GetedRecommondFriends(const S2C_RecommondFriends& found) {
    recommond_friends_ = found.players;
    first_ = 0;
    no_friend_gob->SetValue(TextOf("FRIEND_NOBODY_NEW"));
    no_friend_gob.SetActive(recommond_friends_.empty());
    UpdateList();
}

void InterestFriendUI::UpdateList() {
    for (size_t place = 0; place < item_list.size(); ++place) {
        const bool is_there = first_ + place < recommond_friends_.size();
        item_list[place].SetActive(is_there);
        if (is_there) item_list[place]->SetData(recommond_friends_[first_ + place]);
    }
}

}  // namespace game
