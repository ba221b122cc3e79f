#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <thread>

#include "engine/render/image.h"

namespace engine {

// Sees what lies before the first camera of this machine, from its making on. A picture may stand in for the
// device. Main thread only; its end waits for the device to stop, which takes some hundredths of a second.
//
//     Camera camera;
//     if (const std::shared_ptr<const Image> seen = camera.Take()) ...  // each frame
class Camera {
  public:
    // Whether this machine has one that may be used.
    static bool IsThere();

    explicit Camera(std::shared_ptr<const Image> stand_in = nullptr);
    ~Camera();
    Camera(const Camera&) = delete;

    // The latest picture; null until there's a new one.
    std::shared_ptr<const Image> Take();
    // Nothing will come any more: others have it, or it was pulled out.
    bool HasEnded() const { return has_ended_; }

  private:
    void See();

    std::atomic<bool> is_over_ = false;
    std::atomic<bool> has_ended_ = false;
    std::mutex mutex_;
    std::shared_ptr<const Image> latest_;
    std::thread thread_;  // none for a picture
};

}  // namespace engine
