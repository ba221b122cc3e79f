#include "ui/players/like_button.h"

#include "app/services/player_actions.h"
#include "app/text/game_utils.h"
#include "ui/base/number_text.h"

namespace game {

using engine::Bind;

void LikeButton::SetData(int32_t player, int64_t count, const engine::Widget<engine::Text>& count_text) {
    player_ = player;
    count_text_ = count_text;
    ShowNumber(count_text_, count);
}

void LikeButton::OnShow() {
    Listen(engine::Ref(Object().Get<engine::Button>()), Bind<&LikeButton::Press>(this));
    const auto take = Bind<&LikeButton::Take>(this);
    PlayerActions::Instance().liked.Add(take);
    WhenItEnds([take] { PlayerActions::Instance().liked.Remove(take); });
}

void LikeButton::Press() {
    PlayerActions::Instance().Like(player_);
}

void LikeButton::Take(int32_t player, int32_t count) {
    if (player == player_) ShowNumber(count_text_, count);
}

}  // namespace game
