#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "app/stores/question.h"
#include "net/messages/friends_records.h"
#include "ui/friends/friend_row.h"
#include "ui/lists/list_adapter.h"

namespace game {

// Why the server recommends this player; empty for an unknown reason.
std::string ReasonFor(const S2C_RecommondFriend& player);

// A player who can be asked to be a friend.
class FriendAddItem : public FriendRow {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const S2C_RecommondFriend& player);

    Widget<Text> desc;  // why he is here
    Widget<Button> add_button;

  private:
    PlayerCard card_;
};
struct FriendAddGridAdapter : ListOf<S2C_RecommondFriend, FriendAddItem> {};

// Players whom the server recommends, the best first, or who were found by name.
class FriendAddUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }
    void GetFriendList(const S2C_RecommondFriends& found);
    void GetFindList(const S2C_FriendList& found);

    Widget<Text> title;
    Widget<FriendAddGridAdapter> gridAdapter;
    Widget<Text> no_friend_gob;

  private:
    void Show(std::string_view title_key, const std::vector<S2C_RecommondFriend>& players);
};

// Players whose name has the typed text, page by page.
class FindResultUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Asks the server. The answer opens the list: SetData.
    void Find(const std::string& name);
    void Open() { Object().SetActive(true); }
    void Close() {
        found_.Forget();
        Object().SetActive(false);
    }
    void SetData(const S2C_FriendList& list);

    Widget<Button> close_button, left_btn, right_btn;
    Widget<Text> num_txt;
    Widget<FriendAddGridAdapter> gridAdapter;

  private:
    struct Search {
        std::string name;
        int32_t page = 1;
    };
    void Ask(const Search& wanted);

    Question found_;
    Search shown_, asked_;  // a press counts from the page that was asked for last
    int32_t total_page_ = 1;
};

}  // namespace game
