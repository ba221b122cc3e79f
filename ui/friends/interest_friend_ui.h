#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "app/stores/question.h"
#include "net/messages/friends_records.h"
#include "ui/friends/friend_row.h"
#include "ui/main/hall_events.h"

namespace game {

// A recommended player, as a card.
class InterestFriendItem : public FriendRow {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const S2C_RecommondFriend& player);

    Widget<Picture> coverImage;
    Widget<Text> follow_num, fans_num;
    Widget<Text> type_text;  // why he is here

  protected:
    void Choose() override { EVENT_DEFINE::INDIVIDUA_OPEN_USER_INFO.Raise(Player()); }
};

// Players whom the server recommends, a few at a time.
class InterestFriendUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    // Shows the next players; after the last ones, asks the server again.
    void OnBatch();

    std::array<Widget<InterestFriendItem>, 4> item_list;
    Widget<Button> btn_batch;
    Widget<Text> no_friend_gob;

  private:
    void Ask();
    void GetedRecommondFriends(const S2C_RecommondFriends& found);
    void UpdateList();

    Question players_;
    std::vector<S2C_RecommondFriend> recommond_friends_;
    size_t first_ = 0;  // of those who are seen
};

}  // namespace game
