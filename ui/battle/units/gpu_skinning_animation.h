#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/math/vector.h"
#include "engine/render/texture.h"

namespace game {

// What a figure can do. Whoever shows a figure also says how long it has been doing it. The battle's own
// numbers and names for clips are rows in the sources of units and heroes.
enum class Clip : uint8_t { Move, Death, Idle, Dizzy, Attack, Enter, Cast, Jump, Topple, Count };

// The skeleton that all figures share; each part of a mesh hangs on one of its bones.
inline constexpr float skeleton_height = 1.9f;
enum class Bone : uint8_t { Body, Head, LeftArm, RightArm, LeftLeg, RightLeg, Weapon, Tail, Count };

// All clips of the skeleton, computed once and read by the graphics driver. How a clip looks is a function
// and a row in the source file.
class GPUSkinningAnimation {
  public:
    GPUSkinningAnimation();

    engine::Texture& Table() const { return *table_; }
    static constexpr int texels_a_frame = static_cast<int>(Bone::Count) * 3;
    int Frames() const { return frames_; }

    // The frame of the table that shows the clip so many seconds after its start.
    int FrameAt(Clip clip, float seconds) const;
    static float Length(Clip clip);  // seconds
    static bool Loops(Clip clip);

    // The matrix of the body in a frame, as rows. It's enough for figures that are far away.
    using Rows = std::array<engine::Vec4, 3>;
    const Rows& BodyAt(int frame) const { return bodies_[static_cast<size_t>(frame)]; }

  private:
    std::array<int, static_cast<size_t>(Clip::Count)> first_frames_;
    int frames_ = 0;
    std::vector<Rows> bodies_;
    std::unique_ptr<engine::Texture> table_;
};

}  // namespace game
