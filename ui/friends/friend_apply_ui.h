#pragma once

#include <set>
#include <vector>

#include "net/messages/friends_records.h"
#include "ui/friends/friend_row.h"
#include "ui/lists/list_adapter.h"
#include "ui/lists/paged_items.h"

namespace game {

// A player who wants to be a friend, with buttons for the answer.
class FriendApplyItem : public FriendRow {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const S2C_FriendVO& player) { FriendRow::SetData(CardOf(player)); }

    Widget<Button> refuse_button, agree_button;
};
struct FriendApplyGridAdapter : ListOf<S2C_FriendVO, FriendApplyItem> {};

// The player who has waited longest, below the list of friends. The server has only told who he is.
class NextApplyItem : public FriendApplyItem {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const S2C_NewFriendApply& player, size_t others);

    Widget<Text> others_text;
};

// All players who want to be friends, page by page.
class FriendApplyUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }
    void GetedFriendList(const S2C_FriendList& list);
    void SetAgreeRefuseFriend(int32_t player, bool agree);

    Widget<FriendApplyGridAdapter> gridAdapter;
    Widget<Text> no_friend_gob;

  private:
    void OnDrawn(int row);
    void Ask(int64_t behind_it);
    void TakeNews(const S2C_NewFriendApply& player);
    void TakeSettled(const std::vector<S2C_FriendVO>& players);
    std::vector<S2C_FriendVO> Waiting() const;
    void Show();

    PagedItems<S2C_FriendVO> player_list_;
    int32_t page_ = 1;            // the page that was asked for last
    size_t rows_ = 20;            // of a page; the first one tells
    bool brings_nobody_ = false;  // that page
    std::set<int32_t> answered_;
};

}  // namespace game
