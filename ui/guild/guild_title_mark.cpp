#include "ui/guild/guild_title_mark.h"

#include "app/text/game_utils.h"
#include "engine/ui/look.h"

namespace game {

void GuildTitleMark::Show(GuildTitle title) {
    title_ = title;
    Repaint();
}

void GuildTitleMark::Paint(const engine::Sheet& sheet) {
    if (title_ == GuildTitle::None) return;
    constexpr engine::Color elder = engine::Hex(0x8fc3ff);
    const engine::Color color = title_ == GuildTitle::Leader  ? engine::look::gold
                                : title_ == GuildTitle::Elder ? elder
                                                              : engine::look::note;
    sheet.list.Box(sheet.area, {.top = engine::Hex(0, 0),
                                .bottom = engine::Hex(0, 0),
                                .radius = sheet.area.height / 2,
                                .border = color,
                                .border_width = sheet.Line(1)});
    sheet.list.Text(GameUtils::GetGuildTitleStr(static_cast<int32_t>(title_)), sheet.area,
                    {.size = sheet.Size(engine::look::note_size), .color = color}, engine::AlignX::Center);
}

}  // namespace game
