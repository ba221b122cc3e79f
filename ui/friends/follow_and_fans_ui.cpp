#include "ui/friends/follow_and_fans_ui.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <string>
#include <string_view>

#include "app/services/player_actions.h"
#include "app/states/state_events.h"
#include "app/stores/people/friends.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/friends.h"
#include "ui/base/tab_pages.h"
#include "ui/base/target_follower.h"

namespace game {

FIELDS(FollowAndFansUI, btn_bg_close, btn_close, follow_button, fans_button, drop_down, follow_toggle,
       followAndFansListAdapter, no_friend_gob, In(page_gob, left_btn, page_text, right_btn),
       Hidden(In(follow_list_gob, list_close_button,
                 In(list_gob, special_follow_button, remind_button, unfollow_button))));

namespace {

using enum FOLLOW_FANS_TYPE;

// Keys of names, in the order of FOLLOW_FANS_TYPE.
constexpr const char* names_of_orders[] = {"",
                                           "FRIEND_ORDER_LEVEL",
                                           "FRIEND_ORDER_RANK",
                                           "FRIEND_ORDER_FANS",
                                           "FRIEND_ORDER_ONLINE",
                                           "FRIEND_ORDER_TIME",
                                           "FRIEND_ORDER_RECENTLY"};

}  // namespace

const FollowAndFansUI::List& FollowAndFansUI::ListOf(Relation kind) const {
    static const List follows = {.orders = {TYPE_ONLINE, TYPE_FOLLOW_TIME, TYPE_RANK, TYPE_CONCAT_RECENTLY},
                                 .empty_text = "SOCIAL_CANTACT_2",
                                 .is_in_profile = true};
    static const List fans = {
        .orders = follows.orders, .empty_text = "SOCIAL_CANTACT_3", .is_in_profile = true};
    return kind == Relation::Follows ? follows : fans;
}
const FollowAndFansUI::List& FriendFollowAndFansUI::ListOf(Relation kind) const {
    static const List follows = {.orders = {TYPE_ONLINE, TYPE_FOLLOW_TIME, TYPE_RANK, TYPE_CONCAT_RECENTLY},
                                 .empty_text = "SOCIAL_CANTACT_2"};
    static const List fans = {.orders = {TYPE_LEVEL, TYPE_RANK, TYPE_FANS_COUNT},
                              .empty_text = "SOCIAL_CANTACT_3",
                              .shows_new = true};
    return kind == Relation::Follows ? follows : fans;
}

void FollowAndFansUI::OnShow() {
    BasicUIScreen::OnShow();
    const auto tabs = TabPages::On(engine::Ref<engine::Component>(this));
    tabs->chosen = Bind<&FollowAndFansUI::OpenTab>(this);
    tabs->SetTabs({{.button = follow_button}, {.button = fans_button}});
    follow_toggle->SetOnSilently(false);
    CloseButtonList();
    for (const Widget<Button>& button : {btn_bg_close, btn_close})
        Listen(button, Bind<&FollowAndFansUI::Close>(this));
    Listen(drop_down, Callback<void(int)>(Bind<&FollowAndFansUI::ChangeOrder>(this)));
    Listen(follow_toggle, Callback<void(bool)>([this](bool) { AskAgain(); }));
    Listen(left_btn, [this] {
        if (asked_page_ > 1) TurnTo(asked_page_ - 1);
    });
    Listen(right_btn, [this] {
        if (asked_page_ < total_page_) TurnTo(asked_page_ + 1);
    });

    using namespace S2C_MESSAGE_TYPE;
    for (const auto& changed : {FOLLOW, UNFOLLOW, SPECIAL_FOLLOW, CANCEL_SPECIAL_FOLLOW})
        Listen(changed, Bind<&FollowAndFansUI::AskAgain>(this));
    for (const auto& changed : {ONLINE_REMIND, CANCEL_ONLINE_REMIND})
        Listen(changed, Bind<&FollowAndFansUI::AskAgain>(this));

    Listen(EVENT_DEFINE::INDIVIDUA_OPEN_FOLLOW_BUTTON_LIST, Bind<&FollowAndFansUI::OpenButtonList>(this));
    Listen(list_close_button, Bind<&FollowAndFansUI::CloseButtonList>(this));
    const auto act = [this](const Widget<Button>& button, auto action) {
        Listen(button, [this, action] {
            CloseButtonList();
            action(PlayerActions::Instance(), choose_info_);
        });
    };
    act(special_follow_button, [](PlayerActions& actions, const S2C_Relation& player) {
        actions.FollowClosely(player.session_id, !player.special_follow);
    });
    act(remind_button, [](PlayerActions& actions, const S2C_Relation& player) {
        actions.RemindOf(player.session_id, !player.online_remind);
    });
    act(unfollow_button,
        [](PlayerActions& actions, const S2C_Relation& player) { actions.Follow(player.session_id, false); });
}

void FollowAndFansUI::Open(Relation kind, int32_t session_id) {
    if (std::exchange(session_id_, session_id) != session_id) {
        for (const Relation other : {Relation::Follows, Relation::Fans}) ShowCount(other, {});
    }
    Object().SetActive(true);
    TabPages::On(engine::Ref<engine::Component>(this))->Select(static_cast<int>(kind));
}
void FriendFollowAndFansUI::Open(int32_t page) {
    FollowAndFansUI::Open(page == 1 ? Relation::Fans : Relation::Follows,
                          Store<UserCurrentDBVO>().session_id);
}

void FollowAndFansUI::ShowCount(Relation kind, std::optional<int64_t> count) {
    const Widget<Button>& tab = kind == Relation::Follows ? follow_button : fans_button;
    const std::string name = TextOf(kind == Relation::Follows ? "FRIEND_FOLLOWS" : "FRIEND_FANS");
    tab->SetLabel(count ? engine::Concat(name, ' ', *count) : name);
}

void FollowAndFansUI::OpenTab(int tab) {
    kind_ = static_cast<Relation>(tab);
    CloseButtonList();
    follow_toggle.SetActive(kind_ == Relation::Follows);
    std::vector<std::string> orders;
    for (const FOLLOW_FANS_TYPE order : ListOf(kind_).orders)
        orders.push_back(TextOf(names_of_orders[static_cast<size_t>(order)]));
    drop_down->SetOptions(std::move(orders));
    drop_down->SetValueSilently(sort_types_[static_cast<size_t>(tab)]);
    // Empties the list, so that it doesn't show players of the other tab until the answer is there.
    page_gob.SetActive(false);
    no_friend_gob.SetActive(false);
    players_.clear();
    FillLater(followAndFansListAdapter, [list = followAndFansListAdapter] { list->SetData({}); });
    Ask(1);
}

void FollowAndFansUI::ChangeOrder(int order) {
    if (ListOf(kind_).is_in_profile) sort_types_.fill(order);
    sort_types_[static_cast<size_t>(kind_)] = order;
    AskAgain();
}

void FollowAndFansUI::TurnTo(int64_t page) {
    followAndFansListAdapter->SetNormalizedPosition(1);
    Ask(page);
}

void FollowAndFansUI::Ask(int64_t page) {
    asked_page_ = page;
    const std::vector<FOLLOW_FANS_TYPE>& orders = ListOf(kind_).orders;
    const auto chosen = static_cast<size_t>(sort_types_[static_cast<size_t>(kind_)]);
    question_.Ask(*this, C2S_MESSAGE_TYPE::RELATIONSHIP,
                  {.type = static_cast<int32_t>(kind_) + 1,
                   .order_type = chosen < orders.size() ? static_cast<int32_t>(orders[chosen]) : 0,
                   .need_mutual_follow = kind_ == Relation::Follows && follow_toggle->On(),
                   .page = static_cast<int32_t>(page),
                   .target_session_id = session_id_},
                  S2C_MESSAGE_TYPE::RELATIONSHIP,
                  [this, page](const S2C_Relations& answer) { Take(page, answer); });
}

void FollowAndFansUI::Take(int64_t page, const S2C_Relations& answer) {
    constexpr int64_t rows = 20;  // of a page
    players_ = answer.relations;
    current_page_ = page;
    total_page_ = std::max<int64_t>((answer.count + rows - 1) / rows, 1);
    // This page has lost its last player, so the last page that is left is asked for.
    if (current_page_ > total_page_) return Ask(total_page_);
    ShowCount(kind_, answer.count);
    page_gob.SetActive(!players_.empty());
    page_text->SetValue(engine::Concat(current_page_, '/', total_page_));
    left_btn->SetInteractable(current_page_ > 1);
    right_btn->SetInteractable(current_page_ < total_page_);
    ShowList();
}

void FollowAndFansUI::ShowList() {
    const List& list = ListOf(kind_);
    std::vector<S2C_Relation> players = players_;
    no_friend_gob->SetValue(TextOf(list.empty_text));
    no_friend_gob.SetActive(players.empty());
    if (list.is_in_profile)
        std::stable_partition(players.begin(), players.end(), std::mem_fn(&S2C_Relation::special_follow));
    // New followers are only marked once, on the first page.
    tolvi::OrderedSet<int32_t>& fans = Store<Friends>().fan_session_ids;
    const bool tells_new = list.shows_new && current_page_ == 1;
    const bool is_own = session_id_ == Store<UserCurrentDBVO>().session_id;
    std::vector<RelationRow> rows;
    for (S2C_Relation& player : players) {
        const bool is_new = tells_new && fans.Has(player.session_id);
        rows.push_back({.player = std::move(player),
                        .kind = kind_,
                        .is_new = is_new,
                        .is_own = is_own,
                        .is_in_profile = list.is_in_profile});
    }
    if (tells_new) fans.Clear();
    FillLater(followAndFansListAdapter,
              [adapter = followAndFansListAdapter, rows] { adapter->SetData(rows); });
}

void FollowAndFansUI::OpenButtonList(const engine::Ref<FollowAndFansItem>& row) {
    const auto player = std::ranges::find(players_, row->Id(), &S2C_Relation::session_id);
    if (player == players_.end()) return;
    choose_info_ = *player;
    follow_list_gob.SetActive(true);
    TargetFollower::On(list_gob)->Follow(engine::Ref<engine::Component>(row));
    special_follow_button->SetLabel(TextOf(player->special_follow ? "SYSTEM_TIPS_208" : "SYSTEM_TIPS_209"));
    remind_button->SetLabel(TextOf(player->online_remind ? "FRIEND_REMIND_NO_MORE" : "FRIEND_REMIND"));
}

}  // namespace game
