#pragma once

#include <memory>

#include "engine/render/image.h"

namespace engine {

// Sees what lies before the first camera of this machine, from its making on. A picture may stand in for the
// device. Main thread only, which never waits for the device: that may take seconds to begin or to stop.
//
//     Webcam webcam;
//     if (const std::shared_ptr<const Image> seen = webcam.Take()) ...  // each frame
class Webcam {
  public:
    // Whether this machine has a device that may be used. Some see nothing, which only HasEnded tells.
    static bool IsThere();

    explicit Webcam(std::shared_ptr<const Image> stand_in = nullptr);
    ~Webcam();
    Webcam(const Webcam&) = delete;

    // The latest picture; null until there's a new one.
    std::shared_ptr<const Image> Take();
    // Nothing will come any more: others have it, or it was pulled out.
    bool HasEnded() const;

  private:
    struct Work;

    std::shared_ptr<const Image> stand_in_;
    std::shared_ptr<Work> work_;  // none for a picture
};

}  // namespace engine
