#pragma once

#include "base/event.h"
#include "ui/players/player_row.h"
#include "ui/ranks/pvp_rank_icon_item.h"

namespace game {

namespace EVENT_DEFINE {
EVENT(SHOW_MEMBER_INFO_FRIEND, int32_t)  // a player in a list of the friends' window was touched
}

// A player in a list of the friends' window. A touch shows him beside the list. All lists of the window
// derive their rows from this one, and add their buttons.
class FriendRow : public PlayerRow {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const PlayerCard& card);

    Widget<Button> row_button;
    Widget<PvpRankIconItem> rank_icon_item;

  protected:
    // Called when the row is touched.
    virtual void Choose() { EVENT_DEFINE::SHOW_MEMBER_INFO_FRIEND.Raise(Player()); }

  private:
    void ShowChosen(int32_t player);
};

}  // namespace game
