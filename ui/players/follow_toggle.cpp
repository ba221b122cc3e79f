#include "ui/players/follow_toggle.h"

#include "app/services/player_actions.h"
#include "app/text/text_of.h"

namespace game {

using engine::Bind;

void FollowToggle::SetData(int32_t player, bool is_followed) {
    player_ = player;
    Show(is_followed);
}

void FollowToggle::OnShow() {
    auto* button = Object().Get<engine::Button>();
    Listen(engine::Ref(button), Bind<&FollowToggle::Press>(this));
    button->SetTakesTwoTapsAsOne(true);
    const auto take = Bind<&FollowToggle::Take>(this);
    PlayerActions::Instance().followed.Add(take);
    WhenItEnds([take] { PlayerActions::Instance().followed.Remove(take); });
}

void FollowToggle::Press() {
    Show(!is_followed_);
    PlayerActions::Instance().Follow(player_, is_followed_);
}

void FollowToggle::Take(int32_t player, bool is_followed) {
    if (player == player_) Show(is_followed);
}

void FollowToggle::Show(bool is_followed) {
    is_followed_ = is_followed;
    auto* button = Object().Get<engine::Button>();
    button->SetIcon(is_followed ? "round-star" : "star-formation");
    button->SetLabel(TextOf(is_followed ? "PLAYER_FOLLOWED" : "PLAYER_FOLLOW"));
}

}  // namespace game
