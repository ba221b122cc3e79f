#include "ui/battle/field/landscape.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <tuple>
#include <utility>

#include "app/services/setting_manager.h"
#include "engine/math/random.h"

namespace game {

using engine::Color;
using engine::Hex;
using engine::Matrix;
using engine::Mesh;
using engine::MeshBuilder;
using engine::Quaternion;
using engine::Rect;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float margin = 50;  // of ground around all that is played on
// Battles are seen from the south, so their cameras see more of the land in the north and at its corners.
constexpr float more_at_sides = 20, more_behind = 30;
constexpr float pad_size = FieldPlan::pad_size;

// Heights of flat layers above the ground: higher ones cover lower ones.
constexpr float edge_height = 0.02f;
constexpr float way_height = 0.04f;
constexpr float shade_height = 0.06f;

Color Mix(const Color& a, const Color& b, float part) {
    return {engine::Lerp(a.r, b.r, part), engine::Lerp(a.g, b.g, part), engine::Lerp(a.b, b.b, part)};
}

std::unique_ptr<Mesh> MakeCrystal(const Color& color) {
    return MeshBuilder(MeshBuilder::Corners::Shared)
        .Paint(color)
        .Cylinder({0, -0.3f, 0}, 0.75f, 0.36f, 0, 5)
        .Cylinder({0, -0.8f, 0}, 0.5f, 0.05f, 0.36f, 5)
        .Build();
}

}  // namespace

class Landscape::Builder {
  public:
    explicit Builder(Landscape& landscape)
        : landscape_(landscape), plan_(landscape.plan_), colors_(*landscape.colors_) {
        std::vector<Vec3> places;
        for (const FieldPlan::Pad& pad : plan_.pads) places.push_back(pad.place);
        for (const FieldPlan::Way& way : plan_.ways) {
            places.insert(places.end(), way.corners.begin(), way.corners.end());
            around_ways_.push_back(Around(way.corners));
        }
        played_ = Around(places);
        if (plan_.ways.empty() && !plan_.castles.empty()) fronts_ = Fronts(plan_.castles.front().place);
    }

    void Build() {
        AddMeadow();
        for (const FieldPlan::Way& way : plan_.ways) AddWay(way);
        if (plan_.ways.empty() && !plan_.castles.empty()) {
            AddTracks(plan_.castles.front().place);
            AddFence(plan_.castles.front().place);
        }
        for (const FieldPlan::Pad& pad : plan_.pads) AddPad(pad);
        for (const FieldPlan::Gate& gate : plan_.gates) AddGate(gate);
        for (const FieldPlan::Gate& castle : plan_.castles) AddCastle(castle);
        AddPlants();
        for (auto& [tile, mesh] : meshes_) landscape_.meshes_.push_back(std::move(mesh).Build());
    }

  private:
    static Rect Around(const std::vector<Vec3>& places) {
        if (places.empty()) return {};
        const auto [left, right] = std::ranges::minmax(places, {}, &Vec3::x);
        const auto [near, far] = std::ranges::minmax(places, {}, &Vec3::z);
        return engine::RectBetween({left.x, near.z}, {right.x, far.z});
    }
    // The colour at this place of something that has this green on the meadow.
    Color Green(uint32_t rgb, Vec3 place) const {
        const Color green = Hex(rgb);
        Color mixed = colors_.Mixed(green);
        for (const FieldPlan::Season& season : plan_.seasons) {
            const float part = 2 - 2 * Distance(place, season.place) / season.radius;
            if (part <= 0) continue;
            mixed = Mix(mixed, FieldColors::Of(season.colors).Mixed(green), std::min(part, 1.0f));
        }
        return mixed;
    }
    // The mesh of the tile around this place. Tiles that the camera doesn't see aren't drawn.
    MeshBuilder& At(Vec3 place) {
        constexpr float tile = 16;
        const std::pair key(std::floor(place.x / tile), std::floor(place.z / tile));
        return meshes_.try_emplace(key, MeshBuilder::Corners::Shared).first->second;
    }
    float Between(float low, float high) {
        return engine::Lerp(low, high, static_cast<float>(random_.Range(0, 1024)) / 1024);
    }

