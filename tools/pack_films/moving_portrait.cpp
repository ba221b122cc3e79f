/*
 * Makes the pictures of a short motion out of one still painting. The constructor prepares a copy
 * of the painting and settles the width; after that Picture works out any picture by itself, from
 * the motion and its index, without a state between calls. For each pixel it undoes the Bend of
 * that moment to find the place in the painting, and mixes the four pixels around it.
 */
#include "tools/pack_films/moving_portrait.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace game {

using engine::Image;
using engine::Pixel;
using Motion = MovingPortrait::Motion;

namespace {

constexpr float whole_turn = 2 * std::numbers::pi_v<float>;

// Gives transparent pixels the colours of what is near: from ever smaller pictures, which know more of it.
void SpreadColours(Image& image) {
    // Picture mixes colours without regard to opacity, so the hidden colour of a clear pixel would
    // show as a fringe along the outline. This also ends the recursion, as each half is smaller.
    if (image.width <= 1 || image.height <= 1) return;
    Image half((image.width + 1) / 2, (image.height + 1) / 2);
    for (int y = 0; y < half.height; ++y) {
        for (int x = 0; x < half.width; ++x) {
            int red = 0, green = 0, blue = 0, weight = 0;
            for (int i = 0; i < 4; ++i) {
                const Pixel& pixel = image.At(std::min(2 * x + i % 2, image.width - 1),
                                              std::min(2 * y + i / 2, image.height - 1));
                // Weighted by opacity, so that clear pixels have no say in the colour.
                red += pixel.r * pixel.a;
                green += pixel.g * pixel.a;
                blue += pixel.b * pixel.a;
                weight += pixel.a;
            }
            if (weight == 0) continue;
            // Opacity is rounded up: a single pixel of 1 among four gives 1, not 0, or its colour
            // would count as unknown in the half.
            half.At(x, y) = {static_cast<uint8_t>(red / weight), static_cast<uint8_t>(green / weight),
                             static_cast<uint8_t>(blue / weight), static_cast<uint8_t>((weight + 3) / 4)};
        }
    }
    // The half has to be filled first, since its colours are copied from below.
    SpreadColours(half);
    for (int y = 0; y < image.height; ++y) {
        for (int x = 0; x < image.width; ++x) {
            Pixel& pixel = image.At(x, y);
            const Pixel& near = half.At(x / 2, y / 2);
            if (pixel.a == 0) pixel = {near.r, near.g, near.b, 0};
        }
    }
}

// From 0 to 1 and at rest at both ends.
float Smooth(float share) {
    // A quarter of the way gives 0.0625 * 2.5, about 0.16; halfway gives 0.5. Shares outside are
    // cut off, which lets Bend start and end its parts at different times.
    share = std::clamp(share, 0.0f, 1.0f);
    return share * share * (3 - 2 * share);
}

// How he's bent in one picture. All is in shares of its size, from the middle of his feet.
struct Bend {
    float wide = 1, high = 1;
    float lean = 0;  // at the top; less below
    float shift = 0;

    Bend(Motion motion, float time) {
        switch (motion) {
            // Built from whole turns of sine and cosine, so the end meets the beginning and it can
            // be repeated without a jump.
            case Motion::Idle: {
                // Whoever breathes rises a little, and sways.
                const float breath = (1 - std::cos(whole_turn * time)) / 2;
                wide = 1 + 0.006f * breath;
                high = 1 + 0.012f * breath;
                lean = 0.006f * std::sin(whole_turn * time);
                break;
            }
            case Motion::Enter: {
                // Starts at 0.9 of the size and 0.16 to the side, and ends upright at full size in
                // the middle, where Idle starts as well.
                const float come = Smooth(time);
                wide = high = 0.9f + 0.1f * come + 0.03f * std::sin(whole_turn / 2 * come);
                shift = -0.16f * (1 - come);
                lean = 0.05f * std::sin(whole_turn / 2 * come);
                break;
            }
            case Motion::Shot: {
                // Back, forwards, and home again.
                const float back = Smooth(time / 0.3f) - Smooth((time - 0.3f) / 0.15f);
                // He is furthest back at 0.3, leans forwards fully from 0.45 to 0.5, when he's
                // 1.07 times as large, and is at rest again at 1.
                const float forth = Smooth((time - 0.3f) / 0.15f) - Smooth((time - 0.5f) / 0.5f);
                lean = 0.07f * forth - 0.04f * back;
                wide = high = 1 + 0.07f * forth - 0.02f * back;
                break;
            }
        }
    }
};

}  // namespace

