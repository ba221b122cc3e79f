#include "ui/friends/friend_add_ui.h"

#include <algorithm>
#include <functional>
#include <string_view>

#include "app/services/player_actions.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/friends.h"
#include "ui/base/ui_utils.h"

namespace game {

void FriendAddItem::ListFields(engine::FieldList& list) {
    FriendRow::ListFields(list);
    list.Add(NAMED_FIELDS(desc, add_button));
}
FIELDS(FriendAddUI, title, gridAdapter, no_friend_gob);
FIELDS(FindResultUI, close_button, left_btn, num_txt, right_btn, gridAdapter);

namespace {

enum Reason : int32_t { none = -1, rank = 1, level = 2, friends = 3, fan = 4 };

// Converts a player who was found by name for the list of recommended ones: he has no reason.
S2C_RecommondFriend Found(const S2C_FriendVO& player) {
    const S2C_SimplePannel& panel = player.pannel;
    return {.session_id = panel.session_id,
            .image = panel.image,
            .name = panel.name,
            .gender = panel.gender,
            .rank_level_info = panel.rank_level_info,
            .level = panel.level,
            .type = Reason::none,
            .cover = panel.cover,
            .online = player.state,
            .ornament_map = panel.ornament_map,
            .guild_name = panel.guild_name,
            .guild_icon = panel.guild_icon,
            .suspended = panel.suspended,
            .peerage_info = panel.peerage_info};
}
std::vector<S2C_RecommondFriend> AllFound(const S2C_FriendList& list) {
    std::vector<S2C_RecommondFriend> players;
    std::ranges::transform(list.friend_list, std::back_inserter(players), Found);
    return players;
}

int32_t WorthOf(const S2C_RecommondFriend& player) {
    return player.type == Reason::fan ? 3 : player.online != 0 ? 2 : player.type == Reason::level ? 1 : 0;
}

}  // namespace

std::string ReasonFor(const S2C_RecommondFriend& player) {
    switch (player.type) {
        case Reason::rank:
            return TextOf("SYSTEM_TIPS_334");
        case Reason::level:
            return TextOf("SYSTEM_TIPS_335");
        case Reason::fan:
            return TextOf("SYSTEM_TIPS_336");
        case Reason::friends:
            return engine::Concat(player.arg, TextOf("SYSTEM_TIPS_337"));
        default:
            return "";
    }
}

void FriendAddItem::OnShow() {
    FriendRow::OnShow();
    Listen(add_button, [this] { PlayerActions::Instance().Befriend(card_); });
}

void FriendAddItem::SetData(const S2C_RecommondFriend& player) {
    card_ = CardOf(player);
    FriendRow::SetData(card_);
    const std::string reason = ReasonFor(player);
    desc.SetActive(!reason.empty());
    desc->SetValue(reason);
}

// ---- lists of them

void FriendAddUI::Show(std::string_view title_key, const std::vector<S2C_RecommondFriend>& players) {
    title->SetValue(TextOf(title_key));
    no_friend_gob->SetValue(TextOf("SYSTEM_TIPS_239"));
    no_friend_gob.SetActive(players.empty());
    FillLater(gridAdapter, [list = gridAdapter, players] { list->SetData(players); });
}

void FriendAddUI::GetFriendList(const S2C_RecommondFriends& found) {
    std::vector<S2C_RecommondFriend> players = found.players;
    std::ranges::stable_sort(players, std::greater(), WorthOf);
    Show("SYSTEM_TIPS_340", players);
}

void FriendAddUI::GetFindList(const S2C_FriendList& found) {
    if (found.friend_list.empty()) return UIUtils::ShowTip("SYSTEM_TIPS_239");
    Show("SYSTEM_TIPS_339", AllFound(found));
}

void FindResultUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&FindResultUI::Close>(this));
    Listen(left_btn, [this] {
        if (asked_.page > 1) Ask({asked_.name, asked_.page - 1});
    });
    Listen(right_btn, [this] {
        if (asked_.page < total_page_) Ask({asked_.name, asked_.page + 1});
    });
}

void FindResultUI::Find(const std::string& name) {
    Ask({name});
}

void FindResultUI::Ask(const Search& wanted) {
    asked_ = wanted;
    // Of the page around it: this one opens with the answer.
    const auto& around = *Object().Parent()->GetAbove<BasicUIScreen>();
    found_.Ask(around, C2S_MESSAGE_TYPE::SEARCH_BY_USER_NAME, {.page = wanted.page, .name = wanted.name},
               S2C_MESSAGE_TYPE::SEARCH_BY_USER_NAME, [this, wanted](const S2C_FriendList& list) {
                   if (list.friend_list.empty()) {
                       asked_ = shown_;
                   } else {
                       shown_ = wanted;
                   }
                   SetData(list);
               });
}

void FindResultUI::SetData(const S2C_FriendList& list) {
    if (list.friend_list.empty()) return UIUtils::ShowTip("SYSTEM_TIPS_239");
    total_page_ = std::max(list.all_page, shown_.page);
    Open();
    num_txt->SetValue(engine::Concat(shown_.page, '/', total_page_));
    left_btn->SetInteractable(shown_.page > 1);
    right_btn->SetInteractable(shown_.page < total_page_);
    FillLater(
        gridAdapter, [rows = gridAdapter, players = AllFound(list)] { rows->SetData(players); },
        Then::ToStart);
}

}  // namespace game
