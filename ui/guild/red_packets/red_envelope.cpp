/*
 * Draws a red packet's paper and the burst of light, coins and diamonds that flies out of it, and
 * reads texts about red packets from the guild's tables. The setters of both graphics store a
 * little state and ask for a repaint; Paint then works out the whole picture from that state and
 * the sheet's size. A tween moves the burst's clock from zero to its full length, so a frame
 * depends only on the time reached.
 */
#include "ui/guild/red_packets/red_envelope.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <numbers>
#include <random>

#include "app/text/text_of.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "engine/animation/tween.h"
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
    // Kinds count from 1, the papers from 0. Clamping keeps the index inside the table: kind 2
    // takes the second paper, 0 the first and 7 the last.
    const Paper& paper = papers[std::clamp(package_ - 1, 0, static_cast<int>(std::size(papers)) - 1)];
    const Rect& all = sheet.area;
    const float radius = sheet.Size(14), line = sheet.Line(1.5f);
    // The flap's height is also its corner radius, so half the width is the limit: beyond it the
    // two round corners would overlap. A sheet of 200 by 300 gets min(108, 100) = 100.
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
    // Drawn after the body, so that the flap and its shadow lie on top of it.
    sheet.list.Shadow(upper, flap, {.offset = {0, -sheet.Size(4)}, .blur = sheet.Size(10)});
    sheet.list.Box(upper, {.top = paper.light, .bottom = paper.flap, .border = gold, .border_width = line},
                   round_below);
}

// ---- what flies out

void ShareBurst::Play() {
    // A tween that is still running would move the clock against the new one.
    engine::StopTweensOf(*this);
    SetSeconds(0);
    PlayTween(engine::ChangeTo<&ShareBurst::Seconds, &ShareBurst::SetSeconds>(*this, length, length));
}
void ShareBurst::SetSeconds(float seconds) {
    seconds_ = seconds;
    Repaint();
}

void ShareBurst::Paint(const engine::Sheet& sheet) {
    // seconds_ starts at length, so nothing is drawn before the first Play or after the end of a
    // burst.
    if (seconds_ >= length) return;
    constexpr float turn = 2 * std::numbers::pi_v<float>;
    const engine::Vec2 middle = sheet.area.Center();
    const float fading = 1 - seconds_ / length;

    constexpr int rays = 18;
    const float grown = std::min(seconds_ * 5, 1.0f);
    for (int i = 0; i < rays; ++i) {
        const float angle = turn * static_cast<float>(i) / rays + seconds_ * 0.4f;
        const engine::Vec2 way = {std::cos(angle), std::sin(angle)};
        const float reach = sheet.Size(i % 2 == 0 ? 170 : 120) * grown;
        sheet.list.Line(middle + way * sheet.Size(24), middle + way * reach, sheet.Size(3),
                        Hex(0xffe3ad).WithAlpha(0.4f * fading), sheet.Size(14));
    }

    constexpr int pieces = 30;
    for (int i = 0; i < pieces; ++i) {
        // Numbers that look random, but are the same in each frame.
        const auto any = [i](float kind) {
            const float value = std::sin(static_cast<float>(i + 1) * kind) * 43758.5f;
            return value - std::floor(value);
        };
        // Speeds per second, and a constant pull downwards. A piece with up = 1000 peaks after
        // about 0.59 seconds, some 294 above the middle, and is 266 below it at 1.4 seconds.
        const float aside = (any(12.9f) * 2 - 1) * 420, up = 380 + any(78.2f) * 620, fall = 1700;
        const engine::Vec2 place = middle + engine::Vec2{sheet.Size(aside * seconds_),
                                                         sheet.Size((up - fall * seconds_ / 2) * seconds_)};
        // Pieces stay opaque until fading drops below 0.4, at 0.84 seconds, and then fade out.
        const float size = sheet.Size(14 + any(37.7f) * 12), alpha = std::min(fading * 2.5f, 1.0f);
        if (i % 3 == 0) {
            sheet.list.Icon("cut-diamond", {place.x - size / 2, place.y - size / 2, size, size},
                            Hex(0x7fe3ff).WithAlpha(alpha));
            continue;
        }
        // The cosine makes the coin seem to turn, i keeps the coins out of step, and 0.2 stops one
        // seen edge-on from vanishing.
        const float width = size * std::max(std::abs(std::cos(seconds_ * 9 + static_cast<float>(i))), 0.2f);
        sheet.list.Ellipse({place.x - width / 2, place.y - size / 2, width, size},
                           {.top = Hex(0xfff0c0).WithAlpha(alpha),
                            .bottom = Hex(0xd98e2c).WithAlpha(alpha),
                            .border = Hex(0x8a5a1c).WithAlpha(alpha),
                            .border_width = sheet.Line(1)});
    }
}

std::string RedPacketTexts::Jade(int32_t package) {
    // Row ids are one below the kind: kind 1 reads row 0.
    const GuildRedPackVO* row = GuildConfigManager::Instance().GetRedPackByID(package - 1);
    return row ? std::to_string(row->diamonds_num) : "";
}

std::string RedPacketTexts::GetDialogue(REDPACK_DIALOGUE_TYPE type) {
    static std::minstd_rand random{std::random_device()()};
    const GuildConfigManager& guilds = GuildConfigManager::Instance();
    const auto kind = static_cast<int32_t>(type);
    const int32_t count = guilds.GetRedPackDialogueNum(kind);
    // Without lines the range below would be 0 to -1, which uniform_int_distribution doesn't
    // allow.
    if (count < 1) return {};
    const int32_t any = std::uniform_int_distribution<int32_t>(0, count - 1)(random);
    const GuildRedPackDialogueVO* line = guilds.GetRedPackDialogueByIndex(kind, any);
    return line ? TextOf(line->dialogue_name) : "";
}

}  // namespace game
