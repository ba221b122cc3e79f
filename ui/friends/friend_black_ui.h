#pragma once

#include "net/messages/friends_records.h"
#include "ui/friends/friend_row.h"
#include "ui/lists/list_adapter.h"

namespace game {

class FriendBlackItem : public FriendRow {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const S2C_FriendVO& player) { FriendRow::SetData(CardOf(player)); }

    Widget<Button> delete_button;
};
struct FriendBlackListGridAdapter : ListOf<S2C_FriendVO, FriendBlackItem> {};

// Players whom this one has blocked; he can end that here.
class FriendBlackUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }
    void GetFriendList(const S2C_FriendList& list);

    Widget<Text> black_count;
    Widget<FriendBlackListGridAdapter> gridAdapter;
    Widget<Text> no_friend_gob;

  private:
    static void Ask();
};

}  // namespace game
