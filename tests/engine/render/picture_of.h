#pragma once

#include <functional>
#include <gmock/gmock.h>
#include <memory>

#include "engine/render/gl.h"
#include "engine/render/host.h"
#include "engine/render/painter.h"

namespace engine {

inline constexpr int picture_size = 128;

// One driver context for all tests of the program: starting the driver takes a while.
inline Host& TestHost() {
    static const std::unique_ptr<Host> host = Host::MakeOffscreen(picture_size, picture_size);
    host->BeginFrame();
    return *host;
}

// These lists on black, drawn from nothing.
inline Image PictureOf(const std::function<void(Painter&)>& draw) {
    Host& host = TestHost();
    static Painter& painter = *new Painter;
    glClear(GL_COLOR_BUFFER_BIT);
    painter.Begin(picture_size, picture_size, Under::Other);
    draw(painter);
    painter.End();
    return host.Capture();
}
inline Image PictureOf(const PaintList& list, const Placement& placement = {}) {
    return PictureOf([&](Painter& painter) { painter.Draw(list, placement); });
}

inline void PrintTo(const Pixel& pixel, std::ostream* out) {
    *out << "(" << int{pixel.r} << ", " << int{pixel.g} << ", " << int{pixel.b} << ")";
}

// The same colour as far as an eye can tell.
MATCHER_P(Near, color, "") {
    const auto differ = [](float expected, uint8_t got) { return std::abs(expected * 255 - got) > 3; };
    return !differ(color.r, arg.r) && !differ(color.g, arg.g) && !differ(color.b, arg.b);
}

inline constexpr Color black = Hex(0x000000);
inline constexpr Color white = Hex(0xffffff);
inline constexpr Color red = Hex(0xff0000);
inline constexpr Color green = Hex(0x00ff00);
inline constexpr Color blue = Hex(0x0000ff);

}  // namespace engine
