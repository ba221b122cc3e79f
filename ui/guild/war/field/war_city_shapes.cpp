#include "ui/guild/war/field/war_city_shapes.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "config/constants/guild_war.h"
#include "engine/math/random.h"

namespace game {

using engine::Color;
using engine::Hex;
using engine::Matrix;
using engine::MeshBuilder;
using engine::Quaternion;
using engine::Vec3;

namespace {

struct Town {
    GuildWarCityType type;
    float radius;
    int towers;  // on its wall, which it has with three
    float tower_height, tower_radius;
    float keep_height, keep_radius;  // in the middle
    int houses;
    bool has_tents;  // in place of houses
    Color stone;
};

constexpr Town towns[] = {
    {GuildWarCityType::small, 2.3f, 0, 0, 0, 2.9f, 0.62f, 7, false, Hex(0xcfc4b0)},
    {GuildWarCityType::middle, 3.0f, 5, 1.7f, 0.45f, 3.7f, 0.85f, 9, false, Hex(0xcfc8ba)},
    {GuildWarCityType::big, 3.8f, 6, 2.3f, 0.6f, 4.8f, 1.1f, 12, false, Hex(0xd4cec2)},
    {GuildWarCityType::extre, 4.8f, 8, 2.7f, 0.66f, 5.2f, 1.45f, 16, false, Hex(0xf0e6cc)},
    {GuildWarCityType::main, 4.4f, 8, 1.9f, 0.42f, 4.4f, 1.0f, 13, true, Hex(0xb08a5e)},
};

constexpr Color wood = Hex(0x6b4f35), rubble = Hex(0x8a8378), soot = Hex(0x6c665e);

Vec3 Around(float turns, float radius) {
    const float angle = turns * 6.2831853f;
    return {std::sin(angle) * radius, 0, -std::cos(angle) * radius};
}
Vec3 Up(float height) {
    return {0, height, 0};
}

class TownBuilder {
  public:
    TownBuilder(const Town& town, bool is_ruined) : town_(town), is_ruined_(is_ruined) {
        box_.Box({{0, 0.5f, 0}, {0.5f, 0.5f, 0.5f}});
        roof_.Cylinder({}, 1, 0.82f, 0, 4);
    }

    WarCityShape Build() {
        AddGround();
        for (int tower = 0; tower < town_.towers; ++tower) AddWall(tower);
        for (int house = 0; house < town_.houses; ++house) AddHouse(house);
        AddTower({}, town_.keep_height, town_.keep_radius, true);
        return {.walls = walls_.Build(),
                .roofs = roofs_.Build(),
                .radius = town_.radius,
                .height = town_.keep_height * (is_ruined_ ? 0.7f : 1.4f)};
    }

  private:
    float Between(float low, float high) {
        return engine::Lerp(low, high, static_cast<float>(random_.Range(0, 1024)) / 1024);
    }
    // Below the city is a disc in the colour of its guild, so that one doesn't take it for a single house.
    void AddGround() {
        constexpr int sides = 32;
        roofs_.Paint({}).Cylinder({}, 0.1f, town_.radius + 0.95f, town_.radius + 0.9f, sides);
        walls_.Paint(is_ruined_ ? Hex(0x8f8370) : Hex(0xd9c096));
        walls_.Cylinder({}, 0.15f, town_.radius + 0.5f, town_.radius + 0.45f, sides);
    }

    void AddTower(Vec3 foot, float height, float radius, bool has_flag) {
        if (is_ruined_) {
            const float left = height * Between(0.3f, 0.6f);
            walls_.Paint(soot).Cylinder(foot, left, radius, radius * 0.9f, 8);
            walls_.Paint(rubble).Cylinder(foot + Up(left), left * 0.3f, radius * 0.6f, radius * 0.2f, 5);
            return AddRubble(foot, radius);
        }
        walls_.Paint(town_.stone).Cylinder(foot, height, radius, radius * 0.84f, 9);
        walls_.Paint(wood).Cylinder(foot + Up(height), 0.16f, radius * 1.08f, radius * 1.08f, 9);
        const float roof = radius * 1.9f;
        roofs_.Paint({}).Cylinder(foot + Up(height + 0.16f), roof, radius * 1.25f, 0, 9);
        if (!has_flag) return;
        const Vec3 top = foot + Up(height + roof);
        walls_.Paint(wood).Cylinder(top, 1.1f, 0.05f, 0.05f, 4);
        roofs_.Paint({}).Box({top + Vec3(0.45f, 0.85f, 0), {0.45f, 0.24f, 0.03f}});
    }

