#pragma once

#include <cstdint>

#include "ui/base/basic_ui_screen.h"
#include "ui/base/quality_frame.h"

namespace game {

// The sign above one of the player's teams on the map: its leader and its number.
class GuildWarScenePathAttachIcon : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // `team_index` counts from 0.
    void SetData(int32_t skin_id, int32_t team_index);

    Widget<QualityFrame> color_box;
    Widget<Picture> team_icon;
    Widget<Text> order_text;
};

}  // namespace game