    // The size of a cell of the ground: larger on huge maps, so that there are never too many.
    static float CellOf(const Rect& area, float usual) {
        return std::max({usual, area.width / 100, area.height / 100});
    }

    // The distance to the nearest way, pad or clearing, where nothing may stand; at most `enough`, so that a
    // large map needn't look at all of them.
    float Room(Vec3 place, float enough = margin) const {
        float room = enough;
        for (size_t way = 0; way < plan_.ways.size(); ++way) {
            // Most ways of a large map are far away.
            const Rect near = around_ways_[way].Grown(room + FieldPlan::way_width / 2);
            if (!near.Contains({place.x, place.z})) continue;
            room = std::min(room, FieldPlan::DistanceTo(plan_.ways[way], place) - FieldPlan::way_width / 2);
        }
        for (const FieldPlan::Pad& pad : plan_.pads) {
            room = std::min(room, Distance(place, pad.place) - pad_size);
        }
        for (const FieldPlan::Gate& castle : plan_.castles) {
            room = std::min(room, Distance(place, castle.place) - 3);
        }
        for (const FieldPlan::Clearing& clearing : plan_.clearings) {
            room = std::min(room, Distance(place, clearing.place) - clearing.radius);
        }
        // On a field without ways, besiegers come straight from its sides: those strips stay free.
        for (const Vec3& front : fronts_) {
            const Vec3 from_castle = place - plan_.castles.front().place;
            const float along = std::max(Dot(from_castle, front), 0.0f);
            room = std::min(room, Length(from_castle - front * along) - plan_.half_front);
        }
        return room;
    }
    // Whether something of this height hides neither a way nor a pad, with so much left free at its sides.
    // The eye looks down at about half a right angle, so it hides as much ground as it is high.
    bool HidesNothing(Vec3 foot, float height, float free = 0.9f) const {
        for (float behind = 0; behind < height; behind += 0.7f) {
            if (Room(foot + Vec3(0, 0, behind), free) < free) return false;
        }
        return true;
    }

    // The land around all that is played on: no camera sees its end.
    Rect Land(float around) const {
        const Rect land = played_.Grown(around);
        if (landscape_.is_far_away_) return land;
        return {land.x - more_at_sides, land.y, land.width + 2 * more_at_sides, land.height + more_behind};
    }

    void AddMeadow() {
        const Rect ground = Land(margin);
        const float cell = CellOf(ground, 3.5f);
        const auto columns = static_cast<int>(ground.width / cell) + 1;
        const auto rows = static_cast<int>(ground.height / cell) + 1;
        // Corners of the grid are moved a little, the same for all cells that meet there.
        struct Corner {
            Vec3 place;
            Color color;
        };
        const auto corner = [&](int column, int row) {
            const float angle = static_cast<float>(column * 7 + row * 13);
            const Vec3 place = {ground.x + (static_cast<float>(column) + 0.3f * std::sin(angle)) * cell, 0,
                                ground.y + (static_cast<float>(row) + 0.3f * std::cos(angle)) * cell};
            return Corner{place, Grass(place)};
        };
        std::vector<Corner> near, far;  // of a row
        for (int column = 0; column <= columns; ++column) far.push_back(corner(column, 0));
        for (int row = 0; row < rows; ++row) {
            near = std::exchange(far, {});
            for (int column = 0; column <= columns; ++column) far.push_back(corner(column, row + 1));
            for (size_t column = 0; column + 1 < near.size(); ++column) {
                const std::array corners = {near[column], near[column + 1], far[column], far[column + 1]};
                for (const size_t first : {0, 1}) {
                    const float shade = Between(0, 0.05f);
                    std::array<Vec3, 3> triangle;
                    std::array<Color, 3> colors;
                    for (size_t i = 0; i < 3; ++i) {
                        triangle[i] = corners[first + i].place;
                        colors[i] = Mix(corners[first + i].color, Green(0x2f6a3c, triangle[i]), shade);
                    }
                    At(triangle[0]).Plate(triangle, colors);
                }
            }
        }
    }
    // Grass is lightest where everybody walks; sunny and mossy patches run into one another.
    Color Grass(Vec3 place) const {
        const float far = std::clamp(Room(place, 15) / 15, 0.0f, 1.0f);
        const float patch = std::sin(place.x * 0.31f + std::sin(place.z * 0.17f) * 2) *
                            std::sin(place.z * 0.27f + std::sin(place.x * 0.13f) * 2);
        const Color near =
            Mix(Green(0x86b957, place), Green(0x9cc25c, place), std::clamp(patch, 0.0f, 1.0f) * 0.7f);
        return Mix(Mix(near, Green(0x5c9a4c, place), std::clamp(-patch, 0.0f, 1.0f) * 0.55f),
                   Green(0x3b6e3e, place), far * far * (3 - 2 * far));
    }

