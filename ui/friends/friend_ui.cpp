#include "ui/friends/friend_ui.h"

#include <algorithm>
#include <string>
#include <vector>

#include "app/services/red_dot_manager.h"
#include "app/states/state_events.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/people_events.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/friends.h"
#include "net/messages/profile.h"
#include "ui/base/tab_pages.h"

namespace game {

FIELDS(FriendUI, friendInfoUI, friend_count, online_count, goldItem, diamondItem, recharge_button,
       list_button, follow_button, add_button, apply_button, black_button, friendListUI, follow_fansUI,
       friendAddUI, friendApplyUI, friendBlackUI, close_button);

void FriendUI::OnShow() {
    BasicUIScreen::OnShow();
    const auto tabs = TabPages::On(engine::Ref<engine::Component>(this));
    tabs->chosen = Bind<&FriendUI::OpenPage>(this);
    // The tabs in the order of Page.
    tabs->SetTabs({{.button = list_button, .page = engine::Ref(friendListUI->Object())},
                   {.button = follow_button, .page = engine::Ref(follow_fansUI->Object())},
                   {.button = add_button, .page = engine::Ref(friendAddUI->Object())},
                   {.button = apply_button, .page = engine::Ref(friendApplyUI->Object())},
                   {.button = black_button, .page = engine::Ref(friendBlackUI->Object())}});
    RedDotManager::Instance().Register(RedDotType::FRIEND_REQUEST, apply_button->Object(), {-8, -6});
    Listen(recharge_button, Bind<&FriendUI::OpenShopButtonClick>(this));
    Listen(EVENT_DEFINE::UPDATE_RRIEND, Bind<&FriendUI::GetFriendList>(this));
    Listen(EVENT_DEFINE::SHOW_MEMBER_INFO_FRIEND, Bind<&FriendUI::OpenMemberInfoUI>(this));
    // These messages change what the list of friends shows, so it's asked for again.
    for (const auto& changed : {S2C_MESSAGE_TYPE::FOLLOW, S2C_MESSAGE_TYPE::UNFOLLOW})
        Listen(changed, Bind<&FriendListUI::Ask>());
    Listen(S2C_MESSAGE_TYPE::USER_LIKE, Bind<&FriendListUI::Ask>());
    Listen(EVENT_DEFINE::RECONNECT_SUCCESS, Bind<&FriendListUI::Ask>());  // what has changed may be lost
    SetResource();
    GetFriendList();
}

void FriendUI::OnHide() {
    BasicUIScreen::OnHide();
    current_page_ = nothing;
    is_stranger_ = false;
}

void FriendUI::Open(int32_t page, int32_t child_page) {
    Object().SetActive(true);
    if (!is_init) {
        return SetPage(last_page_, last_page_ == find ? friendAddUI->LastPage()
                                                      : static_cast<int32_t>(follow_fansUI->Kind()));
    }
    SetPage(page, child_page);
}

void FriendUI::SetPage(int32_t page, int32_t child_page) {
    child_page_ = child_page;
    const bool is_there = page > friends && page <= blocked;
    TabPages::On(engine::Ref<engine::Component>(this))->Select(is_there ? page : friends);
    child_page_ = 0;
}

void FriendUI::OpenPage(int page) {
    current_page_ = last_page_ = page;
    if (page == friends) {
        friendListUI->Open();
        ShowFriend();
    }
    // Nobody of these pages has been touched yet.
    if (page != friends) friendInfoUI.SetActive(false);
    if (page == relations) follow_fansUI->Open(child_page_);
    if (page == find) friendAddUI->Open(child_page_);
    if (page == applications) friendApplyUI->Open();
    if (page == blocked) friendBlackUI->Open();
}

void FriendUI::OpenShopButtonClick() {
    EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_SHOP");
}

void FriendUI::SetResource() {
    goldItem->SetHasData(static_cast<int32_t>(UserResourcesType::yin_liang), false);
    diamondItem->SetHasData(static_cast<int32_t>(UserResourcesType::gou_yu), false);
}

void FriendUI::GetFriendList() {
    const std::vector<S2C_FriendVO>& players = Store<Friends>().GetFriends();
    const auto online = std::ranges::count_if(players, [](const S2C_FriendVO& one) { return one.state > 0; });
    friend_count->SetValue(
        engine::Concat(players.size(), '/', SettingOr(SYSTEMCONFIG_ID::FRIEND_LIST_LIMIT, 0)));
    online_count->SetValue(TextOf("FRIENDS_ONLINE", {std::to_string(online)}));
    friendListUI->GetFriendList(players);

    // The player may be looking at somebody else: on other pages, and here at one who waits for an answer.
    const bool looks_elsewhere = is_stranger_ && !Store<Friends>().IsHasFriend(member_sessionid);
    if (current_page_ <= friends && !looks_elsewhere) ShowFriend();
}

// Shows the same friend as before, or the first one if he is no friend any more.
void FriendUI::ShowFriend() {
    is_stranger_ = false;
    const std::vector<S2C_FriendVO>& players = Store<Friends>().GetFriends();
    if (!Store<Friends>().IsHasFriend(member_sessionid))
        member_sessionid = players.empty() ? PlayerCard::nobody : players[0].pannel.session_id;
    friendInfoUI.SetActive(!players.empty());
    if (!players.empty()) EVENT_DEFINE::SHOW_MEMBER_INFO_FRIEND.Raise(member_sessionid);
}

// The data of friends is there; about anybody else the server is asked.
void FriendUI::OpenMemberInfoUI(int32_t player) {
    member_sessionid = player;
    const std::vector<S2C_FriendVO>& players = Store<Friends>().GetFriends();
    const auto one = std::ranges::find(
        players, player, [](const S2C_FriendVO& friend_vo) { return friend_vo.pannel.session_id; });
    is_stranger_ = one == players.end();
    is_stranger_ ? friendInfoUI->Open(player) : friendInfoUI->Look(one->pannel);
}

void FriendUI::ShowMember(const S2C_SimplePannel& panel) {
    member_sessionid = panel.session_id;
    friendInfoUI->Look(panel);
}

}  // namespace game
