#include "ui/battle/units/gpu_skinning_animation.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <span>
#include <vector>

#include "engine/math/half.h"
#include "engine/math/matrix.h"

namespace game {

using engine::Matrix;
using engine::Quaternion;
using engine::Vec3;

namespace {

constexpr float frames_a_second = 24;
constexpr auto bone_count = static_cast<size_t>(Bone::Count);

struct Joint {
    Vec3 place;   // where it turns, on a figure that stands still
    Bone parent;  // itself: none
};
constexpr std::array<Joint, bone_count> joints = {{
    {{0, 0.5f, 0}, Bone::Body},
    {{0, 1.1f, 0}, Bone::Body},
    {{-0.3f, 1.02f, 0}, Bone::Body},
    {{0.3f, 1.02f, 0}, Bone::Body},
    {{-0.13f, 0.5f, 0}, Bone::LeftLeg},
    {{0.13f, 0.5f, 0}, Bone::RightLeg},
    {{0.42f, 0.62f, 0.1f}, Bone::RightArm},
    {{0, 1.0f, -0.18f}, Bone::Body},
}};

// Degrees about the axes: x bends forward, y turns to the right, z leans to the left.
struct Pose {
    std::array<Vec3, bone_count> bones{};
    Vec3 whole{};  // about the feet
    Vec3 lift{};
    float size = 1;

