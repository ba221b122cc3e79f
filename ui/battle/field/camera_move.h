#pragma once

#include <memory>

#include "config/records/maps.h"
#include "engine/math/vector.h"
#include "engine/scene/component.h"

namespace game {

// Moves the eye of a battle, which is on the same object. What moves over the field is its offset; the eye
// stands before it, as near as the player's setting says.
class CameraMove final : public engine::Component {
  public:
    // Null where the map has no cameras: then it sees the middle of the field.
    explicit CameraMove(std::shared_ptr<const MapCameraConfigVO> cameras) : cameras_(std::move(cameras)) {}

    void OnCreate() override;
    void OnStep() override;

  private:
    // That of the own seat. False when there is none.
    bool TakeRecord();

    std::shared_ptr<const MapCameraConfigVO> cameras_;
    engine::Vec3 offset_;
    float distance_ = 0;  // from the offset to the eye, backwards
};

}  // namespace game
