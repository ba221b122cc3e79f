#include "ui/battle/hud/own_player_view.h"

#include "ui/battle/hud/own_player.h"

namespace game {

void OwnPlayerView::OnShow() {
    BasicUIScreen::OnShow();
    const auto draw = Bind<&OwnPlayerView::Draw>(this);
    OwnPlayer::Current().changed.Add(draw);
    WhenItEnds([draw] { OwnPlayer::Current().changed.Remove(draw); });
    Draw();
}

void OwnPlayerView::Draw() {
    if (const PlayerInGameVO* me = OwnPlayer::Vo()) Refresh(*me);
}

}  // namespace game