    void AddWay(const FieldPlan::Way& way) {
        const float half = FieldPlan::way_width / 2;
        AddBand(way.corners, half + 0.16f, edge_height, colors_.edge);
        AddBand(way.corners, half, way_height, colors_.way);
        for (size_t i = 1; i < way.corners.size(); ++i) {
            const Vec3 from = way.corners[i - 1];
            const Vec3 along = Normalized(way.corners[i] - from);
            const float length = Distance(way.corners[i], from);
            const float apart = std::max(landscape_.is_far_away_ ? 2.0f : 1.0f, length / 100);
            for (float at = Between(0, 1); at < length; at += apart * Between(0.7f, 1.9f)) {
                for (const float side : {-1.0f, 1.0f}) {
                    const float out = side * (half + Between(0.18f, 0.4f));
                    const Vec3 place = from + along * at + Vec3(along.z, 0, -along.x) * out;
                    if (Room(place, 0.2f) > 0.1f) AddStone(place, Between(0.09f, 0.2f));
                }
            }
        }
    }

    // Trodden ground: where besiegers come from, and around the castle.
    void AddTracks(Vec3 castle) {
        constexpr float half = 2.2f, yard = 4.6f;
        for (const auto& [wider, height, color] :
             {std::tuple(0.3f, edge_height, colors_.edge), std::tuple(0.0f, way_height, colors_.way)}) {
            AddBand({castle}, yard + wider, height, color);
            for (const Vec3& front : fronts_) {
                float length = 0;
                for (const FieldPlan::Pad& pad : plan_.pads)
                    length = std::max(length, Dot(pad.place - castle, front));
                AddBand({castle, castle + front * (length + margin * 0.8f)}, half + wider, height, color);
            }
        }
    }
    // What besiegers strike where they stop: a low fence, which hides nobody. It leaves room for pads, and
    // for the names of heroes, which stand before them.
    void AddFence(Vec3 castle) {
        constexpr float reach = 1.45f, apart = 0.42f, radius = 0.15f;
        if (plan_.front_distance <= 0) return;
        for (const Vec3& front : fronts_) {
            const Vec3 along = {front.z, 0, -front.x};
            const Vec3 middle = castle + front * (plan_.front_distance - reach);
            for (float at = -plan_.half_front; at <= plan_.half_front; at += apart) {
                const Vec3 foot = middle + along * at;
                if (IsOnPad(foot, radius) || IsOnName(foot, radius)) continue;
                const float height = Between(0.4f, 0.55f);
                MeshBuilder& mesh = At(foot).Paint(Mix(Hex(0x7a5a3c), Hex(0xa07a50), Between(0, 1)));
                mesh.Mantle(foot, height, radius, radius, 6);
                mesh.Paint(Hex(0xc9a878)).Mantle(foot + Vec3(0, height, 0), 0.25f, radius, 0, 6);
            }
        }
    }
    // Before a battle only the pads tell: all stand on one side, or on all four.
    std::vector<Vec3> Fronts(Vec3 castle) const {
        if (!plan_.fronts.empty()) return plan_.fronts;
        std::vector<Vec3> sides = {{0, 0, -1}, {0, 0, 1}, {-1, 0, 0}, {1, 0, 0}};
        Vec3 pads;
        for (const FieldPlan::Pad& pad : plan_.pads) pads += pad.place - castle;
        const bool is_all_around = Length(pads) < static_cast<float>(plan_.pads.size());
        if (!is_all_around)
            std::erase_if(sides, [&](Vec3 side) { return Dot(side, Normalized(pads)) < 0.8f; });
        return sides;
    }

