#pragma once

#include <array>

#include "ui/battle/hud/own_player_view.h"

namespace game {

// The heroes for whom the player wishes, small, beside the heroes on offer and his bonds. A touch takes a
// wish back, the heart opens his list. Only there in levels that have one.
class NeedHeroesUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<SceneObject> bg_gob;
    std::array<Widget<class WishHeroItem>, 5> need_icons;
    Widget<Button> btns_open_wish;

  protected:
    void Refresh(const PlayerInGameVO& me) override;
};

}  // namespace game
