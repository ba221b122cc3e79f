#include "ui/battle/shops/merge_mark.h"

#include <utility>

#include "base/string_data.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/look.h"
#include "ui/battle/hud/own_player.h"

namespace game {

void MergeMark::Tell(int32_t skin) {
    const bool is_useless = OwnPlayer::HasNoUseFor(skin);
    Object().SetActive(is_useless || OwnPlayer::MergesWith(skin) != -1);
    if (std::exchange(is_useless_, is_useless) != is_useless) Repaint();
}

void MergeMark::Paint(const engine::Sheet& sheet) {
    using namespace engine::look;
    sheet.list.Box(sheet.area, is_useless_ ? field.WithAlpha(0.9f) : good, sheet.Size(8));
    sheet.list.Text(tolvi::StringData::Instance().GetString(is_useless_ ? "HERO_IS_FULL" : "HERO_CAN_MERGE"),
                    sheet.area, {.size = sheet.Size(note_size), .color = is_useless_ ? note : field},
                    engine::AlignX::Center);
}

}  // namespace game