    void AddBand(const std::vector<Vec3>& corners, float half, float height, const Color& color) {
        MeshBuilder& mesh = At(corners[0]).Paint(color);
        const Vec3 up = {0, height, 0};
        for (size_t i = 0; i < corners.size(); ++i) {
            AddDisc(mesh, corners[i] + up, half, 20);
            if (i == 0) continue;
            const Vec3 along = Normalized(corners[i] - corners[i - 1]);
            const Vec3 side = Vec3(along.z, 0, -along.x) * half;
            const std::array rim = {corners[i - 1] + up - side, corners[i - 1] + up + side,
                                    corners[i] + up + side, corners[i] + up - side};
            mesh.Plate(rim);
        }
    }
    static void AddDisc(MeshBuilder& mesh, Vec3 middle, float radius, int sides) {
        std::vector<Vec3> rim;
        for (int i = 0; i < sides; ++i) {
            const float angle = static_cast<float>(i) / static_cast<float>(sides) * 6.2831853f;
            rim.push_back(middle + Vec3(std::cos(angle), 0, std::sin(angle)) * radius);
        }
        mesh.Plate(rim);
    }

    void AddStone(Vec3 foot, float size) {
        At(foot).Paint(Mix(Hex(0x9c9c9e), Hex(0xd0cbbf), Between(0, 1)));
        At(foot).Ball(foot + Vec3(0, size * 0.4f, 0), size, size > 0.25f ? 7 : 5);
        if (size > 0.25f) landscape_.AddShade(foot, size * 2.9f);
    }

    void AddPad(const FieldPlan::Pad& pad) {
        const Vec3 place = pad.place;
        const bool is_own = pad.is_blue_team == plan_.is_blue_team;
        landscape_.AddShade(place, pad_size * 2.7f);
        MeshBuilder& mesh = At(place);
        mesh.Paint(is_own ? Hex(0x88857c) : Hex(0xa4564a))
            .Cylinder(place, 0.16f, pad_size, pad_size * 0.96f, 14);
        mesh.Paint(is_own ? Hex(0xb4b0a4) : Hex(0xc9a397))
            .Cylinder(place + Vec3(0, 0.16f, 0), 0.03f, pad_size * 0.9f, pad_size * 0.88f, 14);
        // A cross marks the free pad, until a hero covers it.
        const Vec3 top = place + Vec3(0, 0.19f, 0);
        mesh.Paint(Hex(0xe4e0d4)).Box({top, {0.3f, 0.012f, 0.07f}}).Box({top, {0.07f, 0.013f, 0.3f}});
    }

    // A ring of stones, from which enemies come.
    void AddGate(const FieldPlan::Gate& gate) {
        constexpr float radius = 1.35f;
        constexpr int stones = 15;
        const Vec3 side = {gate.forward.z, 0, -gate.forward.x};
        const Vec3 middle = gate.place + Vec3(0, radius * 0.85f, 0);
        MeshBuilder& mesh = At(gate.place);
        for (int i = 0; i < stones; ++i) {
            const float angle = static_cast<float>(i) / stones * 6.2831853f;
            mesh.Paint(i % 2 ? Hex(0x4b3a63) : Hex(0x5d4a7a));
            mesh.Ball(middle + side * (std::cos(angle) * radius) + Vec3(0, std::sin(angle) * radius, 0),
                      0.34f, 6);
        }
        const Color light = Hex(0x8a2be8);
        landscape_.glows_.push_back({middle, radius * 4.2f, light.WithAlpha(0.45f)});
        landscape_.glows_.push_back({middle, radius * 2.5f, light.WithAlpha(0.9f)});
        landscape_.glows_.push_back({middle, radius * 1.2f, Hex(0xe6b8ff, 0.75f)});
        landscape_.AddShade(gate.place, radius * 3);
    }

