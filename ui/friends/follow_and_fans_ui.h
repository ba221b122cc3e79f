#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

#include "app/stores/question.h"
#include "engine/ui/drop_down.h"
#include "ui/friends/follow_and_fans_item.h"

namespace game {

// Orders that the server can list players in.
enum class FOLLOW_FANS_TYPE : int32_t {
    TYPE_LEVEL = 1,
    TYPE_RANK = 2,
    TYPE_FANS_COUNT = 3,
    TYPE_ONLINE = 4,
    TYPE_FOLLOW_TIME = 5,
    TYPE_CONCAT_RECENTLY = 6,
};

// Players whom somebody follows, and who follow him, page by page.
//
//     HallScreens::Open<FollowAndFansUI>([=](FollowAndFansUI& screen) { screen.Open(Relation::Fans, player);
//     });
class FollowAndFansUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(Relation kind, int32_t session_id);
    void Close() { Object().SetActive(false); }
    Relation Kind() const { return kind_; }
    // How many he has, as far as it's known.
    void ShowCount(Relation kind, std::optional<int64_t> count);

    Widget<Button> btn_bg_close, btn_close;
    Widget<Button> follow_button, fans_button;
    Widget<engine::DropDown> drop_down;
    Widget<Toggle> follow_toggle;  // only those who follow him, too
    Widget<FollowAndFansListAdapter> followAndFansListAdapter;
    Widget<Text> no_friend_gob;
    Widget<SceneObject> page_gob;
    Widget<Button> left_btn, right_btn;
    Widget<Text> page_text;
    Widget<SceneObject> follow_list_gob;  // over the row of somebody whom he follows
    Widget<Button> list_close_button;     // all around it
    Widget<SceneObject> list_gob;
    Widget<Button> special_follow_button, remind_button, unfollow_button;

  protected:
    struct List {
        std::vector<FOLLOW_FANS_TYPE> orders;
        const char* empty_text;
        bool is_in_profile = false;  // where the closest stand first
        bool shows_new = false;
    };
    virtual const List& ListOf(Relation kind) const;

  private:
    void OpenTab(int tab);
    void ChangeOrder(int order);
    void TurnTo(int64_t page);
    void Ask(int64_t page);
    // The player may have turned the page meanwhile.
    void AskAgain() { Ask(asked_page_); }
    void Take(int64_t page, const S2C_Relations& answer);
    void ShowList();
    void OpenButtonList(const engine::Ref<FollowAndFansItem>& row);
    void CloseButtonList() { follow_list_gob.SetActive(false); }

    int32_t session_id_ = PlayerCard::nobody;
    Relation kind_ = Relation::Follows;
    std::array<int, 2> sort_types_{};  // order that the player has chosen for each list
    Question question_;
    std::vector<S2C_Relation> players_;  // of the page that is shown
    int64_t current_page_ = 1, total_page_ = 1;
    int64_t asked_page_ = 1;    // last; the next press counts from there
    S2C_Relation choose_info_;  // the player whose buttons are open
};

// The player's own lists, in the friends' window.
class FriendFollowAndFansUI : public FollowAndFansUI {
  public:
    void Open(int32_t page);

  protected:
    const List& ListOf(Relation kind) const override;
};

}  // namespace game
