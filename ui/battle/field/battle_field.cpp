#include "ui/battle/field/battle_field.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <set>

#include "battle/combat/soldiers/siege_soldier_systems.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/modes/free_field.h"
#include "config/managers/battles/battle_config_managers.h"
#include "config/managers/lookup.h"
#include "engine/render/world/camera.h"
#include "engine/scene/scene_object.h"
#include "ui/battle/field/landscape.h"
#include "ui/battle/to_fixed.h"

namespace game {

using engine::Fixed;
using engine::FixedVec3;
using engine::Vec3;

namespace {

constexpr float least_between_pads = 4;
constexpr float least_beside_way = 2.5f;  // from its middle to that of a pad: they don't touch
constexpr float most_for_ways = 1.5f;     // times as large: some pads lie on the way itself

Vec3 PlaceOf(const DiTaiConfigVO& pad) {
    return {pad.pos_x.ToFloat(), pad.pos_y.ToFloat(), pad.pos_z.ToFloat()};
}

// Where the lines through a, b and through c, d cross on the ground; the middle between b and c when they are
// nearly parallel.
Vec3 Crossing(Vec3 a, Vec3 b, Vec3 c, Vec3 d) {
    const auto turn = [](Vec3 from, Vec3 to) { return from.x * to.z - from.z * to.x; };
    const Vec3 first = Normalized(b - a);
    const Vec3 second = Normalized(d - c);
    const float angle = turn(first, second);
    return std::abs(angle) < 0.1f ? Lerp(b, c, 0.5f) : a + first * (turn(c - a, second) / angle);
}

// Some maps have the same ring once for each door that leads to it.
bool IsSameWay(const BattleField::Way& a, const BattleField::Way& b) {
    const auto is_on = [](const std::vector<Vec3>& line) {
        return [&](Vec3 corner) {
            return std::ranges::any_of(line, [&](Vec3 other) { return Distance(corner, other) < 0.1f; });
        };
    };
    return a.corners.size() == b.corners.size() && a.EndsWhereItBegins() == b.EndsWhereItBegins() &&
           std::ranges::all_of(a.corners, is_on(b.corners)) &&
           std::ranges::all_of(b.corners, is_on(a.corners));
}

// Maps whose pads lie close together are stretched until heroes have room.
float MetresOf(const BattleMap& map) {
    float nearest = least_between_pads;
    for (const DiTaiConfigVO& a : map.pads) {
        for (const DiTaiConfigVO& b : map.pads) {
            const float between = Distance(PlaceOf(a), PlaceOf(b));
            if (between > 0) nearest = std::min(nearest, between);
        }
    }
    return least_between_pads / nearest;
}

}  // namespace

FieldPlan BattleField::PlanOf(std::shared_ptr<const BattleMap> map) {
    BattleField field;
    field.Lay(std::move(map));
    return std::move(field.plan_);
}

void BattleField::Enter(const StageStart& start, engine::SceneObject& root) {
    city_lines_.clear();
    // City 0 has no line of its own: it's the castle at the end of the ways.
    const JSKPBattleConfigManager& cities = JSKPBattleConfigManager::Instance();
    const int32_t level = IsMode(start.battle.game_mode, ModeFamily::jskp) ? start.battle.battle_level : 0;
    for (int32_t city = 1; city < cities.GetPhaseVOLength(level); ++city) {
        city_lines_.push_back(static_cast<float>(cities.GetPhaseVO(level, city)->attack_pos));
    }
    Lay(start.battle.map);
    // A player who attacks cities owns no pads: those of the map belong to the other side.
    plan_.is_blue_team = BattleUserDBManager::Instance().userDB.is_blue_team !=
                         IsMode(start.battle.game_mode, ModeFamily::jskp);
    if (IsMode(start.battle.game_mode, ModeFamily::bsyz)) AddFronts();
    // Two can duel on the field for teams, where nobody attacks their partners' seats.
    if (IsMode(start.battle.game_mode, ModeFamily::pvp))
        std::erase_if(plan_.gates, [this](const Gate& gate) { return !IsInUse(gate); });
    landscape_ = engine::SceneObject::Make("landscape", root).Add<Landscape>(plan_, FieldColors::Current());
}

void BattleField::Lay(std::shared_ptr<const BattleMap> map) {
    map_ = std::move(map);
    metres_ = MetresOf(*map_);
    Measure();
    float nearest = least_beside_way;
    for (const Pad& pad : plan_.pads) nearest = std::min(nearest, DistanceToWays(pad.place));
    if (metres_ > 1 && nearest < least_beside_way) {
        metres_ *= std::min(least_beside_way / nearest, most_for_ways);
        Measure();
    }
}

// Makes the plan from the map.
void BattleField::Measure() {
    plan_ = {};
    for (const DiTaiConfigVO& pad : map_->pads) {
        plan_.pads.push_back({pad.index, pad.is_blue_team, PlaceOf(pad) * metres_});
    }
    for (const DoorGroupData& group : map_->door_group) {
        for (const MakeEnemyDoorData& door : group.doors) {
            AddDoor(door);
        }
    }
    plan_.RoundCorners();
    AddCastles();
    AddCityGates();
}

void BattleField::AddFronts() {
    plan_.front_distance = ToWorld(free_field_side - BSYZSoldierSystem::way_to_city);
    plan_.half_front = ToWorld(free_field_half_front);
    constexpr Vec3 sides[] = {{0, 0, -1}, {-1, 0, 0}, {0, 0, 1}, {1, 0, 0}};
    const BattleConfigManager& config = BattleConfigManager::Instance();
    std::set<int32_t> used;
    for (int32_t wave = 1; wave <= config.GetWavesLength(); ++wave) used.merge(config.GetDoorsOfWave(wave));
    for (const int32_t side : used) {  // one more is the middle, from which nobody walks
        if (side >= 0 && static_cast<size_t>(side) < std::size(sides)) plan_.fronts.push_back(sides[side]);
    }
}

void BattleField::Draw(const StageFrame& frame) {
    if (!landscape_) return;
    landscape_->SetColors(FieldColors::Current());  // may come later than the battle
    landscape_->Draw(frame);
}

void BattleField::AddDoor(const MakeEnemyDoorData& door) {
    const Gate gate = GateAt(door);
    const auto is_same = [&](const Gate& other) { return Distance(other.place, gate.place) < way_width; };
    if (std::none_of(plan_.gates.begin(), plan_.gates.end(), is_same)) plan_.gates.push_back(gate);
    AddWay(door.oncePath_name, false);
    for (const std::string& loop : door.loopPaths_names) AddWay(loop, true);
}

// A path is read in small steps; only the points where it turns become corners.
void BattleField::AddWay(std::string_view path, bool is_ring) {
    constexpr Fixed step = Fixed::Of("0.1");
    const int32_t key = map_->paths.GetCustomPathKey(path);
    const Fixed length = map_->paths.GetPathLength(key);
    Way way{.is_ring = is_ring};
    for (Fixed dist = 0; dist < length + step; dist += step) {
        const Vec3 place = ToWorld(map_->paths.GetPathPoints(key, dist));
        const size_t count = way.corners.size();
        if (count > 0 && Distance(place, way.corners.back()) < 0.01f) continue;
        if (count > 1) {
            const Vec3 before = Normalized(way.corners[count - 1] - way.corners[count - 2]);
            const Vec3 now = Normalized(place - way.corners[count - 1]);
            if (Dot(before, now) > 0.9999f) way.corners.pop_back();
        }
        way.corners.push_back(place);
    }
    // The steps cut corners off. Two corners so close together become one, where the lines beside them meet.
    for (size_t i = 2; i + 1 < way.corners.size(); ++i) {
        if (Distance(way.corners[i - 1], way.corners[i]) > 2 * ToWorld(step)) continue;
        way.corners[i - 1] =
            Crossing(way.corners[i - 2], way.corners[i - 1], way.corners[i], way.corners[i + 1]);
        way.corners.erase(way.corners.begin() + static_cast<ptrdiff_t>(i));
    }
    if (way.corners.size() < 2) return;
    const auto is_same = [&](const Way& other) { return IsSameWay(other, way); };
    if (std::none_of(plan_.ways.begin(), plan_.ways.end(), is_same)) plan_.ways.push_back(std::move(way));
}

void BattleField::AddCastles() {
    constexpr float behind_the_end = 1.9f;
    if (plan_.ways.empty()) plan_.castles.push_back({{}, {0, 0, 1}});  // in the middle of a free field
    for (const Way& way : plan_.ways) {
        const Vec3 end = way.corners.back();
        const auto goes_on = [&](const Way& other) {
            return other.is_ring && FieldPlan::DistanceTo(other, end) < way_width;
        };
        if (way.is_ring || std::any_of(plan_.ways.begin(), plan_.ways.end(), goes_on)) continue;
        const Vec3 along = Normalized(end - way.corners[way.corners.size() - 2]);
        const Gate castle = {end + along * behind_the_end, along};
        const auto is_same = [&](const Gate& other) {
            return Distance(other.place, castle.place) < 2 * way_width;
        };
        if (std::none_of(plan_.castles.begin(), plan_.castles.end(), is_same))
            plan_.castles.push_back(castle);
    }
}

// Puts a gate across each way, shortly behind the line of a city where attackers stop.
void BattleField::AddCityGates() {
    constexpr float behind_the_line = 1.9f;
    for (const float line : city_lines_) {
        const float x = line * metres_;
        for (const Way& way : plan_.ways) {
            for (size_t i = 1; i < way.corners.size(); ++i) {
                const Vec3 from = way.corners[i - 1], to = way.corners[i];
                if ((from.x < x) == (to.x < x)) continue;
                const Vec3 along = Normalized(to - from);
                const Vec3 place = Lerp(from, to, (x - from.x) / (to.x - from.x));
                plan_.castles.push_back({place + along * behind_the_line, along});
            }
        }
    }
}

Vec3 BattleField::ToWorld(FixedVec3 place) const {
    return Vec3(place.x.ToFloat(), place.y.ToFloat(), place.z.ToFloat()) * metres_;
}

Vec3 BattleField::ToWorld(const CVector3& place) const {
    return Vec3(place.x, place.y, place.z) * metres_;
}

FixedVec3 BattleField::ToBattle(Vec3 point) const {
    return ToFixed(point / metres_);
}

const BattleField::Pad* BattleField::FindPad(int32_t index) const {
    const auto found = std::find_if(plan_.pads.begin(), plan_.pads.end(),
                                    [&](const Pad& pad) { return pad.index == index; });
    return found == plan_.pads.end() ? nullptr : &*found;
}

BattleField::Gate BattleField::GateAt(const MakeEnemyDoorData& door) const {
    const Vec3 forward = Normalized(ToWorld(FixedVec3{door.forward_x, 0, door.forward_z}));
    return {ToWorld(FixedVec3{door.start_pos_x, door.start_pos_y, door.start_pos_z}),
            forward == Vec3() ? Vec3(0, 0, 1) : forward};
}

std::optional<BattleField::Gate> BattleField::FindGate(int32_t seat, int32_t door) const {
    const DoorGroupData* group = map_->door_group.Find(static_cast<size_t>(seat));
    const MakeEnemyDoorData* found = group ? group->doors.Find(static_cast<size_t>(door)) : nullptr;
    return found ? std::optional(GateAt(*found)) : std::nullopt;
}

bool BattleField::IsInUse(const Gate& gate) const {
    const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
    bool has_players = false;
    for (int32_t seat = 0; seat < static_cast<int32_t>(sites.size()); ++seat) {
        if (sites[static_cast<size_t>(seat)] == 0) continue;
        for (int32_t door = 0; const auto used = FindGate(seat, door); ++door) {
            has_players = true;
            if (Distance(used->place, gate.place) < FieldPlan::way_width) return true;
        }
    }
    return !has_players;
}

Vec3 BattleField::Middle() const {
    Vec3 sum;
    for (const Pad& pad : plan_.pads) sum += pad.place;
    return plan_.pads.empty() ? sum : sum / static_cast<float>(plan_.pads.size());
}

std::optional<Vec3> BattleField::TakeCrystal(bool is_blue_team) {
    Vec3 pads;
    float count = 0;
    for (const Pad& pad : plan_.pads) {
        if (pad.is_blue_team != is_blue_team) continue;
        pads += pad.place;
        ++count;
    }
    if (count == 0 || plan_.castles.empty() || !landscape_) return std::nullopt;
    const Vec3 castle = std::ranges::min_element(plan_.castles, {}, [&](const Gate& one) {
                            return Distance(one.place, pads / count);
                        })->place;
    landscape_->RemoveCrystal(castle);
    return castle + castle_crystal;
}

void BattleField::RemoveCrystal(const Gate& castle) {
    if (landscape_) landscape_->RemoveCrystal(castle.place);
}

void BattleField::SetCrystalSize(float part) {
    if (landscape_) landscape_->SetCrystalSize(part);
}

std::optional<Vec3> BattleField::Ground(engine::Vec2 pixel) const {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return std::nullopt;
    const engine::Ray ray = camera->RayThrough(pixel);
    if (ray.direction.y >= 0) return std::nullopt;
    return ray.At(-ray.origin.y / ray.direction.y);
}

}  // namespace game

INSTANCE(game::BattleField)
