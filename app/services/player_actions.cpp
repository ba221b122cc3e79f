#include "app/services/player_actions.h"

#include <algorithm>
#include <set>
#include <utility>
#include <vector>

#include "app/scenes/scene_dialogs.h"
#include "app/services/lobby_reports.h"
#include "app/stores/answer_patience.h"
#include "app/stores/people/friends.h"
#include "app/stores/people/people_events.h"
#include "app/stores/people/player_card.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "battle/tutorials/battle_tutorial_manager.h"
#include "net/messages/friends.h"
#include "net/messages/profile.h"
#include "ui/canvases/hall_screens.h"
#include "ui/players/like_cost_confirm_ui.h"

namespace game {

namespace {

bool IsIn(const auto& players, int32_t player) {
    return std::ranges::find(players, player) != players.end();
}

}  // namespace

// ---- requests whose answers name nobody

void PlayerActions::WaitForAnswers() {
    const engine::Callback<void()> give_up = engine::Bind<&PlayerActions::GiveUp>(this);
    AnswerPatience::Instance().Cancel(give_up);
    if (!follows_.empty() || !likes_.empty()) AnswerPatience::Instance().CallWhenOver(give_up);
}

void PlayerActions::GiveUp() {
    likes_.clear();
    // Each is as he was before the first request.
    std::set<int32_t> told;
    for (const Wish& wish : std::exchange(follows_, {})) {
        if (told.insert(wish.player).second) followed.Raise(wish.player, !wish.on);
    }
}

bool PlayerActions::IsFollowAsked(int32_t player) const {
    return std::ranges::any_of(follows_, [player](const Wish& wish) { return wish.player == player; });
}

void PlayerActions::Follow(int32_t player, bool on) {
    follows_.push_back({player, on});
    WaitForAnswers();
    Server::Send(on ? C2S_MESSAGE_TYPE::FOLLOW : C2S_MESSAGE_TYPE::UNFOLLOW, {.session_id = player});
    EVENT_DEFINE::RADAR_CHOOSE_ITEM.Raise(player);
}

void PlayerActions::FollowClosely(int32_t player, bool on) {
    Server::Send(on ? C2S_MESSAGE_TYPE::SPECIAL_FOLLOW : C2S_MESSAGE_TYPE::CANCEL_SPECIAL_FOLLOW,
                 {.session_id = player});
}
void PlayerActions::RemindOf(int32_t player, bool on) {
    Server::Send(on ? C2S_MESSAGE_TYPE::ONLINE_REMIND : C2S_MESSAGE_TYPE::CANCEL_ONLINE_REMIND,
                 {.session_id = player});
}

void PlayerActions::TakeFollow(bool on, bool is_done) {
    const auto wish = std::ranges::find(follows_, on, &Wish::on);
    if (wish == follows_.end()) return;
    const int32_t player = wish->player;
    follows_.erase(wish);
    WaitForAnswers();
    // The player may have changed his mind meanwhile.
    if (!IsFollowAsked(player)) followed.Raise(player, on == is_done);
}

void PlayerActions::Like(int32_t player) {
    if (IsIn(likes_, player)) return;
    const bool is_first = !IsIn(Store<UserCurrentDBVO>().liked_session_ids, player);
    if (is_first || UserDBManager::Instance().liked_cost_hint != 0) return SendLike(player);
    const SystemVO* cost = Setting(SYSTEMCONFIG_ID::LIKE_COST);
    if (!cost || cost->resource.Empty()) return;
    HallScreens::OpenAnywhere<LikeCostConfirmUI>([this, player, cost](LikeCostConfirmUI& question) {
        question.Open(cost->resource[0], [this, player] { SendLike(player); });
    });
}

void PlayerActions::SendLike(int32_t player) {
    likes_.push_back(player);
    WaitForAnswers();
    Server::Send(C2S_MESSAGE_TYPE::USER_LIKE, {.session_id = player});
}

void PlayerActions::TakeLike(const S2C_NumHolder& likes) {
    if (likes_.empty()) return;
    const int32_t player = likes_.front();
    DropLike();
    std::vector<int32_t>& liked_players = Store<UserCurrentDBVO>().liked_session_ids;
    if (!IsIn(liked_players, player)) liked_players.push_back(player);
    liked.Raise(player, likes.num);
}

void PlayerActions::DropLike() {
    if (likes_.empty()) return;
    likes_.pop_front();
    WaitForAnswers();
}

// ---- friends

bool PlayerActions::Befriend(const PlayerCard& card) {
    const Friends& people = Store<Friends>();
    const int32_t player = card.session_id;
    const char* why_not = card.suspended                    ? "SYSTEM_TIPS_567"
                          : people.IsHasBlackPlayer(player) ? "SYSTEM_TIPS_193"
                          : people.IsHasFriend(player)      ? "SYSTEM_TIPS_191"
                                                            : nullptr;
    if (why_not) {
        SceneDialogs::ShowTip(why_not);
        return false;
    }
    if (player == Store<UserCurrentDBVO>().session_id) return false;
    AskToBeFriend(player, Met::Anywhere);
    return true;
}

void PlayerActions::AskToBeFriend(int32_t player, Met met) {
    // Robots are asked, too, as far as the player knows.
    if (player >= 1 && player < first_companion)
        Server::Send(C2S_MESSAGE_TYPE::ADD_FRIEND, {.session_id = player, .type = static_cast<int32_t>(met)});
    SceneDialogs::ShowTip(met == Met::Battle ? "SYSTEM_TIPS_22" : "SYSTEM_TIPS_37");
}

void PlayerActions::Unfriend(int32_t player) {
    Server::Send(C2S_MESSAGE_TYPE::DELETE_FRIEND, {.session_id = player});
    SceneDialogs::ShowTip("SYSTEM_TIPS_532");
}

void PlayerActions::Answer(int32_t player, bool agree) {
    if (player < 1) return;
    LobbyReports::Instance().Send(C2S_MESSAGE_TYPE::ADD_FRIEND_CONFIRM,
                                  {.session_id = player, .is_agree = agree},
                                  {S2C_MESSAGE_TYPE::ADD_FRIEND_CONFIRM});
    // The server refuses one friend too many, and says why. So the other one can be answered again.
    const SystemVO* most = Setting(SYSTEMCONFIG_ID::FRIEND_LIST_LIMIT);
    if (agree && most && std::cmp_greater_equal(Store<Friends>().GetFriends().size(), most->intvalue)) return;
    if (agree) SceneDialogs::ShowTip("SYSTEM_TIPS_178");
    Store<Friends>().ClearFriendApplyBySessionid(player);
    EVENT_DEFINE::REFRESH_FRIEND_APPLY_TIPS.Raise();
    EVENT_DEFINE::AGREE_FRIEND_ID.Raise(player);
    EVENT_DEFINE::AGREE_REFUSE_FRIEND_ID.Raise(player, agree);
}

void PlayerActions::Block(int32_t player, bool on) {
    Server::Send(on ? C2S_MESSAGE_TYPE::BAN_USER_FRIEND : C2S_MESSAGE_TYPE::CANCEL_BAN_USER_FRIEND,
                 {.session_id = player});
}

}  // namespace game

INSTANCE(game::PlayerActions)