    void AddCastle(const FieldPlan::Gate& castle) {
        const Vec3 middle = castle.place;
        const Vec3 along = castle.forward;
        const Vec3 side = {along.z, 0, -along.x};
        // Where the castle faces the eye its towers stand farther apart, so that they hide nobody.
        const float apart = along.z < -0.3f ? 2.7f : 1.55f;
        // Cities stand in rows, one in front of another.
        const float size = plan_.castles.size() > 2 ? 0.6f : 1;
        landscape_.AddShade(middle, 7);
        MeshBuilder mesh(MeshBuilder::Corners::Shared), ruin(MeshBuilder::Corners::Shared);
        const bool is_own = IsOwn(castle);
        // No tower on a pad or in front of one: both stand farther back where that helps.
        const auto foot_of = [&](float sign, float back) {
            return middle + side * (sign * apart) + along * back;
        };
        const auto is_free = [&](Vec3 foot) {
            return !IsOnPad(foot, 0.92f) && !HidesPad(foot, 0.92f, 5.3f * size);
        };
        constexpr std::array backs = {0.3f, 1.3f, 2.3f, 3.3f};
        const auto* free = std::ranges::find_if(
            backs, [&](float back) { return is_free(foot_of(-1, back)) && is_free(foot_of(1, back)); });
        const float back = free == backs.end() ? backs[0] : *free;
        for (const float sign : {-1.0f, 1.0f}) {
            const Vec3 foot = foot_of(sign, back);
            if (!is_free(foot)) continue;
            const float height = (sign > 0 ? 3.1f : 2.5f) * size;
            mesh.Paint(Hex(0xcfc8ba)).Mantle(foot, height, 0.92f, 0.74f, 9);
            mesh.Paint(Hex(0xa9a295)).Cylinder(foot + Vec3(0, height, 0), 0.22f, 0.95f, 0.95f, 9);
            mesh.Paint(Hex(is_own ? 0x3a6bb0 : 0xa8433f));
            mesh.Mantle(foot + Vec3(0, height + 0.22f, 0), 1.5f * size, 1.05f, 0, 9);
            const Vec3 top = foot + Vec3(0, height + 0.1f + 1.5f * size, 0);
            mesh.Paint(Hex(0x6b4f35)).Cylinder(top, 0.7f, 0.04f, 0.04f, 4);
            mesh.Paint(Hex(0xf2a53c)).Box({top + Vec3(0.28f, 0.55f, 0), {0.28f, 0.14f, 0.02f}});
            const float left = height / size * 0.4f;
            ruin.Paint(Hex(0xcfc8ba)).Cylinder(foot, left, 0.92f, 0.86f, 9);
            for (const float out : {-0.7f, 0.1f, 0.65f})  // of its wall
                ruin.Box({foot + Vec3(out, left + 0.15f, 0.45f - std::abs(out) / 2),
                          {0.16f, 0.4f - out / 4, 0.14f}});
            ruin.Paint(Hex(0x5f5a54)).Cylinder(foot + Vec3(0, left, 0), 0.03f, 0.68f, 0.68f, 9);
            ruin.Paint(Hex(0xa9a295));
            for (const float away : {-1.2f, 1.0f}) ruin.Ball(foot + Vec3(away, 0.1f, -0.7f), 0.26f, 5);
        }
        landscape_.castles_.push_back({middle, mesh.Build(), ruin.Build()});
        landscape_.crystals_.push_back({middle + FieldPlan::castle_crystal, is_own});
    }

