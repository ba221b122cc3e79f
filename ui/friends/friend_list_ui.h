#pragma once

#include <string>
#include <vector>

#include "engine/ui/input_field.h"
#include "net/messages/friends_records.h"
#include "ui/friends/friend_add_ui.h"
#include "ui/friends/friend_apply_ui.h"
#include "ui/friends/friend_row.h"
#include "ui/lists/list_adapter.h"

namespace game {

class FriendItem : public FriendRow {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const S2C_FriendVO& player);

    Widget<Picture> online_dot;
    Widget<Button> chat_button;

  private:
    PlayerCard card_;
};
struct FriendListGridAdapter : ListOf<S2C_FriendVO, FriendItem> {};

// The player's friends, and below them the next player who wants to be one.
class FriendListUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }
    static void Ask();
    // During a search only friends who match are shown.
    void GetFriendList(const std::vector<S2C_FriendVO>& players);
    bool GetSearchState() const { return !wanted_.empty(); }

    Widget<engine::InputField> inputField;
    Widget<Button> find_button, reset_button;
    Widget<FriendListGridAdapter> gridAdapter;
    Widget<Text> no_friend_gob;
    Widget<NextApplyItem> next_apply_item;
    Widget<FindResultUI> findResultUI;  // friends whom the server has found

  private:
    void Find();
    void Reset();
    void TakeFound(const S2C_FriendList& found);
    void ShowNextApply();

    std::string wanted_;  // whom the list shows; empty for all
    engine::AreaLayout list_place_;
};

}  // namespace game
