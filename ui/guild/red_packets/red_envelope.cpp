#include "ui/guild/red_packets/red_envelope.h"

#include <algorithm>
#include <iterator>
#include <random>

#include "base/string_data.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "engine/ui/look.h"

namespace game {

using engine::Color;
using engine::Hex;
using engine::Rect;

void RedEnvelope::SetKind(int32_t package) {
    if (std::exchange(package_, package) != package) Repaint();
}
void RedEnvelope::SetOpen(bool is_open) {
    if (std::exchange(is_open_, is_open) != is_open) Repaint();
}

void RedEnvelope::Paint(const engine::Sheet& sheet) {
    struct Paper {
        Color light, dark, flap;
    };
    constexpr Paper papers[] = {{Hex(0xc2323a), Hex(0x7a1320), Hex(0xd8494a)},
                                {Hex(0xb3213f), Hex(0x5c0b2c), Hex(0xcf3a55)},
                                {Hex(0xc8452a), Hex(0x7c1a0e), Hex(0xe0663a)}};
    const Paper& paper = papers[std::clamp(package_ - 1, 0, static_cast<int>(std::size(papers)) - 1)];
    const Rect& all = sheet.area;
    const float radius = sheet.Size(14), line = sheet.Line(1.5f);
    const float flap = std::min(all.height * 0.36f, all.width * 0.5f);
    const Rect upper = {all.x, all.y + all.height - flap, all.width, flap};
    const Color gold = engine::look::gold.WithAlpha(0.75f);
    const engine::Corners round_above = {flap, flap, 0, 0}, round_below = {radius, radius, flap, flap};

    if (is_open_) {
        sheet.list.Box(upper,
                       {.top = paper.dark, .bottom = paper.light, .border = gold, .border_width = line},
                       round_above);
        const Rect pocket = {all.x, all.y, all.width, all.height - flap};
        sheet.list.Box(pocket,
                       {.top = paper.light, .bottom = paper.dark, .border = gold, .border_width = line},
                       {0, 0, radius, radius});
        return;
    }
    sheet.list.Shadow(all, radius);
    sheet.list.Box(
        all,
        {.top = paper.light, .bottom = paper.dark, .radius = radius, .border = gold, .border_width = line});
    sheet.list.Shadow(upper, flap, {.offset = {0, -sheet.Size(4)}, .blur = sheet.Size(10)});
    sheet.list.Box(upper, {.top = paper.light, .bottom = paper.flap, .border = gold, .border_width = line},
                   round_below);
}

std::string RedPacketTexts::Jade(int32_t package) {
    const GuildRedPackVO* row = GuildConfigManager::Instance().GetRedPackByID(package - 1);
    return row ? std::to_string(row->diamonds_num) : "";
}

std::string RedPacketTexts::GetDialogue(REDPACK_DIALOGUE_TYPE type) {
    static std::minstd_rand random{std::random_device()()};
    const GuildConfigManager& guilds = GuildConfigManager::Instance();
    const auto kind = static_cast<int32_t>(type);
    const int32_t count = guilds.GetRedPackDialogueNum(kind);
    if (count < 1) return {};
    const int32_t any = std::uniform_int_distribution<int32_t>(0, count - 1)(random);
    const GuildRedPackDialogueVO* line = guilds.GetRedPackDialogueByIndex(kind, any);
    return line ? tolvi::StringData::Instance().GetString(line->dialogue_name) : "";
}

}  // namespace game