    bool IsOnPad(Vec3 place, float radius) const {
        return std::ranges::any_of(plan_.pads, [&](const FieldPlan::Pad& pad) {
            return Distance(pad.place, place) < pad_size + radius;
        });
    }

    // Whether something so wide would stand where the name of a hero is seen.
    bool IsOnName(Vec3 place, float radius) const {
        constexpr float half_width = 1.1f, depth = 2.2f;
        return std::ranges::any_of(plan_.pads, [&](const FieldPlan::Pad& pad) {
            const Vec3 before = pad.place - place;
            return std::abs(before.x) < half_width + radius && before.z > 0 && before.z < depth + radius;
        });
    }

    // Whether something so wide and so high would hide a pad. The eye looks down at half a right angle.
    bool HidesPad(Vec3 place, float radius, float height) const {
        return std::ranges::any_of(plan_.pads, [&](const FieldPlan::Pad& pad) {
            const Vec3 behind = pad.place - place;
            return std::abs(behind.x) < radius + pad_size / 2 && behind.z > 0 && behind.z < height + pad_size;
        });
    }

    // A castle belongs to the side of the nearest pad.
    bool IsOwn(const FieldPlan::Gate& castle) const {
        const auto nearest = std::ranges::min_element(
            plan_.pads, {}, [&](const FieldPlan::Pad& pad) { return Distance(pad.place, castle.place); });
        return nearest == plan_.pads.end() || nearest->is_blue_team == plan_.is_blue_team;
    }

    // Of one that is far away the crown covers the trunk.
    void AddTree(Vec3 foot, float size, bool is_far) {
        const Color leaves = Mix(Green(0x2f6b45, foot), Green(0x4a8a4c, foot), Between(0, 1));
        landscape_.AddShade(foot + Vec3(0.25f, 0, -0.1f) * size, 3.1f * size);
        MeshBuilder& mesh = At(foot);
        if (!is_far) mesh.Paint(Hex(0x6b4f35)).Mantle(foot, 0.6f * size, 0.16f * size, 0.13f * size, 5);
        for (const auto& [from, height, radius] :
             {std::array{0.45f, 1.5f, 1.1f}, std::array{1.2f, 1.35f, 0.86f},
              std::array{1.95f, 1.3f, 0.58f}}) {
            mesh.Paint(Mix(leaves, Green(0x7cb25c, foot), from * 0.14f));
            mesh.Mantle(foot + Vec3(0, from * size, 0), height * size, radius * size, 0, is_far ? 5 : 7);
        }
    }

    // A round tree, or without a trunk a bush.
    void AddLeafy(Vec3 foot, float size, bool has_trunk) {
        const Color leaves = Mix(Green(0x4c8f45, foot), Green(0x7aab4a, foot), Between(0, 1));
        landscape_.AddShade(foot + Vec3(0.2f, 0, -0.1f) * size, 3 * size);
        MeshBuilder& mesh = At(foot);
        const float trunk = has_trunk ? 1.1f * size : 0.25f * size;
        if (has_trunk) mesh.Paint(Hex(0x7a5a3c)).Mantle(foot, trunk, 0.17f * size, 0.12f * size, 5);
        mesh.Paint(leaves).Ball(foot + Vec3(0, trunk + 0.55f * size, 0), 0.95f * size, 7);
        mesh.Paint(Mix(leaves, Green(0xa5c95c, foot), 0.25f))
            .Ball(foot + Vec3(0.45f * size, trunk + 0.95f * size, 0.1f * size), 0.62f * size, 6);
    }

