#pragma once

#include <cstdint>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/players/player_icon_item.h"

namespace game {

// Players of a raid, from whichever room, side by side.
//
//     open_faces->Show(those_who_agree);
class PlayerFaces : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // Shows the players with these ids; unknown ones are left out. When there are too many, the last place
    // tells the number of the others.
    void Show(const std::vector<int32_t>& session_ids);

    engine::Template<PlayerIconItem> playerItem;
    Widget<Text> more_text;
    int32_t most = 5;  // of the layout

  private:
    RowPool<PlayerIconItem> faces_;
};

}  // namespace game
