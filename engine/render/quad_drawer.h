#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/math/vector.h"
#include "engine/render/draw_order.h"
#include "engine/render/quad.h"
#include "engine/render/texture.h"

namespace engine {

// How quads are turned. Then they are no upright rectangles any more, and the driver has to cut them.
struct Turn {
    float degrees = 0;  // counter-clockwise
    Vec2 pivot = {};
    Rect clip = {};

    bool operator==(const Turn&) const = default;
};

// What quads must have in common to be drawn by one call.
struct QuadGroup {
    QuadKind kind;
    Texture* texture = nullptr;  // alive until End
    Turn turn = {};

    bool operator==(const QuadGroup&) const = default;
};

// Sends quads to the driver, in as few calls as their order allows. What comes later covers what came before.
class QuadDrawer {
  public:
    QuadDrawer();
    ~QuadDrawer();
    QuadDrawer(const QuadDrawer&) = delete;

    // Into the framebuffer that is bound.
    void Begin(int width, int height);
    // `area` holds all that the quads touch.
    void Add(const QuadGroup& group, const Rect& area, std::span<const Quad> quads);
    void End();

    // Since Begin.
    int Quads() const { return drawn_quads_; }
    int DrawCalls() const { return draw_calls_; }

  private:
    struct Driver;
    struct Batch {
        QuadGroup group;
        std::vector<Quad> quads;
    };

    Batch& BatchFor(const QuadGroup& group, const Rect& area);
    void Flush();

    std::unique_ptr<Driver> driver_;
    DrawOrder order_;
    std::vector<Batch> batches_;  // those behind `used_` keep their memory for later
    size_t used_ = 0;
    size_t waiting_quads_ = 0;
    int width_ = 0;
    int height_ = 0;
    int drawn_quads_ = 0;
    int draw_calls_ = 0;
};

}  // namespace engine
