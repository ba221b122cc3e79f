#include "ui/battle/units/unit_figures.h"

#include <algorithm>

#include "ui/battle/units/figure_shapes.h"

namespace game {

using engine::Matrix;
using engine::PropertyIdOf;
using engine::Quaternion;
using engine::Vec3;
using engine::Vec4;

namespace {

// What the software driver draws in about 10 ms. Corners are what figures cost.
constexpr size_t most_corners = 60'000;
constexpr float shadow_height = 0.07f;  // above the way and its edge
// How far figures turn towards the player, so that he sees their faces: 0 not at all; below 1, or they would
// flicker while they walk away from him. What is long would seem to walk askew.
constexpr float openness = 0.7f, openness_of_long_ones = 0.2f;

}  // namespace

UnitFigures::UnitFigures() {
    skin_.Set(PropertyIdOf("_GPUSkinning_TextureMatrix"), engine::Ref<engine::Texture>(motion_.Table()));
    skin_.Set(PropertyIdOf("_GPUSkinning_TextureSize_NumPixelsPerFrame"),
              Vec4{FigureMotion::texels_a_frame, static_cast<float>(motion_.Frames()),
                   FigureMotion::texels_a_frame, 0});
    shadow_.Set(PropertyIdOf("_Color"), engine::Color{0, 0, 0, 0.32f});
}

int UnitFigures::Find(std::string_view key) {
    const auto found = by_key_.find(key);
    if (found != by_key_.end()) return found->second;
    const FigureShape shape = ShapeOf(key);
    const bool is_long = shape.body == FigureShape::Body::Beast || shape.body == FigureShape::Body::Crawler;
    Figure figure{
        .levels = {}, .height = shape.height, .openness = is_long ? openness_of_long_ones : openness};
    for (size_t level = 0; level < level_count; ++level) {
        figure.levels[level] = MakeFigure(shape, static_cast<FigureDetail>(level));
    }
    figures_.push_back(std::move(figure));
    return by_key_[std::string(key)] = static_cast<int>(figures_.size()) - 1;
}

void UnitFigures::Draw(const StageFrame& frame) {
    to_player_ = Normalized(Vec3(-frame.forward.x, 0, -frame.forward.z));
    ListVisible(frame);
    ShareOutDetail();
    for (const Candidate& candidate : visible_) DrawOne(frame, shown_[candidate.shown], candidate.level);
    shown_.clear();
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

// The largest get what is left when all others have the least, half of it in full detail: several times as
// many can then be told apart.
void UnitFigures::ShareOutDetail() {
    const auto corners = [&](const Candidate& candidate, size_t level) {
        return figures_[shown_[candidate.shown].figure].levels[level]->Vertices().size();
    };
    size_t all = 0;
    for (const Candidate& candidate : visible_) all += corners(candidate, 0);
    if (all <= most_corners) return;

    std::sort(visible_.begin(), visible_.end(),
              [](const Candidate& a, const Candidate& b) { return a.nearness > b.nearness; });
    size_t used = 0;
    for (Candidate& candidate : visible_) used += corners(candidate, level_count - 1);
    const size_t most_with_full = std::max(used, (used + most_corners) / 2);
    for (Candidate& candidate : visible_) {
        const size_t least = corners(candidate, level_count - 1);
        candidate.level = level_count - 1;
        for (uint32_t level = 0; level + 1 < level_count; ++level) {
            const size_t most = level == 0 ? most_with_full : most_corners;
            if (used - least + corners(candidate, level) > most) continue;
            used += corners(candidate, level) - least;
            candidate.level = level;
            break;
        }
    }
}

void UnitFigures::DrawOne(const StageFrame& frame, const ShownFigure& shown, size_t level) {
    static const engine::PropertyId frame_id = PropertyIdOf("_GPUSkinning_FrameIndex_PixelSegmentation");
    static const engine::PropertyId black_id = PropertyIdOf("_IsBlack");
    static const engine::PropertyId tint_id = PropertyIdOf("_Color");
    properties_.Set(frame_id, static_cast<float>(motion_.FrameAt(shown.clip, shown.seconds)));
    properties_.Set(black_id, shown.is_black ? 0.85f : 0.0f);
    properties_.Set(tint_id, shown.tint);
    const Figure& figure = figures_[shown.figure];
    const float scale = shown.size * figure.height / skeleton_height;
    frame.world.Draw(
        *figure.levels[level], skin_,
        Matrix::Placement(shown.place, Quaternion::Look(shown.forward + to_player_ * figure.openness),
                          Vec3(1, 1, 1) * scale),
        properties_);
    if (level + 1 == level_count || shown.shadow_size <= 0) return;
    static const Quaternion flat = Quaternion::AngleAxis(90, {1, 0, 0});
    const float width = 1.35f * shown.shadow_size;
    frame.world.Draw(*square_, shadow_,
                     Matrix::Placement(shown.place + Vec3(0, shadow_height, 0), flat, {width, width, 1}));
}

}  // namespace game

INSTANCE(game::UnitFigures)