    // Woods at the mountain's foot, then rock, then snow.
    void AddMountain(Vec3 foot, float size) {
        struct Slope {
            float height, radius;
            Color color;
        };
        const std::array slopes = {Slope{0, 5.2f, Green(0x4a8a4c, foot)}, Slope{1.6f, 3.7f, Hex(0x8f8a84)},
                                   Slope{4.6f, 1.7f, Hex(0xf2f6fa)}, Slope{7.2f, 0, {}}};
        landscape_.AddShade(foot + Vec3(0.6f, 0, -0.3f) * size, 13 * size);
        const int sides = random_.Range(6, 9);
        for (size_t i = 1; i < slopes.size(); ++i) {
            const Slope &from = slopes[i - 1], &to = slopes[i];
            At(foot).Paint(from.color);
            At(foot).Mantle(foot + Vec3(0, from.height, 0) * size, (to.height - from.height) * size,
                            from.radius * size, to.radius * size, sides);
        }
    }

    void AddFlowers(Vec3 middle) {
        constexpr std::array colors = {Hex(0xffffff), Hex(0xf6a8c8), Hex(0xf5a94e), Hex(0xf3e27a),
                                       Hex(0xc9b4f5)};
        const Color color = colors[static_cast<size_t>(random_.Range(0, colors.size()))];
        const int32_t count = random_.Range(1, 6);
        for (int32_t i = 0; i < count; ++i) {
            const Vec3 place = middle + Vec3(Between(-0.7f, 0.7f), 0.09f, Between(-0.7f, 0.7f));
            if (Room(place, 0.3f) > 0.2f) At(place).Paint(color).Ball(place, Between(0.06f, 0.1f), 4);
        }
    }
    void AddGrass(Vec3 foot) {
        MeshBuilder& mesh = At(foot).Paint(Mix(Green(0x5f9a45, foot), Green(0x4a8340, foot), Between(0, 1)));
        for (const float aside : {-0.12f, 0.0f, 0.12f}) {
            mesh.Mantle(foot + Vec3(aside, 0, Between(-0.06f, 0.06f)), Between(0.22f, 0.4f), 0.07f, 0, 3);
        }
    }

    void AddPlants() {
        constexpr float crown = 1.5f;  // as wide as trees are, also for an eye that sees them from one side
        const bool is_far_away = landscape_.is_far_away_;
        const Rect area = played_.Grown(margin * (is_far_away ? 0.9f : 0.6f));
        const float cell = CellOf(area, is_far_away ? 2.8f : 2.3f);
        for (float z = area.y; z < area.Max().y; z += cell) {
            for (float x = area.x; x < area.Max().x; x += cell) {
                const Vec3 place = {x + Between(0, cell), 0, z + Between(0, cell)};
                const float room = Room(place, 13);
                const float chance = Between(0, 1);
                if (is_far_away && chance > 0.965f && room > 11 && HidesNothing(place, 9)) {
                    AddMountain(place, Between(0.7f, 1.3f));
                } else if (chance < (room - 2) / 11 && HidesNothing(place, 4, crown)) {
                    if (Between(0, 1) < 0.16f) {
                        AddLeafy(place, Between(0.9f, 1.25f), true);
                    } else {
                        AddTree(place, Between(0.8f, 1.35f) * (is_far_away ? 1.15f : 1), is_far_away);
                    }
                } else if (chance > 0.93f && room > 0.6f && HidesNothing(place, 0.7f)) {
                    AddStone(place, Between(0.26f, 0.55f));
                } else if (chance > 0.87f && room > 1.5f && HidesNothing(place, 1.2f)) {
                    AddLeafy(place, Between(0.4f, 0.6f), false);
                } else if (is_far_away) {
                    continue;
                } else if (chance > 0.55f && room > 0.3f) {
                    AddFlowers(place);
                } else if (room > 0.3f && room < 12) {
                    AddGrass(place);
                }
            }
        }
        if (!is_far_away) AddWoodsAround(area);
    }

    // What only the corners of the screen show, or who pulls the field: a few large trees will do.
    void AddWoodsAround(const Rect& inner) {
        constexpr float cell = 4;
        const Rect area = Land(margin - cell);
        for (float z = inner.y; z < area.Max().y; z += cell) {
            for (float x = area.x; x < area.Max().x; x += cell) {
                const Vec3 place = {x + Between(0, cell), 0, z + Between(0, cell)};
                if (!inner.Contains({place.x, place.z}) && Room(place, 4) > 3)
                    AddTree(place, Between(1.4f, 1.9f), true);
            }
        }
    }

