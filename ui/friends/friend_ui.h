#pragma once

#include <cstdint>

#include "ui/friends/find_friend_ui.h"
#include "ui/friends/follow_and_fans_ui.h"
#include "ui/friends/friend_apply_ui.h"
#include "ui/friends/friend_black_ui.h"
#include "ui/friends/friend_info_ui.h"
#include "ui/friends/friend_list_ui.h"
#include "ui/rewards/currency_item.h"

namespace game {

// The friends' window: pages of players, and beside them the player who was touched there.
class FriendUI : public BasicUIScreen {
  public:
    // The numbers with which other screens open the pages.
    enum Page : int32_t { nothing = -1, friends, relations, find, applications, blocked };

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnHide() override;

    // Opens a page; `nothing` opens the one that the player has left, when he comes back from somebody's
    // page. `child_page` is a page within it.
    void Open(int32_t page, int32_t child_page);
    void Close() { Object().SetActive(false); }
    // An unknown page opens that of the friends.
    void SetPage(int32_t page, int32_t child_page);
    int32_t GetCurrentPage() const { return current_page_; }
    void OpenShopButtonClick();
    // Shows a player beside the page. All of his data has to be there.
    void ShowMember(const S2C_SimplePannel& panel);

    Widget<Text> friend_count, online_count;
    Widget<CurrencyItem> goldItem, diamondItem;
    Widget<Button> recharge_button;
    Widget<Button> list_button, follow_button, add_button, apply_button, black_button;  // the tabs
    Widget<FriendInfoUI> friendInfoUI;
    Widget<FriendListUI> friendListUI;
    Widget<FriendFollowAndFansUI> follow_fansUI;
    Widget<FindFriendUI> friendAddUI;
    Widget<FriendApplyUI> friendApplyUI;
    Widget<FriendBlackUI> friendBlackUI;
    Widget<Button> close_button;

    int32_t member_sessionid = PlayerCard::nobody;  // the player who is shown beside the page
    bool is_init = true;                            // else it keeps its page when it's opened

  private:
    void OpenPage(int page);
    void SetResource();
    void GetFriendList();
    void ShowFriend();
    void OpenMemberInfoUI(int32_t player);

    int32_t current_page_ = nothing, last_page_ = friends, child_page_ = 0;
    bool is_stranger_ = false;  // who was touched last
};

}  // namespace game
