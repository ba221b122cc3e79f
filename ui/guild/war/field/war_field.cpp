#include "ui/guild/war/field/war_field.h"

#include <algorithm>
#include <array>
#include <utility>

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "config/managers/lobby/alliance_war_map_config_manager.h"
#include "config/managers/lobby/guild_config_manager.h"
#include "engine/core/text.h"
#include "engine/render/display.h"
#include "engine/render/world/camera.h"
#include "engine/scene/runtime.h"
#include "engine/scene/scene_object.h"
#include "ui/battle/units/unit_figures.h"
#include "ui/guild/war/field/guild_war_field_events.h"
#include "ui/guild/war/field/guild_zone_color.h"

namespace game {

using engine::Color;
using engine::DrawQueue;
using engine::Hex;
using engine::Mesh;
using engine::MeshBuilder;
using engine::Vec3;
using engine::Vec4;

namespace {

constexpr float figure_size = 1.7f;
constexpr float above_way = 0.07f;
// The seasons around the main cities, in the order of these.
constexpr std::array<std::string_view, 5> zone_seasons = {"snow", "autumn", "meadow", "meadow", "steppe"};
constexpr float season_radius = 42;
// Colours by the looks of GuildWarPathManager.
constexpr std::array look_colors = {Hex(0xffcf45), Hex(0x7df0a0), Hex(0xff7a66)};

int32_t TypeOf(int32_t city_id) {
    return FieldOf(GuildConfigManager::Instance().GetCityVO(city_id), &GuildWarCityVO::city_type);
}

Vec4 ToValue(const Color& color) {
    return {color.r, color.g, color.b, color.a};
}

// The arrow points along z.
std::unique_ptr<Mesh> MakeArrow() {
    MeshBuilder arrow(MeshBuilder::Corners::Shared);
    for (const auto& [color, grown, height] :
         {std::tuple(Color{0.3f, 0.25f, 0.25f}, 0.09f, 0.0f), std::tuple(Color(), 0.0f, 0.02f)}) {
        arrow.Paint(color);
        for (const float side : {-1.0f, 1.0f}) {
            const float wing = side * (0.36f + grown);
            const std::array rim = {Vec3(0, height, 0.5f + grown * 1.4f),
                                    Vec3(wing, height, 0.06f + grown / 2), Vec3(wing, height, -0.3f - grown),
                                    Vec3(0, height, 0.14f - grown)};
            arrow.Plate(rim);
        }
    }
    return arrow.Build();
}

// The flag stands beside its bearer.
std::unique_ptr<Mesh> MakeFlag() {
    return MeshBuilder(MeshBuilder::Corners::Shared)
        .Paint(Hex(0x8a6a4c))
        .Cylinder({0.62f, 0, 0.1f}, 3.1f, 0.05f, 0.05f, 5)
        .Paint({})
        .Box({{1.1f, 2.62f, 0.1f}, {0.48f, 0.4f, 0.03f}})
        .Build();
}

// Something that stands here and faces along its way.
DrawQueue::Instance Standing(const WarWays::Spot& spot, float size, float height, const Color& color) {
    const Vec3 forward = spot.forward * size, at = spot.place;
    return {.rows = {{forward.z, 0, forward.x, at.x},
                     {0, size, 0, at.y + height},
                     {-forward.x, 0, forward.z, at.z}},
            .values = {ToValue(color)}};
}

}  // namespace

WarField::WarField() : arrow_(MakeArrow()), flag_(MakeFlag()) {}

void WarField::OnCreate() {
    Component::OnCreate();
    eye_ = engine::SceneObject::Make("war camera", Object()).Add<GuildWarCamera>();
    Load();
}

void WarField::OnStep() {
    Component::OnStep();
    if (!land_) Load();
}

void WarField::Load() {
    if (!AllianceWarMapConfigManager::Instance().HasData()) return;
    ways_.Load();
    FieldPlan plan;
    for (const WarWays::Leg& leg : ways_.Legs()) {
        if (leg.from_id < leg.to_id) plan.ways.push_back({.corners = leg.corners});
    }
    if (ways_.Cities().empty()) return;
    Vec3 least = ways_.Cities().begin()->second, most = least;
    size_t zone = 0;
    for (const auto& [id, place] : ways_.Cities()) {
        if (TypeOf(id) == static_cast<int32_t>(GuildWarCityType::main) && zone < zone_seasons.size())
            plan.seasons.push_back({zone_seasons[zone++], place, season_radius});
        plan.clearings.push_back({place, ShapeOf(id).radius + 1});
        least = {std::min(least.x, place.x), 0, std::min(least.z, place.z)};
        most = {std::max(most.x, place.x), 0, std::max(most.z, place.z)};
    }
    const Vec3 inside = {10, 0, 0};  // from there all cities can be seen
    eye_->SetLimits(least + inside, most - inside);
    land_ = std::make_unique<Landscape>(std::move(plan));
    land_->ShowFromAfar();
    land_->MakeOnce();
}

// ---- where things are

const WarCityShape& WarField::ShapeOf(int32_t city_id) {
    return cities_.ShapeOf(TypeOf(city_id), false);
}

std::optional<Vec3> WarField::FootOf(int32_t city_id) const {
    const auto found = ways_.Cities().find(city_id);
    return found == ways_.Cities().end() ? std::nullopt : std::optional(found->second);
}
std::optional<Vec3> WarField::TopOf(int32_t city_id) {
    const std::optional<Vec3> foot = FootOf(city_id);
    return foot ? std::optional(*foot + Vec3(0, ShapeOf(city_id).height, 0)) : std::nullopt;
}
std::optional<Vec3> WarField::GateOf(int32_t city_id) {
    const std::optional<Vec3> foot = FootOf(city_id);
    return foot ? std::optional(*foot - Vec3(0, 0, ShapeOf(city_id).radius + 1)) : std::nullopt;
}

std::optional<WarWays::Spot> WarField::SpotOf(int32_t team_index) const {
    const ReadySquadInfo* team = GuildWarDBManager::Instance().GetTeamInfo(team_index);
    if (!team || !team->Is(GuildWarTeamStatus::Travelling)) return {};
    return SpotOf(*team, GuildWarDBManager::GetRouteProgress(*team));
}

std::optional<WarWays::Spot> WarField::SpotOf(const S2C_ReadySquadInfo& team,
                                              const RouteProgressInfo& progress) const {
    const auto city = static_cast<size_t>(progress.walkedRouteIndex);
    if (city + 1 >= team.route_list.size()) return {};
    const int leg = ways_.Find(team.route_list[city], team.route_list[city + 1]);
    if (leg < 0) return {};
    return ways_.At(leg, ways_.Legs()[static_cast<size_t>(leg)].Length() * progress.percent);
}

// ---- in each frame

void WarField::OnLateStep() {
    Component::OnLateStep();
    const auto* camera = eye_ ? eye_->Object().Get<engine::Camera>() : nullptr;
    if (!land_ || !camera || !engine::Display::Exists()) return;
    const auto seconds = static_cast<float>(engine::Runtime::Current().Clock().delta);
    const StageFrame frame(engine::Display::Current().World(), above_, texts_, camera->Sight(), seconds);
    land_->Draw(frame);
    for (const auto& [id, city] : GuildWarDBManager::Instance().cityInfoDict) {
        if (const std::optional<Vec3> foot = FootOf(id)) cities_.Draw(frame, *foot, city);
    }
    DrawTeams(frame);
}

void WarField::DrawTeams(const StageFrame& frame) {
    pathManager.Clear();
    flags_.clear();
    const GuildWarDBManager& war = GuildWarDBManager::Instance();
    const int32_t player = Store<UserCurrentDBVO>().session_id;
    for (size_t index = 0; index < war.myTeamList.size(); ++index) {
        const ReadySquadInfo& team = war.myTeamList[index];
        ShowRolePoint({war.warMapData.guild_id, player, static_cast<int32_t>(index)}, team);
    }
    for (const auto& [key, team] : war.teamRouteAllDict) {
        if (team.session_id == player) continue;
        ShowRolePoint({team.guild_id, team.session_id, team.team_index}, team.ready_squad_info);
    }
    UnitFigures::Instance().Draw(frame);
    frame.world.Draw(*flag_, solid_, flags_);

    arrows_.clear();
    for (const GuildWarPathManager::GuildWarPathArrow& arrow : pathManager.ArrowsAt(Server::Now())) {
        const float size = arrow.look == GuildWarPathManager::Look::Own ? 1.8f : 1.35f;
        if (!frame.Sees(arrow.spot.place, size)) continue;
        arrows_.push_back(
            Standing(arrow.spot, size * arrow.size, above_way, look_colors[static_cast<size_t>(arrow.look)]));
    }
    frame.world.Draw(*arrow_, solid_, arrows_);
}

void WarField::ShowRolePoint(const Owner& owner, const S2C_ReadySquadInfo& team) {
    if (team.team_status != static_cast<int32_t>(GuildWarTeamStatus::Travelling)) return;
    const RouteProgressInfo progress = GuildWarDBManager::GetRouteProgress(team);
    const std::optional<WarWays::Spot> spot = SpotOf(team, progress);
    if (!spot) return;
    const int64_t walked = progress.arriveWalkedCityNeedTime + progress.walkedTimeInCurrentTwoCity;
    const auto look = GuildWarPathManager::GetPathState(owner.guild_id, owner.session_id);
    pathManager.ShowPathEffect(look, team.route_list, Server::Now() - walked);
    EVENT_DEFINE::GUILD_WAR_PATH_UPDATA.Raise(owner.session_id, owner.team_index, spot->place);
    if (look == GuildWarPathManager::Look::Own) return;  // it has an icon on the screen
    const std::vector<int32_t>& heroes = team.hero_map.Keys();
    UnitFigures::Instance().Show({.figure = FigureOf(heroes.empty() ? 0 : heroes.front()),
                                  .place = spot->place,
                                  .forward = spot->forward,
                                  .size = figure_size,
                                  .shadow_size = figure_size,
                                  .clip = Clip::Move,
                                  .seconds = static_cast<float>(walked) / 1000});
    // The flag always faces the camera, whichever way its bearer goes.
    flags_.push_back(Standing({spot->place, {0, 0, 1}}, 1, 0, GetGuildZoneColor(owner.guild_id)));
}

int WarField::FigureOf(int32_t hero) {
    const auto [found, is_new] = figures_.try_emplace(hero);
    if (is_new) found->second = UnitFigures::Instance().Find(engine::Concat("hero/", hero));
    return found->second;
}

}  // namespace game
