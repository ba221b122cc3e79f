#include "ui/battle/field/range_markers.h"

#include "engine/render/world/draw_queue.h"

namespace game {

using engine::Color;
using engine::Matrix;
using engine::PropertyIdOf;
using engine::Quaternion;
using engine::Vec3;

namespace {

constexpr float height = 0.3f;

constexpr Color Of(int red, int green, int blue) {
    return {static_cast<float>(red) / 255, static_cast<float>(green) / 255, static_cast<float>(blue) / 255};
}

struct Colors {
    Color color, flow;
};
struct Row {
    bool is_line;
    float beyond;  // a hero reaches an enemy whose edge is in range
    Colors allowed, refused;
};
constexpr Colors blue = {Of(0, 150, 255), Of(90, 0, 255)};
constexpr Colors green = {Of(60, 220, 110), Of(160, 255, 120)};
constexpr Colors red = {Of(255, 60, 50), Of(255, 120, 60)};
constexpr Colors gray = {Of(150, 150, 150), Of(255, 0, 0)};
constexpr std::array<Row, static_cast<size_t>(RangeMarker::Count)> rows = {{
    {false, 1, green, red},
    {false, 1, green, green},
    {false, 1, red, red},
    {false, 0, blue, blue},
    {false, 0, blue, gray},
    {false, 0, blue, {Of(150, 150, 150), Of(140, 140, 140)}},
    {true, 0, {Of(0, 160, 255), Of(90, 180, 255)}, {Of(255, 0, 0), Of(255, 0, 0)}},
    {false, 0, blue, gray},
}};

// A square that lies on the ground, the side at which sectors open and bars end towards `direction`.
Matrix Lying(const MarkedRange& range, const Row& row) {
    const Vec3 direction =
        Normalized(Vec3(range.towards.x - range.place.x, 0, range.towards.z - range.place.z));
    const Vec3 ahead = direction == Vec3() ? Vec3(0, 0, 1) : direction;
    const Vec3 place = {range.place.x, height, range.place.z};
    const Quaternion flat = Quaternion::AngleAxis(90, {1, 0, 0});
    if (row.is_line) {
        return Matrix::Placement(place + ahead * (range.range / 2), Quaternion::Look(ahead) * flat,
                                 {range.width, range.range, 1});
    }
    const float size = (range.range + row.beyond) * 2;
    return Matrix::Placement(place, Quaternion::Look({ahead.z, 0, -ahead.x}) * flat, {size, size, 1});
}

}  // namespace

void RangeMarkers::Draw(const StageFrame& frame) {
    for (size_t i = 0; i < rows.size(); ++i) {
        if (!shown_[i]) continue;
        const MarkedRange& range = *shown_[i];
        const Colors& colors = range.is_allowed ? rows[i].allowed : rows[i].refused;
        properties_.Set(PropertyIdOf("_Color"), colors.color);
        properties_.Set(PropertyIdOf("_FlowColor"), colors.flow);
        properties_.Set(PropertyIdOf("_Angle"), range.degrees);
        frame.world.Draw(*square_, rows[i].is_line ? bar_ : circle_, Lying(range, rows[i]), properties_);
    }
}

}  // namespace game

INSTANCE(game::RangeMarkers)
