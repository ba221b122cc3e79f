#include "ui/battle/units/unit_figures.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "app/services/setting_manager.h"
#include "ui/battle/units/figure_shapes.h"

namespace game {

using engine::PropertyIdOf;
using engine::Vec3;
using engine::Vec4;

namespace {

// Limits of what the software driver can draw in about 9 ms: 3,000 figures, 500 of them in full detail and
// with shadows.
constexpr size_t most_corners = 64'000;
constexpr size_t most_shadows = 500;
constexpr float shadow_height = 0.07f;  // above the way and its edge
// The finest level that the player's settings allow: at the lowest quality only heroes and bosses move all
// their parts.
uint32_t FinestLevel(bool is_somebody) {
    const int32_t quality = SettingManager::Instance().GetImageQualityType();
    return quality >= 2 ? 0 : quality == 1 || is_somebody ? 1 : 2;
}

// Far away all parts of a figure move together, as corners cost less than half without bones.
void MoveAsBody(const GPUSkinningAnimation::Rows& body, engine::DrawQueue::Instance& instance) {
    for (Vec4& row : instance.rows) {
        const Vec4 old = row;
        row = {old.x * body[0].x + old.y * body[1].x + old.z * body[2].x,
               old.x * body[0].y + old.y * body[1].y + old.z * body[2].y,
               old.x * body[0].z + old.y * body[1].z + old.z * body[2].z,
               old.x * body[0].w + old.y * body[1].w + old.z * body[2].w + old.w};
    }
}

}  // namespace

UnitFigures::UnitFigures() {
    skin_.Set(PropertyIdOf("_GPUSkinning_TextureMatrix"), engine::Ref<engine::Texture>(motion_.Table()));
    skin_.Set(PropertyIdOf("_GPUSkinning_TextureSize_NumPixelsPerFrame"),
              Vec4{GPUSkinningAnimation::texels_a_frame, static_cast<float>(motion_.Frames()),
                   GPUSkinningAnimation::texels_a_frame, 0});
}

int UnitFigures::Find(std::string_view key) {
    const auto found = by_key_.find(key);
    if (found != by_key_.end()) return found->second;
    const FigureShape shape = ShapeOf(key);
    Figure figure{.levels = {}, .height = shape.height};
    for (size_t level = 0; level < level_count; ++level) {
        std::unique_ptr<engine::Mesh> mesh = MakeFigure(shape, static_cast<FigureDetail>(level));
        const size_t corners = mesh->Vertices().size();
        figure.levels[level] = {std::move(mesh), corners, {}};
    }
    figures_.push_back(std::move(figure));
    return by_key_[std::string(key)] = static_cast<int>(figures_.size()) - 1;
}

void UnitFigures::Draw(const StageFrame& frame) {
    ListVisible(frame);
    ShareOutDetail();
    const bool has_shadows = SettingManager::Instance().Is(Option::is_requires_depth_texture);
    for (size_t i = 0; i < visible_.size(); ++i) {
        const ShownFigure& shown = shown_[visible_[i].shown];
        const bool has_shadow = i < most_shadows || visible_[i].level + 1 < level_count;
        Place(shown, std::max(visible_[i].level, FinestLevel(shown.is_somebody)), has_shadows && has_shadow);
    }
    shown_.clear();
    for (Figure& figure : figures_) {
        for (Level& level : figure.levels) {
            frame.world.Draw(*level.mesh, &level == &figure.levels.back() ? stiff_ : skin_, level.crowd);
            level.crowd.clear();
        }
    }
    frame.world.Draw(*square_, shadow_, shadows_);
    shadows_.clear();
}

void UnitFigures::Draw(const StageFrame& frame, std::vector<ShownFigure> shown) {
    std::swap(shown_, shown);
    Draw(frame);
    std::swap(shown_, shown);
}

void UnitFigures::ListVisible(const StageFrame& frame) {
    visible_.clear();
    for (uint32_t i = 0; i < shown_.size(); ++i) {
        const ShownFigure& shown = shown_[i];
        const float height = figures_[shown.figure].height * shown.size;
        if (!frame.Sees(shown.place + Vec3(0, height / 2, 0), height)) continue;
        const float depth = std::max(1.0f, Dot(shown.place - frame.eye, frame.forward));
        visible_.push_back({height / depth + (shown.is_somebody ? 100.0f : 0.0f), i, 0});
    }
}

// Decides how detailed each figure is. When all have the least detail, the largest ones share the corners
// that are left: half of these for full detail, the rest for the level below, so that more figures can be
// told apart.
void UnitFigures::ShareOutDetail() {
    constexpr size_t last = level_count - 1;
    const auto corners = [&](const Candidate& candidate, size_t level) {
        return figures_[shown_[candidate.shown].figure].levels[level].corners;
    };
    size_t all = 0, used = 0, cheapest = most_corners;
    for (const Candidate& candidate : visible_) {
        const size_t least = corners(candidate, last);
        all += corners(candidate, 0);
        used += least;
        cheapest = std::min(cheapest, corners(candidate, last - 1) - least);
    }
    if (all <= most_corners) return;

    // There are corners for so many figures above the lowest level at most: only these have to be sorted.
    const size_t left = used < most_corners ? most_corners - used : 0;
    const size_t most_detailed =
        std::min(visible_.size(), std::max(most_shadows, left / std::max<size_t>(cheapest, 1)));
    const auto detailed = visible_.begin() + static_cast<ptrdiff_t>(most_detailed);
    const auto is_nearer = [](const Candidate& a, const Candidate& b) { return a.nearness > b.nearness; };
    std::nth_element(visible_.begin(), detailed, visible_.end(), is_nearer);
    std::sort(visible_.begin(), detailed, is_nearer);
    for (Candidate& candidate : visible_) candidate.level = last;
    const size_t most_with_full = std::max(used, (used + most_corners) / 2);
    for (Candidate& candidate : std::span(visible_).first(most_detailed)) {
        const size_t least = corners(candidate, last);
        for (uint32_t level = 0; level < last; ++level) {
            const size_t most = level == 0 ? most_with_full : most_corners;
            if (used - least + corners(candidate, level) > most) continue;
            used += corners(candidate, level) - least;
            candidate.level = level;
            break;
        }
    }
}

void UnitFigures::Place(const ShownFigure& shown, size_t level, bool has_shadow) {
    Figure& figure = figures_[shown.figure];
    const float size = shown.size * figure.height / skeleton_height;
    const float length = std::hypot(shown.forward.x, shown.forward.z);
    const Vec3 forward = length > 1e-6f ? shown.forward / length * size : Vec3(0, 0, size);
    const Vec3& at = shown.place;
    engine::DrawQueue::Instance instance = {
        .rows = {{forward.z, 0, forward.x, at.x}, {0, size, 0, at.y}, {-forward.x, 0, forward.z, at.z}}};
    const int frame = motion_.FrameAt(shown.clip, shown.seconds);
    const float black = shown.is_black ? 0.5f : 0;
    if (level + 1 == level_count) {
        const float light = 1 - black;
        MoveAsBody(motion_.BodyAt(frame), instance);
        instance.values[0] = {shown.tint.r * light, shown.tint.g * light, shown.tint.b * light, 1};
    } else {
        instance.values[0].x = static_cast<float>(frame);
        instance.values[1].x = black;
        instance.values[2] = {shown.tint.r, shown.tint.g, shown.tint.b, shown.tint.a};
    }
    figure.levels[level].crowd.push_back(instance);
    if (!has_shadow || shown.shadow_size <= 0) return;
    const float width = 1.35f * shown.shadow_size;
    shadows_.push_back({.rows = {{width, 0, 0, at.x}, {0, 0, -1, at.y + shadow_height}, {0, width, 0, at.z}},
                        .values = {{0, 0, 0, 0.32f}}});
}

}  // namespace game

INSTANCE(game::UnitFigures)
