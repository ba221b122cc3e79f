#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <utility>
#include <vector>

#include "engine/core/ref.h"
#include "engine/math/matrix.h"
#include "engine/math/ray.h"
#include "engine/math/vector.h"

namespace engine {

struct Vertex {
    Vec3 position;
    Vec3 normal;
    Vec2 texture;                 // 0 to 1, from the lower left corner of the picture
    uint32_t color = 0xFFFFFFFF;  // as PackColor makes it
    int32_t bone = 0;             // the one that moves it, where there are bones
};

// The shape of something: triangles whose corners run clockwise, seen from outside. Whoever made it owns it;
// what draws it holds a Ref. It reaches the graphics driver when it is first drawn. Main thread only.
class Mesh final : public Referable {
  public:
    Mesh(std::vector<Vertex> vertices, std::vector<uint16_t> corners);

    const std::vector<Vertex>& Vertices() const { return vertices_; }
    const std::vector<uint16_t>& Corners() const { return corners_; }
    // The smallest box around it.
    const Bounds& Box() const { return box_; }

  private:
    friend class WorldDrawer;

    std::vector<Vertex> vertices_;
    std::vector<uint16_t> corners_;
    Bounds box_;
    std::shared_ptr<struct GpuMesh> gpu_;
};

// Puts a mesh together from simple shapes.
class MeshBuilder {
  public:
    enum class Corners {
        Own,     // each surface has its own, with its normal
        Shared,  // by all surfaces that meet there: a third of the work, for shaders that see for themselves
                 // where a surface faces ("Faceted", "Figure")
    };
    explicit MeshBuilder(Corners corners = Corners::Own) : shares_(corners == Corners::Shared) {}

    // What is added from here on has this colour, and hangs on this bone.
    MeshBuilder& Paint(const Color& color);
    MeshBuilder& OnBone(int bone);

    MeshBuilder& Box(const Bounds& box);
    // Standing on `foot`; with an upper radius of 0 it is a cone.
    MeshBuilder& Cylinder(Vec3 foot, float height, float radius, float upper_radius, int sides = 12);
    // The same without its ends, for what stands on something and is seen from above. Only for shared
    // corners.
    MeshBuilder& Mantle(Vec3 foot, float height, float radius, float upper_radius, int sides);
    MeshBuilder& Ball(Vec3 middle, float radius, int sides = 12);
    // A unit square around the origin that looks back along z, as markers and signs need it.
    MeshBuilder& Square();
    // The same, lying on the ground.
    MeshBuilder& Ground(const Rect& area, float height = 0);
    // A flat piece without dents, by its rim, that is seen from above.
    MeshBuilder& Plate(std::span<const Vec3> rim);
    // The same, each corner in its own colour; they run into one another.
    MeshBuilder& Plate(std::span<const Vec3> rim, std::span<const Color> colors);

    // Another piece, moved and turned. It takes the colour and the bone that hold here.
    MeshBuilder& Add(const MeshBuilder& piece, const Matrix& placement);

    std::unique_ptr<Mesh> Build() const& { return std::make_unique<Mesh>(vertices_, corners_); }
    std::unique_ptr<Mesh> Build() && {
        return std::make_unique<Mesh>(std::move(vertices_), std::move(corners_));
    }

  private:
    uint16_t Add(Vec3 position, Vec3 normal, Vec2 texture = {});
    // In any order: the side that the first corner's normal points to is the outside.
    void Triangle(uint16_t a, uint16_t b, uint16_t c) { Triangle(a, b, c, vertices_[a].normal); }
    void Triangle(uint16_t a, uint16_t b, uint16_t c, Vec3 outside);
    // A square with these half sides.
    void Side(Vec3 middle, Vec3 right, Vec3 up, Vec3 normal);
    void SharedBox(const Bounds& box);
    void SharedCylinder(Vec3 foot, float height, float radius, float upper_radius, int sides);
    void SharedBall(Vec3 middle, float radius, int sides);
    // Corners that follow one another.
    struct Ring {
        uint16_t first;
        int count;
        uint16_t operator[](int i) const { return static_cast<uint16_t>(first + i % count); }
    };
    Ring AddRing(Vec3 middle, float radius, int sides);
    // Between two rings with as many corners, or from one to a tip.
    void Belt(const Ring& lower, const Ring& upper, Vec3 middle);
    void Lid(const Ring& ring, Vec3 outside);

    const bool shares_;
    std::vector<Vertex> vertices_;
    std::vector<uint16_t> corners_;
    uint32_t color_ = 0xFFFFFFFF;
    int32_t bone_ = 0;
};

}  // namespace engine
