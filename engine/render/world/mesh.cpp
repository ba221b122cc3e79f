#include "engine/render/world/mesh.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/core/error.h"
#include "engine/render/quad.h"

namespace engine {

namespace {

Bounds BoxAround(const std::vector<Vertex>& vertices) {
    if (vertices.empty()) return {};
    Vec3 min = vertices[0].position;
    Vec3 max = min;
    for (const Vertex& vertex : vertices) {
        const Vec3& at = vertex.position;
        min = {std::min(min.x, at.x), std::min(min.y, at.y), std::min(min.z, at.z)};
        max = {std::max(max.x, at.x), std::max(max.y, at.y), std::max(max.z, at.z)};
    }
    return {(min + max) / 2, (max - min) / 2};
}

// Round about the y axis.
Vec3 Around(float turns) {
    const float angle = turns * 2 * std::numbers::pi_v<float>;
    return {std::cos(angle), 0, std::sin(angle)};
}

}  // namespace

Mesh::Mesh(std::vector<Vertex> vertices, std::vector<uint16_t> corners)
    : vertices_(std::move(vertices)), corners_(std::move(corners)), box_(BoxAround(vertices_)) {
    const bool sound =
        corners_.size() % 3 == 0 && std::all_of(corners_.begin(), corners_.end(),
                                                [&](uint16_t corner) { return corner < vertices_.size(); });
    if (!sound) Throw(ErrorKind::Argument, "a mesh needs three corners for each triangle, all of them there");
}

MeshBuilder& MeshBuilder::Paint(const Color& color) {
    color_ = PackColor(color);
    return *this;
}

MeshBuilder& MeshBuilder::OnBone(int bone) {
    bone_ = bone;
    return *this;
}

MeshBuilder& MeshBuilder::Box(const Bounds& box) {
    if (shares_) {
        SharedBox(box);
        return *this;
    }
    const Vec3 x = {box.extents.x, 0, 0};
    const Vec3 y = {0, box.extents.y, 0};
    const Vec3 z = {0, 0, box.extents.z};
    for (const float sign : {-1.0f, 1.0f}) {
        Side(box.center + x * sign, z, y, {sign, 0, 0});
        Side(box.center + y * sign, x, z, {0, sign, 0});
        Side(box.center + z * sign, x, y, {0, 0, sign});
    }
    return *this;
}

MeshBuilder& MeshBuilder::Cylinder(Vec3 foot, float height, float radius, float upper_radius, int sides) {
    if (shares_) {
        SharedCylinder(foot, height, radius, upper_radius, sides);
        return *this;
    }
    const Vec3 top = foot + Vec3(0, height, 0);
    const uint16_t lower_middle = Add(foot, {0, -1, 0});
    const uint16_t upper_middle = Add(top, {0, 1, 0});
    for (int i = 0; i < sides; ++i) {
        const Vec3 out = Around(static_cast<float>(i) / static_cast<float>(sides));
        const Vec3 next = Around(static_cast<float>(i + 1) / static_cast<float>(sides));
        const Vec3 slope = {0, (radius - upper_radius) / height, 0};
        const uint16_t a = Add(foot + out * radius, Normalized(out + slope));
        const uint16_t b = Add(foot + next * radius, Normalized(next + slope));
        const uint16_t c = Add(top + out * upper_radius, Normalized(out + slope));
        const uint16_t d = Add(top + next * upper_radius, Normalized(next + slope));
        Triangle(a, b, c);
        if (upper_radius > 0) {
            Triangle(d, b, c);
            Triangle(upper_middle, Add(top + out * upper_radius, {0, 1, 0}),
                     Add(top + next * upper_radius, {0, 1, 0}));
        }
        Triangle(lower_middle, Add(foot + out * radius, {0, -1, 0}), Add(foot + next * radius, {0, -1, 0}));
    }
    return *this;
}

MeshBuilder& MeshBuilder::Mantle(Vec3 foot, float height, float radius, float upper_radius, int sides) {
    const Vec3 up = {0, height, 0};
    const Ring lower = AddRing(foot, radius, sides), upper = AddRing(foot + up, upper_radius, sides);
    Belt(lower, upper, foot + up / 2);
    return *this;
}

MeshBuilder& MeshBuilder::Ball(Vec3 middle, float radius, int sides) {
    if (shares_) {
        SharedBall(middle, radius, sides);
        return *this;
    }
    const int rings = std::max(2, sides / 2);
    std::vector<uint16_t> last;
    for (int ring = 0; ring <= rings; ++ring) {
        const float angle = static_cast<float>(ring) / static_cast<float>(rings) * std::numbers::pi_v<float>;
        std::vector<uint16_t> now;
        for (int side = 0; side <= sides; ++side) {
            const Vec3 out = Around(static_cast<float>(side) / static_cast<float>(sides)) * std::sin(angle) +
                             Vec3(0, -std::cos(angle), 0);
            now.push_back(Add(middle + out * radius, out));
        }
        for (size_t side = 0; ring > 0 && side + 1 < now.size(); ++side) {
            if (ring > 1) Triangle(last[side], last[side + 1], now[side]);
            if (ring < rings) Triangle(now[side + 1], last[side + 1], now[side]);
        }
        last = std::move(now);
    }
    return *this;
}

MeshBuilder& MeshBuilder::Square() {
    Side({}, {0.5f, 0, 0}, {0, 0.5f, 0}, {0, 0, -1});
    return *this;
}

MeshBuilder& MeshBuilder::Ground(const Rect& area, float height) {
    const Vec2 middle = area.Center();
    Side({middle.x, height, middle.y}, {area.width / 2, 0, 0}, {0, 0, area.height / 2}, {0, 1, 0});
    return *this;
}

MeshBuilder& MeshBuilder::Plate(std::span<const Vec3> rim) {
    const Ring ring = {static_cast<uint16_t>(vertices_.size()), static_cast<int>(rim.size())};
    for (const Vec3 corner : rim) Add(corner, {0, 1, 0});
    Lid(ring, {0, 1, 0});
    return *this;
}

MeshBuilder& MeshBuilder::Plate(std::span<const Vec3> rim, std::span<const Color> colors) {
    const Ring ring = {static_cast<uint16_t>(vertices_.size()), static_cast<int>(rim.size())};
    for (size_t i = 0; i < rim.size(); ++i) Paint(colors[i]).Add(rim[i], {0, 1, 0});
    Lid(ring, {0, 1, 0});
    return *this;
}

MeshBuilder& MeshBuilder::Add(const MeshBuilder& piece, const Matrix& placement) {
    const size_t first = vertices_.size();
    for (const Vertex& vertex : piece.vertices_) {
        Add(placement.Point(vertex.position), Normalized(placement.Direction(vertex.normal)), vertex.texture);
    }
    for (const uint16_t corner : piece.corners_) corners_.push_back(static_cast<uint16_t>(first + corner));
    return *this;
}

void MeshBuilder::SharedBox(const Bounds& box) {
    uint16_t corners[8];
    for (int i = 0; i < 8; ++i) {
        const Vec3 out = {i & 1 ? 1.0f : -1.0f, i & 2 ? 1.0f : -1.0f, i & 4 ? 1.0f : -1.0f};
        corners[i] = Add(box.center + box.extents * out, Normalized(out));
    }
    static constexpr int sides[6][4] = {{0, 2, 6, 4}, {1, 3, 7, 5}, {0, 1, 5, 4},
                                        {2, 3, 7, 6}, {0, 1, 3, 2}, {4, 5, 7, 6}};
    for (const auto& side : sides) {
        const uint16_t from = corners[side[0]], to = corners[side[2]];
        const Vec3 outside = vertices_[from].position + vertices_[to].position - box.center * 2;
        for (const int between : {side[1], side[3]}) Triangle(from, corners[between], to, outside);
    }
}

void MeshBuilder::SharedCylinder(Vec3 foot, float height, float radius, float upper_radius, int sides) {
    const Vec3 top = foot + Vec3(0, height, 0);
    const Ring lower = AddRing(foot, radius, sides), upper = AddRing(top, upper_radius, sides);
    Lid(lower, {0, -1, 0});
    Belt(lower, upper, (foot + top) / 2);
    Lid(upper, {0, 1, 0});
}

void MeshBuilder::SharedBall(Vec3 middle, float radius, int sides) {
    const int rings = std::max(2, sides / 2);
    Ring last = AddRing(middle - Vec3(0, radius, 0), 0, sides);
    for (int ring = 1; ring <= rings; ++ring) {
        const float angle = static_cast<float>(ring) / static_cast<float>(rings) * std::numbers::pi_v<float>;
        const Ring now = AddRing(middle - Vec3(0, radius * std::cos(angle), 0),
                                 ring == rings ? 0 : radius * std::sin(angle), sides);
        Belt(last, now, middle);
        last = now;
    }
}

void MeshBuilder::Belt(const Ring& lower, const Ring& upper, Vec3 middle) {
    const int sides = std::max(lower.count, upper.count);
    for (int i = 0; i < sides; ++i) {
        const uint16_t a = lower[i], b = lower[i + 1], c = upper[i], d = upper[i + 1];
        const Vec3 outside = (vertices_[a].position + vertices_[d].position) / 2 - middle;
        if (a != b) Triangle(a, b, c, outside);
        if (c != d) Triangle(d, b, c, outside);
    }
}

MeshBuilder::Ring MeshBuilder::AddRing(Vec3 middle, float radius, int sides) {
    const Ring ring = {static_cast<uint16_t>(vertices_.size()), radius > 0 ? sides : 1};
    const Vec3 turn = Around(1 / static_cast<float>(sides));
    Vec3 out = {1, 0, 0};
    for (int i = 0; i < ring.count; ++i) {
        Add(middle + out * radius, out);
        out = {out.x * turn.x - out.z * turn.z, 0, out.x * turn.z + out.z * turn.x};
    }
    return ring;
}

void MeshBuilder::Lid(const Ring& ring, Vec3 outside) {
    for (int i = 2; i < ring.count; ++i) Triangle(ring[0], ring[i - 1], ring[i], outside);
}

uint16_t MeshBuilder::Add(Vec3 position, Vec3 normal, Vec2 texture) {
    if (vertices_.size() > 0xFFFF) Throw(ErrorKind::Overflow, "a mesh has at most 65536 corners");
    vertices_.push_back({position, normal, texture, color_, bone_});
    return static_cast<uint16_t>(vertices_.size() - 1);
}

void MeshBuilder::Triangle(uint16_t a, uint16_t b, uint16_t c, Vec3 outside) {
    const Vec3 from = vertices_[a].position;
    const Vec3 facing = Cross(vertices_[b].position - from, vertices_[c].position - from);
    if (Dot(facing, outside) < 0) std::swap(b, c);
    corners_.insert(corners_.end(), {a, b, c});
}

void MeshBuilder::Side(Vec3 middle, Vec3 right, Vec3 up, Vec3 normal) {
    const uint16_t a = Add(middle - right - up, normal, {0, 0});
    const uint16_t b = Add(middle + right - up, normal, {1, 0});
    const uint16_t c = Add(middle - right + up, normal, {0, 1});
    const uint16_t d = Add(middle + right + up, normal, {1, 1});
    Triangle(a, b, c);
    Triangle(d, b, c);
}

}  // namespace engine