    Landscape& landscape_;
    const FieldPlan& plan_;
    const FieldColors& colors_;
    Rect played_;
    std::vector<Rect> around_ways_;
    std::vector<Vec3> fronts_;  // where besiegers come from
    std::map<std::pair<float, float>, MeshBuilder> meshes_;
    engine::SeededRandom random_{1};
};

Landscape::Landscape(FieldPlan plan, const FieldColors& colors)
    : plan_(std::move(plan)),
      colors_(&colors),
      crystal_(MakeCrystal(Hex(0x4fe3f5))),
      others_crystal_(MakeCrystal(Hex(0xff6a5c))) {
    shadow_.Set(engine::PropertyIdOf("_Color"), Color{0, 0, 0, 0.28f});
}

void Landscape::SetColors(const FieldColors& colors) {
    if (std::exchange(colors_, &colors) == &colors || !std::exchange(is_made_, false)) return;
    meshes_.clear();
    glows_.clear();
    crystals_.clear();
    castles_.clear();
    shades_.clear();
}

void Landscape::MakeOnce() {
    if (std::exchange(is_made_, true)) return;
    Builder(*this).Build();
    for (const Vec3& castle : fallen_) BreakCastle(castle);
}

void Landscape::AddShade(Vec3 place, float size) {
    const Quaternion flat = Quaternion::AngleAxis(90, {1, 0, 0});
    const Matrix placement = Matrix::Placement(place + Vec3(0, shade_height, 0), flat, {size, size, 1});
    shades_.push_back(engine::DrawQueue::InstanceOf(shadow_, placement));
}

void Landscape::RemoveCrystal(Vec3 castle) {
    fallen_.push_back(castle);
    BreakCastle(castle);
}

void Landscape::BreakCastle(Vec3 castle) {
    for (Castle& other : castles_) other.has_fallen |= other.place == castle;
    std::erase_if(crystals_, [place = castle + FieldPlan::castle_crystal](const Crystal& crystal) {
        return crystal.place == place;
    });
}

void Landscape::Draw(const StageFrame& frame) {
    MakeOnce();
    for (const std::unique_ptr<Mesh>& mesh : meshes_) {
        const engine::Bounds& box = mesh->Box();
        if (frame.Sees(box.center, Length(box.extents))) frame.world.DrawStill(*mesh, solid_, {&whole_, 1});
    }
    for (const Castle& castle : castles_)
        frame.world.DrawStill(castle.has_fallen ? *castle.ruin : *castle.mesh, solid_, {&whole_, 1});
    if (SettingManager::Instance().Is(Option::is_requires_depth_texture))
        frame.world.DrawStill(*square_, shadow_, shades_);
    seconds_ += frame.seconds;
    for (const auto& [place, is_own] : crystals_) {
        const float part = is_own ? crystal_size_ : 1;
        const engine::DrawQueue::Instance crystal =
            engine::DrawQueue::InstanceOf(solid_, Matrix::Placement(place, {}, {part, part, part}));
        frame.world.DrawStill(is_own ? *crystal_ : *others_crystal_, solid_, {&crystal, 1});
        const float size = 3.4f * part * (1 + 0.05f * std::sin(seconds_ * 2));
        const Color light = Hex(is_own ? 0x3fd8ff : 0xff5a4a, 0.75f);
        frame.world.DrawSprite(place, {size, size}, {.color = light, .glow = 0.3f});
    }
    for (const Glow& glow : glows_) {
        const float size = glow.size * (1 + 0.05f * std::sin(seconds_ * 2 + glow.size));
        frame.world.DrawSprite(glow.place, {size, size}, {.color = glow.color, .glow = 0.3f});
    }
}

}  // namespace game