// In pictures. The product comes before the division, for 5 / 4 alone would be 1.
int MovingPortrait::LengthOf(Motion motion) {
    switch (motion) {
        case Motion::Idle:
            return 3 * rate;
        case Motion::Enter:
            return rate * 5 / 4;
        default:
            return rate;
    }
}

MovingPortrait::MovingPortrait(const Image& painting, int height) : painting_(painting), height_(height) {
    SpreadColours(painting_);
    constexpr int step = 16;  // what films are made of
    // Rounded to the nearest multiple of 16, but at least 16: a painting of 650 x 1000 at a height
    // of 480 gives 312, and so 320. The painting is stretched a little to fit. Its height mustn't
    // be 0.
    width_ = std::max(1, (height * painting.width / painting.height + step / 2) / step) * step;
}

Image MovingPortrait::Picture(Motion motion, int index) const {
    Image picture(width_, height_);
    // Time stays below 1, as the index is below the length; a repeated motion thus doesn't show
    // its first moment twice.
    const Bend bend(motion, static_cast<float>(index) / static_cast<float>(LengthOf(motion)));
    const auto source_width = static_cast<float>(painting_.width);
    const auto source_height = static_cast<float>(painting_.height);
    for (int row = 0; row < height_; ++row) {
        // Row 0 is the lowest, so up grows from the feet to the top. The halves stand for the
        // middles of pixels, here and in the painting.
        const float up = (static_cast<float>(row) + 0.5f) / static_cast<float>(height_);
        const float y = up / bend.high * source_height - 0.5f;
        // The square bends him rather than tilts him: halfway up he gets a quarter of the lean,
        // and the feet stay in place.
        const float shift = bend.shift + bend.lean * up * up;
        for (int column = 0; column < width_; ++column) {
            const float across = (static_cast<float>(column) + 0.5f) / static_cast<float>(width_) - 0.5f;
            const float x = ((across - shift) / bend.wide + 0.5f) * source_width - 0.5f;
            const float left = std::floor(x), low = std::floor(y);
            float sum[4] = {};
            for (int i = 0; i < 4; ++i) {
                const int from_x = static_cast<int>(left) + i % 2, from_y = static_cast<int>(low) + i / 2;
                // The four shares add up to 1: at x = 2.25, column 2 gets 0.75 and column 3 gets
                // 0.25, each split again between the two rows.
                const float share = (i % 2 ? x - left : 1 - x + left) * (i / 2 ? y - low : 1 - y + low);
                // The nearest pixel inside lends its colour even where its opacity is then set to
                // 0, so the edge fades without changing colour.
                Pixel pixel = painting_.At(std::clamp(from_x, 0, painting_.width - 1),
                                           std::clamp(from_y, 0, painting_.height - 1));
                // Beyond its sides there is nothing; below them he goes on.
                if (from_x < 0 || from_x >= painting_.width || from_y >= painting_.height) pixel.a = 0;
                const uint8_t channels[] = {pixel.r, pixel.g, pixel.b, pixel.a};
                for (int channel = 0; channel < 4; ++channel) sum[channel] += share * channels[channel];
            }
            // No sum leaves 0 to 255, as the shares aren't negative and add up to 1; rounding
            // takes care of small errors.
            const auto byte = [](float value) { return static_cast<uint8_t>(std::lround(value)); };
            picture.At(column, row) = {byte(sum[0]), byte(sum[1]), byte(sum[2]), byte(sum[3])};
        }
    }
    return picture;
}

}  // namespace game
