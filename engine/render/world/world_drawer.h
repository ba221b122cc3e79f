#pragma once

#include <memory>
#include <span>

#include "engine/render/world/camera.h"
#include "engine/render/world/draw_queue.h"

namespace engine {

// Draws what the cameras see into the framebuffer that is bound, which has a depth buffer.
class WorldDrawer {
  public:
    WorldDrawer();
    ~WorldDrawer();
    WorldDrawer(const WorldDrawer&) = delete;

    // In the order of the cameras. `seconds` moves what shaders let flow.
    void Draw(const DrawQueue& queue, std::span<Camera* const> cameras, int width, int height, float seconds);

    // In the last frame, of all cameras.
    int Instances() const { return instances_; }
    int DrawCalls() const { return draw_calls_; }

  private:
    struct Driver;

    // Those that stand still, or the others.
    void DrawGroups(const DrawQueue& queue, const Camera& camera, bool still);
    void DrawGroup(const DrawQueue::Group& group);
    // The picture of the last frame will do, as long as nothing there has changed.
    void DrawStill(const DrawQueue& queue, const Camera& camera, int width, int height);
    void DrawSprites(std::span<const DrawQueue::Sprite> sprites, const Camera& camera);

    std::unique_ptr<Driver> driver_;
    int instances_ = 0;
    int draw_calls_ = 0;
};

}  // namespace engine
