#pragma once

#include <memory>
#include <span>

#include "engine/render/world/camera.h"
#include "engine/render/world/draw_queue.h"

namespace engine {

class WorldPicture;
struct StillWorld;

// Draws what the cameras see into the framebuffer that is bound, which has a depth buffer.
class WorldDrawer {
  public:
    WorldDrawer();
    ~WorldDrawer();
    WorldDrawer(const WorldDrawer&) = delete;

    // In the order of the cameras. `seconds` moves what shaders let flow. Less sharp than 1, it's drawn into
    // a smaller picture, which is then enlarged.
    void Draw(const DrawQueue& queue, std::span<Camera* const> cameras, int width, int height, float seconds,
              float sharpness = 1);
    // Into that picture, whatever is bound, and forgets what was asked of it.
    void Draw(WorldPicture& picture, float seconds);

    // In the last frame, of all cameras; or of the last picture.
    int Instances() const { return instances_; }
    int DrawCalls() const { return draw_calls_; }

  private:
    struct Driver;

    void DrawSmaller(const DrawQueue& queue, std::span<Camera* const> cameras, int width, int height,
                     float seconds, float sharpness);
    void Begin(int width, int height);
    void End();
    // For the programs: from where it's seen, and when.
    void Use(const Eye& eye, float seconds);
    // The groups that stand still, or the others. Of what is meant for one camera only, that of this one.
    void DrawGroups(const DrawQueue& queue, const Camera* camera, bool still);
    void DrawGroup(const DrawQueue::Group& group);
    // The picture of the last frame will do, as long as nothing there has changed.
    void DrawStill(const DrawQueue& queue, const Eye& eye, const Camera* camera, StillWorld& last);
    void DrawSprites(std::span<const DrawQueue::Sprite> sprites, const Eye& eye);

    std::unique_ptr<Driver> driver_;
    int instances_ = 0;
    int draw_calls_ = 0;
};

}  // namespace engine
