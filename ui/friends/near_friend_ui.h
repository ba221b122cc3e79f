#pragma once

#include "net/messages/friends_records.h"
#include "ui/friends/friend_row.h"
#include "ui/lists/list_adapter.h"
#include "ui/lists/paged_items.h"
#include "ui/main/hall_events.h"

namespace game {

class NearFriendItem : public FriendRow {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const S2C_Nearby& player);

    Widget<Text> distance_text;

  protected:
    void Choose() override { EVENT_DEFINE::INDIVIDUA_OPEN_USER_INFO.Raise(Player()); }
};
struct NearFriendListAdapter : ListOf<S2C_Nearby, NearFriendItem> {};

// Players nearby. The player only sees them if he tells where he is.
class NearFriendUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;

    void Open();

    Widget<NearFriendListAdapter> nearFriendListAdapter;
    Widget<Text> no_friend_gob;

  private:
    void GetNearFriend() { player_list_.Start(); }
    void Ask(int64_t page);
    void GetedNearFriend(const S2C_Nearbys& found);
    void ShowNobody(const char* why);

    PagedItems<S2C_Nearby> player_list_;
};

}  // namespace game