    Vec3& operator[](Bone bone) { return bones[static_cast<size_t>(bone)]; }
};

// `time` runs from 0 to 1 during the clip.
float Wave(float time) {
    return std::sin(time * 2 * std::numbers::pi_v<float>);
}
// Rises to 1 and falls back to 0.
float Arc(float time) {
    return std::sin(time * std::numbers::pi_v<float>);
}

// Straight lines between keys, each of which is a time and the value at that time.
float Between(std::initializer_list<engine::Vec2> keys, float time) {
    const engine::Vec2* next = std::find_if(keys.begin() + 1, keys.end() - 1,
                                            [&](const engine::Vec2& key) { return key.x >= time; });
    const engine::Vec2& last = next[-1];
    return engine::Lerp(last.y, next->y, (time - last.x) / (next->x - last.x));
}

Pose Walk(float time) {
    Pose pose;
    const float swing = Wave(time) * 34;
    pose[Bone::LeftLeg].x = -swing;
    pose[Bone::RightLeg].x = swing;
    pose[Bone::LeftArm].x = swing;
    pose[Bone::RightArm].x = -swing * 0.5f;
    pose[Bone::Body] = {6, Wave(time) * 5, 0};
    pose[Bone::Tail].x = 14 + std::abs(Wave(time)) * 8;
    pose.lift.y = std::abs(std::cos(time * 2 * std::numbers::pi_v<float>)) * 0.06f;
    return pose;
}
Pose Breathe(float time) {
    Pose pose;
    pose[Bone::Body].x = Wave(time) * 1.5f;
    pose[Bone::Head].x = -Wave(time) * 2;
    pose[Bone::LeftArm] = {Wave(time) * 3, 0, -6};
    pose[Bone::RightArm] = {-Wave(time) * 3, 0, 6};
    pose[Bone::Tail].x = 4 + Wave(time) * 3;
    return pose;
}
Pose FallOver(float time) {
    Pose pose;
    const float fallen = std::min(1.0f, time * 1.8f);
    pose.whole.x = -86 * fallen * fallen;
    pose[Bone::LeftArm].x = -70 * fallen;
    pose[Bone::RightArm].x = -50 * fallen;
    pose.lift.y = 0.12f * fallen - std::max(0.0f, time - 0.75f) * 1.6f;  // at last it sinks into the ground
    return pose;
}
// Falls on its side and stays there.
Pose Topple(float time) {
    Pose pose;
    const float fallen = std::min(1.0f, time * 1.2f);
    pose.whole.z = 84 * fallen * fallen;
    pose.lift.y = 0.3f * fallen;
    pose[Bone::Head].x = 25 * fallen;
    pose[Bone::Tail].z = -20 * fallen;
    return pose;
}
Pose Sway(float time) {
    Pose pose;
    pose.whole.z = Wave(time) * 7;
    pose[Bone::Head] = {12, Wave(time) * 20, Wave(time + 0.25f) * 14};
    pose[Bone::LeftArm].z = -14;
    pose[Bone::RightArm].z = 14;
    return pose;
}
Pose Strike(float time) {
    Pose pose;
    pose[Bone::RightArm].x = Between({{0, 0}, {0.4f, -140}, {0.62f, -30}, {0.8f, -25}, {1, 0}}, time);
    pose[Bone::Weapon].x = Between({{0, 0}, {0.4f, -15}, {0.62f, 55}, {0.8f, 50}, {1, 0}}, time);
    pose[Bone::Body] = {Between({{0, 0}, {0.4f, -9}, {0.62f, 16}, {1, 0}}, time),
                        Between({{0, 0}, {0.4f, 16}, {0.62f, -18}, {1, 0}}, time), 0};
    pose.lift.z = Between({{0, 0}, {0.4f, -0.05f}, {0.62f, 0.2f}, {1, 0}}, time);
    return pose;
}
Pose Raise(float time) {
    Pose pose;
    pose[Bone::RightArm].x = -150 * Arc(time);
    pose[Bone::LeftArm].x = -120 * Arc(time);
    pose[Bone::Head].x = -14 * Arc(time);
    pose.lift.y = 0.12f * Arc(time);
    return pose;
}
Pose Land(float time) {
    Pose pose;
    pose.lift.y = Between({{0, 0.5f}, {0.3f, 0}, {0.5f, 0.14f}, {0.7f, 0}, {1, 0}}, time);
    pose.size = Between({{0, 0.9f}, {0.2f, 1.08f}, {0.32f, 0.94f}, {0.6f, 1}, {1, 1}}, time);
    pose[Bone::LeftArm].z = -60 * (1 - time);
    pose[Bone::RightArm].z = 60 * (1 - time);
    return pose;
}
Pose Leap(float time) {
    Pose pose;
    pose.lift.y = 1.1f * Arc(time);
    pose[Bone::LeftLeg].x = -40 * Arc(time);
    pose[Bone::RightLeg].x = 30 * Arc(time);
    pose[Bone::Tail].x = 40 * Arc(time);
    return pose;
}

struct Row {
    float seconds;
    bool loops;  // the others keep their last frame
    Pose (*pose)(float time);
};
constexpr std::array<Row, static_cast<size_t>(Clip::Count)> rows = {{
    {0.75f, true, Walk},
    {1.3f, false, FallOver},
    {2, true, Breathe},
    {1.2f, true, Sway},
    {0.6f, false, Strike},
    {0.45f, false, Land},
    {0.8f, false, Raise},
    {0.5f, false, Leap},
    {0.8f, false, Topple},
}};

int FramesOf(const Row& row) {
    return static_cast<int>(row.seconds * frames_a_second);
}

Matrix Turned(Vec3 place, Vec3 degrees) {
    return Matrix::Placement(place, Quaternion::FromEuler(degrees), {1, 1, 1}) *
           Matrix::Placement(-place, {}, {1, 1, 1});
}

// Adds the matrices of a pose to the table, and returns that of the body.
Matrix Bake(Pose pose, std::vector<uint16_t>& table) {
    std::array<Matrix, bone_count> bones;
    const Matrix whole =
        Matrix::Placement(pose.lift, Quaternion::FromEuler(pose.whole), Vec3(1, 1, 1) * pose.size);
    for (size_t i = 0; i < bone_count; ++i) {
        const auto parent = static_cast<size_t>(joints[i].parent);
        bones[i] = (parent == i ? whole : bones[parent]) * Turned(joints[i].place, pose.bones[i]);
        for (size_t row = 0; row < 3; ++row) {
            for (size_t column = 0; column < 4; ++column) {
                table.push_back(engine::ToHalf(bones[i].m[column * 4 + row]));
            }
        }
    }
    return bones[static_cast<size_t>(Bone::Body)];
}

}  // namespace

GPUSkinningAnimation::GPUSkinningAnimation() {
    std::vector<uint16_t> table;
    for (size_t clip = 0; clip < rows.size(); ++clip) {
        first_frames_[clip] = frames_;
        const int count = FramesOf(rows[clip]);
        for (int frame = 0; frame < count; ++frame) {
            const int last = rows[clip].loops ? count : count - 1;
            const Matrix body =
                Bake(rows[clip].pose(static_cast<float>(frame) / static_cast<float>(last)), table);
            Rows& kept = bodies_.emplace_back();
            for (size_t row = 0; row < 3; ++row) {
                kept[row] = {body.m[row], body.m[row + 4], body.m[row + 8], body.m[row + 12]};
            }
        }
        frames_ += count;
    }
    const std::span<const uint16_t> numbers = table;
    table_ = engine::Texture::FromNumbers(
        texels_a_frame, frames_, {reinterpret_cast<const uint8_t*>(numbers.data()), numbers.size_bytes()});
}

int GPUSkinningAnimation::FrameAt(Clip clip, float seconds) const {
    const auto row = static_cast<size_t>(clip);
    const int count = FramesOf(rows[row]);
    const int frame = std::max(0, static_cast<int>(seconds * frames_a_second));
    return first_frames_[row] + (rows[row].loops ? frame % count : std::min(frame, count - 1));
}

float GPUSkinningAnimation::Length(Clip clip) {
    return rows[static_cast<size_t>(clip)].seconds;
}

bool GPUSkinningAnimation::Loops(Clip clip) {
    return rows[static_cast<size_t>(clip)].loops;
}

}  // namespace game
