#include "ui/battle/hud/layered_bar.h"

#include <algorithm>
#include <array>
#include <limits>

#include "engine/scene/runtime.h"
#include "engine/ui/look.h"

namespace game {

using engine::BigInt;
using engine::Color;
using engine::Hex;

namespace {

constexpr float draining_seconds = 0.5f;  // until a loss has drained

struct Layer {
    Color top, bottom;
};
// Colours from the lowest layer upwards: the last health is red.
constexpr std::array layers = {
    Layer{Hex(0xff7a62), Hex(0xc93a33)}, Layer{Hex(0xffb35c), Hex(0xd67a26)},
    Layer{Hex(0xf3dc62), Hex(0xc79d2b)}, Layer{Hex(0x6bd694), Hex(0x3f9f65)},
    Layer{Hex(0x5fb4f2), Hex(0x2f78bd)}, Layer{Hex(0xc18bf5), Hex(0x8450c4)},
};

const Layer& LayerOf(const BigInt& number) {
    return layers[static_cast<size_t>((number % static_cast<int64_t>(layers.size())).ToLong())];
}

}  // namespace

void LayeredBar::Open(const BigInt& total) {
    const BigInt small = 5'000'000, large = 5'000'000'000;
    const BigInt& usual = total / small < std::numeric_limits<int32_t>::max() ? small : large;
    unit_ = std::min(usual, std::max<BigInt>(total, 1));
    layers_ = 0;
    now_ = -1;
    ShowHpBar(total);
    seconds_left_ = 0;
    Repaint();
}

// Called in every frame, also for a boss whom nobody hits.
void LayeredBar::ShowHpBar(const BigInt& now) {
    if (now == now_) return;
    now_ = now;
    // With a whole number of layers left, the foremost one is full; there is no empty one above it.
    const BigInt below = now > 0 ? (now - 1) / unit_ : BigInt();
    const auto amount =
        static_cast<float>((std::max<BigInt>(now, 0) - below * unit_).ToDouble() / unit_.ToDouble());
    const bool is_same_layer = below + 1 == layers_;
    const float shown = is_same_layer ? Amount() : 1, drawn = FilledWidth();
    layers_ = below + 1;
    from_ = std::max(shown, amount);
    to_ = amount;
    seconds_left_ = draining_seconds;
    if (!is_same_layer || FilledWidth() != drawn) Repaint();
}

float LayeredBar::Amount() const {
    return to_ + (from_ - to_) * seconds_left_ / draining_seconds;
}

float LayeredBar::FilledWidth() const {
    return std::round(width_ * Amount());
}

void LayeredBar::OnStep() {
    if (seconds_left_ == 0) return;
    const auto delta = static_cast<float>(engine::Runtime::Current().Clock().delta);
    const float shown = FilledWidth();
    seconds_left_ = std::max(seconds_left_ - delta, 0.0f);
    if (FilledWidth() != shown) Repaint();
}

void LayeredBar::Paint(const engine::Sheet& sheet) {
    const float radius = sheet.Size(6);
    sheet.list.Box(sheet.area,
                   {engine::look::field, engine::look::field, radius, engine::look::line, sheet.Line(1)});
    const engine::Rect inside = sheet.area.Grown(-sheet.Line(2));
    width_ = inside.width;
    const auto paint = [&](const BigInt& number, float amount) {
        const Layer& layer = LayerOf(number);
        const float width = std::round(inside.width * amount);
        if (width > 0)
            sheet.list.Box({inside.x, inside.y, width, inside.height}, {layer.top, layer.bottom, radius / 2});
    };
    if (layers_ > 1) paint(layers_ - 2, 1);
    paint(layers_ - 1, Amount());
}

}  // namespace game
