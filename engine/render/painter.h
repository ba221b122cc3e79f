#pragma once

#include <memory>

#include "engine/math/vector.h"
#include "engine/render/paint_list.h"

namespace engine {

// Where and how a list is drawn.
struct Placement {
    static constexpr Rect everywhere = {-1e6f, -1e6f, 2e6f, 2e6f};

    Vec2 offset = {};  // of the list's origin; to whole pixels unless the list is turned, so that it stays sharp
    float scale = 1;
    float degrees = 0;  // counter-clockwise about its origin
    float opacity = 1;
    Rect clip = everywhere;  // in whole pixels

    constexpr bool operator==(const Placement&) const = default;
};

// Draws lists into the framebuffer that is bound, in the order of the calls, with as few draw calls as that
// order allows. Needs the context of a host.
class Painter {
  public:
    Painter();
    ~Painter();
    Painter(const Painter&) = delete;

    void Begin(int width, int height);
    void Draw(const PaintList& list, const Placement& placement = {});
    void End();

    // In the last frame.
    struct Counts {
        int quads = 0;
        int draw_calls = 0;
    };
    const Counts& LastFrame() const;

  private:
    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace engine