    // Adds a tower, with the wall to the next one unless the gate is there.
    void AddWall(int tower) {
        const auto count = static_cast<float>(town_.towers);
        const float turns = (static_cast<float>(tower) + 0.5f) / count;
        const Vec3 from = Around(turns, town_.radius), to = Around(turns + 1 / count, town_.radius);
        AddTower(from, town_.tower_height, town_.tower_radius, false);
        const bool is_gate = tower + 1 == town_.towers;
        const int pieces = is_ruined_ ? 3 : 1;
        for (int piece = 0; piece < pieces; ++piece) {
            const float part = (static_cast<float>(piece) + 0.5f) / static_cast<float>(pieces);
            const float height = town_.tower_height * (is_ruined_ ? Between(0, 0.55f)
                                                       : is_gate  ? 0.2f
                                                                  : 0.6f);
            const Vec3 size = {0.28f, height, Distance(from, to) / static_cast<float>(pieces)};
            walls_.Paint(is_ruined_ ? soot : town_.has_tents ? wood : town_.stone);
            walls_.Add(box_, Matrix::Placement(Lerp(from, to, part), Quaternion::Look(to - from), size));
        }
    }

    void AddHouse(int house) {
        const float turns = (static_cast<float>(house) + 0.35f) / static_cast<float>(town_.houses);
        const float inner = town_.keep_radius + 0.5f, outer = town_.radius - 0.65f;
        const Vec3 foot = Around(turns, engine::Lerp(inner, outer, house % 2 ? 0.95f : 0.5f));
        const float size = Between(0.85f, 1.2f);
        if (is_ruined_) return AddRubble(foot, size * 0.6f);
        if (town_.has_tents) {
            roofs_.Paint({0.93f, 0.93f, 0.93f}).Cylinder(foot, size * 1.3f, size * 0.85f, 0, 6);
            return;
        }
        const Quaternion turn = Quaternion::AngleAxis(Between(0, 90), {0, 1, 0});
        walls_.Paint(Hex(0xe6d8be));
        walls_.Add(box_, Matrix::Placement(foot, turn, {size, size * 0.75f, size}));
        const Quaternion roof_turn = turn * Quaternion::AngleAxis(45, {0, 1, 0});
        const float shade = Between(0.82f, 0.98f);
        roofs_.Paint({shade, shade, shade});
        roofs_.Add(roof_, Matrix::Placement(foot + Up(size * 0.75f), roof_turn, {size, size * 0.7f, size}));
    }

    void AddRubble(Vec3 middle, float radius) {
        for (int stone = 0; stone < 4; ++stone) {
            const float size = Between(0.14f, 0.3f);
            const Vec3 place = middle + Around(Between(0, 1), radius + Between(0, 0.35f)) + Up(size / 2);
            walls_.Paint(stone % 2 ? rubble : soot).Ball(place, size, 5);
        }
    }

    const Town& town_;
    const bool is_ruined_;
    MeshBuilder walls_{MeshBuilder::Corners::Shared}, roofs_{MeshBuilder::Corners::Shared};
    MeshBuilder box_{MeshBuilder::Corners::Shared}, roof_{MeshBuilder::Corners::Shared};
    engine::SeededRandom random_{7};
};

}  // namespace

WarCityShape WarCityShape::Of(int32_t type, bool is_ruined) {
    const auto* town =
        std::ranges::find_if(towns, [&](const Town& one) { return static_cast<int32_t>(one.type) == type; });
    return TownBuilder(town == std::end(towns) ? towns[0] : *town, is_ruined).Build();
}

}  // namespace game
