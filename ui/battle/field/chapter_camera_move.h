#pragma once

#include <cstdint>
#include <vector>

#include "ui/battle/field/pulled_camera.h"

namespace game {

// An eye and where it looks.
struct CameraPose {
    engine::Vec3 place;
    engine::Vec3 degrees;
};

// The eye above a map of chapters. The player pulls it sideways; its screen sends it to a chapter and back.
class ChapterCameraMove final : public PulledCamera {
  public:
    // The first of the chapters is the free view over the map.
    ChapterCameraMove(const CameraPose& start, std::vector<CameraPose> chapters)
        : start_(start), chapters_(std::move(chapters)) {}

    void OnCreate() override;
    void OnStep() override;

    void InitCamera();
    // Moves to a chapter at once.
    void SetTarget(int32_t chapter);
    void MoveTarget(int32_t chapter, float seconds);
    void SliderCameraScale(float distance);

  private:
    void LeaveMap(int32_t chapter);
    void Look(const CameraPose& pose);
    void Glide(float seconds);
    void TellArrival();
    void TellTouches();
    engine::Vec3 Limited(engine::Vec3 offset) const override;

    const CameraPose start_;
    const std::vector<CameraPose> chapters_;
    engine::Vec3 map_place_;  // from where it went to a chapter
    int32_t chapter_ = 0;
    CameraPose now_, target_;
    float glide_left_ = 0;  // seconds
    bool was_pulled_ = false;
};

}  // namespace game
