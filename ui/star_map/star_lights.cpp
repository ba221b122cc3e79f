#include "ui/star_map/star_lights.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/render/text_block.h"
#include "engine/ui/look.h"

namespace game {

using engine::Color;
using engine::Hex;
using engine::Rect;
using engine::Sheet;
using engine::Vec2;
namespace look = engine::look;

namespace {

Rect Disc(Vec2 middle, float radius) {
    return {middle.x - radius, middle.y - radius, 2 * radius, 2 * radius};
}

}  // namespace

// ---- the sky

void NightSky::Paint(const Sheet& sheet) {
    const Rect& area = sheet.area;
    sheet.list.Box(area, {.top = Hex(0x0a1030), .bottom = Hex(0x1c2a5e), .border_width = 0});
    // A fixed seed, so that the small stars lie at the same places on every screen.
    uint32_t number = 7;
    const auto share = [&] {
        number = number * 1664525 + 1013904223;
        return static_cast<float>(number >> 8) / static_cast<float>(1 << 24);
    };
    for (int star = 0; star < 150; ++star) {
        const Vec2 place = {area.x + share() * area.width, area.y + share() * area.height};
        const float size = sheet.Size(0.6f + share() * share() * 1.6f);
        sheet.list.Box(Disc(place, size), Hex(0xdfe9ff, 0.25f + 0.6f * share()), size);
    }
}

// Rings are drawn as short lines: a circle's box would cover the whole screen and be blended in each frame
// that the sky moves.
void SkyRings::Paint(const Sheet& sheet) {
    constexpr int parts = 72;
    const Vec2 middle = sheet.area.Center();
    for (const float radius : {250.0f, 330.0f, 410.0f}) {
        const auto at = [&](int part) {
            const float angle = static_cast<float>(part) * 2 * std::numbers::pi_v<float> / parts;
            return middle + Vec2{std::cos(angle), std::sin(angle)} * sheet.Size(radius);
        };
        for (int part = 0; part < parts; ++part)
            sheet.list.Line(at(part), at(part + 1), sheet.Line(1), Hex(0x9db8ff, 0.17f));
    }
}

// ---- ways

void StarWays::Show(StarMapType type, std::vector<State> states) {
    shape_ = Constellation::Of(type);
    if (std::exchange(states_, std::move(states)) != states_) Repaint();
}

bool StarWays::IsLit(int32_t way) const {
    const auto place = static_cast<size_t>(way - 1);
    return place < states_.size() && states_[place] == State::Lit;
}

void StarWays::Paint(const Sheet& sheet) {
    const Vec2 middle = sheet.area.Center();
    const auto at = [&](uint8_t star) {
        const Vec2 place = shape_.stars[star];
        return Vec2{middle.x + sheet.Size(place.x), middle.y - sheet.Size(place.y)};
    };
    for (size_t way = 0; way < std::min(states_.size(), shape_.ways.size()); ++way) {
        const Vec2 from = at(shape_.ways[way].from), to = at(shape_.ways[way].to);
        switch (states_[way]) {
            case State::Dark:
                sheet.list.Line(from, to, sheet.Size(3), Hex(0x54699a, 0.55f));
                break;
            case State::Next:
                sheet.list.Line(from, to, sheet.Size(5), Hex(0x6f9be8, 0.9f));
                break;
            case State::Lit:
                sheet.list.Line(from, to, sheet.Size(20), Hex(0xffb93e, 0.4f), sheet.Size(16));
                sheet.list.Line(from, to, sheet.Size(5), Hex(0xffd676));
                break;
        }
    }
}

// ---- stars

void StarLight::Show(State state, std::string name, bool is_large) {
    if (state_ == state && name_ == name && is_large_ == is_large) return;
    state_ = state;
    name_ = std::move(name);
    is_large_ = is_large;
    Repaint();
}

void StarLight::Paint(const Sheet& sheet) {
    struct Look {
        Color top, bottom, border, name;
        float width;
    };
    static constexpr Look looks[] = {
        {Hex(0x1c2747), Hex(0x161f3a), Hex(0x3b4a72), Hex(0x8294b4), 2},
        {Hex(0x1d3a6e), Hex(0x152a54), Hex(0x86b4ff), Hex(0xdce9ff), 2},
        {Hex(0x3f78c0), Hex(0x234f8e), Hex(0xffd676), Hex(0xffe2a0), 3},
    };
    const Look& colors = looks[static_cast<size_t>(state_)];
    const Vec2 middle = sheet.area.Center();
    const float radius = sheet.Size(is_chosen_ ? 42 : is_large_ ? 33 : 28);
    if (state_ == State::Lit && !is_chosen_) {
        sheet.list.Shadow(Disc(middle, radius), radius,
                          {.offset = {}, .blur = sheet.Size(14), .color = Hex(0xffb93e, 0.55f)});
    }
    if (!is_chosen_) {
        sheet.list.Box(Disc(middle, radius),
                       {colors.top, colors.bottom, radius, colors.border, sheet.Line(colors.width)});
    }
    if (!is_named_ || name_.empty()) return;
    const engine::TextStyle style{.size = sheet.Size(look::note_size), .color = colors.name};
    const float lock = state_ == State::Closed ? sheet.Size(14) : 0;
    const float width = engine::TextBlock(name_, style).Size().x + lock + sheet.Size(16);
    const Rect pill = {middle.x - width / 2, middle.y - radius - sheet.Size(16), width, sheet.Size(22)};
    sheet.list.Box(
        pill, {Hex(0x0a1020, 0.92f), Hex(0x0a1020, 0.92f), pill.height / 2, Hex(0x35466e), sheet.Line(1)});
    if (lock > 0) {
        sheet.list.Icon("padlock",
                        {pill.x + sheet.Size(6), pill.y + sheet.Size(5), sheet.Size(12), sheet.Size(12)},
                        colors.name);
    }
    sheet.list.Text(name_, {pill.x + lock, pill.y, pill.width - lock, pill.height}, style,
                    engine::AlignX::Center);
}

void ChosenStar::Paint(const Sheet& sheet) {
    const Vec2 middle = sheet.area.Center();
    const float radius = sheet.Size(42), ring = sheet.Size(50);
    sheet.list.Shadow(Disc(middle, ring), ring,
                      {.offset = {}, .blur = sheet.Size(22), .color = Hex(0xffc35a, 0.7f)});
    sheet.list.Ellipse(Disc(middle, ring), {.top = Color{0, 0, 0, 0},
                                            .bottom = Color{0, 0, 0, 0},
                                            .border = Hex(0xffffff, 0.95f),
                                            .border_width = sheet.Line(3)});
    sheet.list.Box(Disc(middle, radius), {look::gold, look::dark_gold, radius, Hex(0xffeec4), sheet.Line(3)});
}

}  // namespace game
