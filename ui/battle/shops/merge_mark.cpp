#include "ui/battle/shops/merge_mark.h"

#include "app/text/text_of.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/look.h"
#include "ui/battle/hud/own_player.h"

namespace game {

void MergeMark::Tell(int32_t skin) {
    Object().SetActive(OwnPlayer::MergesWith(skin) != -1);
}

void MergeMark::Paint(const engine::Sheet& sheet) {
    using namespace engine::look;
    sheet.list.Box(sheet.area, good, sheet.Size(8));
    sheet.list.Text(TextOf("HERO_CAN_MERGE"), sheet.area, {.size = sheet.Size(note_size), .color = field},
                    engine::AlignX::Center);
}

}  // namespace game
