#include "ui/battle/field/range_markers.h"

#include <cmath>
#include <string>

#include "battle/combat/effect_events.h"
#include "battle/combat/heroes/basic_hero.h"
#include "battle/loop/time_utils.h"
#include "config/constants/battle_define.h"
#include "engine/core/text.h"
#include "engine/render/paint_list.h"
#include "engine/render/world/draw_queue.h"
#include "engine/ui/look.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/field/range_events.h"

namespace game {

using engine::Color;
using engine::Matrix;
using engine::PropertyIdOf;
using engine::Quaternion;
using engine::Vec3;

namespace {

constexpr float marker_height = 0.3f;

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
    bool is_labelled = false;
};

constexpr Colors blue = {Of(0, 150, 255), Of(90, 0, 255)};
constexpr Colors green = {Of(60, 220, 110), Of(160, 255, 120)};
constexpr Colors red = {Of(255, 60, 50), Of(255, 120, 60)};
constexpr Colors gray = {Of(150, 150, 150), Of(255, 0, 0)};
constexpr std::array<Row, static_cast<size_t>(RangeMarker::Count)> rows = {{
    {false, 1, green, red, true},
    {false, 1, green, green},
    {false, 1, red, red},
    {false, 0, blue, blue, true},
    {false, 0, blue, gray},
    {false, 0, blue, {Of(150, 150, 150), Of(140, 140, 140)}, true},
    {true, 0, {Of(0, 160, 255), Of(90, 180, 255)}, {Of(255, 0, 0), Of(255, 0, 0)}, true},
    {false, 0, blue, gray, true},
    {false, 0, blue, blue, true},
    {false, 0, green, green, true},
    {false, 0, red, red, true},
}};
constexpr std::array told = {RangeMarker::ToldAttack, RangeMarker::ToldFriends, RangeMarker::ToldEnemies};

// Over the ground; 0, 0, 0 when both are the same place.
Vec3 Direction(Vec3 from, Vec3 to) {
    return Normalized(Vec3(to.x - from.x, 0, to.z - from.z));
}

// A square that lies on the ground, the side at which sectors open and bars end towards `direction`.
Matrix Lying(const MarkedRange& range, const Row& row) {
    const Vec3 direction = Direction(range.place, range.towards);
    const Vec3 ahead = direction == Vec3() ? Vec3(0, 0, 1) : direction;
    const Vec3 place = {range.place.x, marker_height, range.place.z};
    const Quaternion flat = Quaternion::AngleAxis(90, {1, 0, 0});
    if (row.is_line) {
        return Matrix::Placement(place + ahead * (range.range / 2), Quaternion::Look(ahead) * flat,
                                 {range.width, range.range, 1});
    }
    const float size = (range.range + row.beyond) * 2;
    return Matrix::Placement(place, Quaternion::Look({ahead.z, 0, -ahead.x}) * flat, {size, size, 1});
}

}  // namespace

engine::Fixed ReachOf(const engine::Fixed& attack_range, const engine::Fixed& skill_range) {
    constexpr int usual = 7;
    return attack_range > 0 ? attack_range : skill_range > 0 ? skill_range : engine::Fixed(usual);
}

std::string RangeText(float length) {
    const float tenths = std::nearbyint(length * 10);  // halves to the even one
    const auto whole = static_cast<int>(tenths / 10);
    const int rest = static_cast<int>(tenths) - whole * 10;
    return rest == 0 ? engine::Concat(whole, "m") : engine::Concat(whole, ".", rest, "m");
}

void RangeMarkers::ShowReach(const BasicHero& hero) {
    const BattleField& field = BattleField::Instance();
    Show(RangeMarker::AttackRange,
         {.place = field.ToWorld(hero.hero_pos.Get()),
          .range = field.ToWorld(ReachOf(hero.attack_range(), hero.skill_range()))});
}

void RangeMarkers::Enter(const StageStart&, engine::SceneObject&) {
    Listen(EVENT_DEFINE::RAID_SHOW_ATTACK_HERO, engine::Bind<&RangeMarkers::RaidShowAttackHero>(this));
    Listen(EVENT_DEFINE::SKILL_SHOW_RANGE_POS, engine::Bind<&RangeMarkers::MoveTold>(this));
    Listen(EVENT_DEFINE::SKILL_SHOW_RANGE, engine::Bind<&RangeMarkers::ShowTold>(this));
    Listen(EVENT_DEFINE::CLOSE_SKILL_SHOW_RANGE, engine::Bind<&RangeMarkers::HideTold>(this));
}

void RangeMarkers::ShowTold(float range, int32_t type) {
    HideTold();
    if (type < 0 || type >= static_cast<int32_t>(told.size())) return;
    Show(told[static_cast<size_t>(type)],
         {.place = told_place_, .range = BattleField::Instance().ToWorld(Vec3(range, 0, 0)).x});
}

void RangeMarkers::HideTold() {
    for (const RangeMarker marker : told) Hide(marker);
}

void RangeMarkers::Clear() {
    shown_ = {};
    cannon_.reset();
}

void RangeMarkers::RaidShowAttackHero(int32_t pad, int32_t shot, bool is_shown) {
    cannon_ = is_shown ? std::optional(Aim{pad, shot}) : std::nullopt;
}

// Writes how far the range reaches, in lengths of the battle: at its near edge, or in the middle of what is
// aimed, as the circle around that has a number of its own.
void RangeMarkers::Label(const StageFrame& frame, const MarkedRange& range, bool is_aimed,
                         const Color& color) {
    const Vec3 place = is_aimed ? range.place + Direction(range.place, range.towards) * (range.range / 2)
                                : range.place + Direction(range.place, frame.eye) * range.range;
    const std::optional<engine::Vec2> pixel = frame.ToScreen(place);
    if (!pixel) return;
    const float length = range.range / BattleField::Instance().ToWorld(Vec3(1, 0, 0)).x;
    const float size = 17 * frame.point;
    frame.Write(RangeText(length), {pixel->x - 4 * size, pixel->y - size / 2, 8 * size, 1.4f * size},
                {.size = size, .color = color, .outline = 2 * frame.point}, engine::AlignX::Center);
}

void RangeMarkers::Draw(const StageFrame& frame) {
    for (size_t i = 0; i < rows.size(); ++i) {
        if (!shown_[i]) continue;
        const MarkedRange& range = *shown_[i];
        const Colors& colors = range.is_allowed ? rows[i].allowed : rows[i].refused;
        properties_.Set(PropertyIdOf("_Color"), colors.color);
        properties_.Set(PropertyIdOf("_FlowColor"), colors.flow);
        properties_.Set(PropertyIdOf("_Angle"), range.degrees);
        frame.world.Draw(*square_, rows[i].is_line ? bar_ : circle_, Lying(range, rows[i]), properties_);
        if (rows[i].is_labelled) {
            const bool is_aimed = rows[i].is_line || range.degrees < 360;
            Label(frame, range, is_aimed, range.is_allowed ? Of(255, 255, 255) : red.color);
        }
    }
    DrawCannon(frame);
}

void RangeMarkers::DrawDisc(const StageFrame& frame, Vec3 place, float radius, const Color& color) {
    properties_.Set(PropertyIdOf("_Color"), color);
    properties_.Set(PropertyIdOf("_FlowColor"), color);
    properties_.Set(PropertyIdOf("_Angle"), 360.0f);
    frame.world.Draw(
        *square_, circle_,
        Matrix::Placement(place, Quaternion::AngleAxis(90, {1, 0, 0}), {2 * radius, 2 * radius, 1}),
        properties_);
}

void RangeMarkers::DrawCannon(const StageFrame& frame) {
    const BattleField::Pad* pad = cannon_ ? BattleField::Instance().FindPad(cannon_->pad) : nullptr;
    if (!pad) return;
    DrawDisc(frame, pad->place + Vec3(0, marker_height, 0), 1.7f, red.color);
    const std::optional<engine::Vec2> pixel = frame.ToScreen(pad->place + Vec3(0, 3, 0));
    const int32_t left = cannon_->shot - TimeUtils::GetCurrentTimeIndex();
    if (!pixel || left < 0) return;
    const float size = 26 * frame.point;
    frame.Write(engine::Concat(left / BATTLE_DEFINE::FRAME_RATE, 's'),
                {pixel->x - size, pixel->y, 2 * size, 1.5f * size},
                {.size = size, .color = engine::look::bad, .outline = 2 * frame.point},
                engine::AlignX::Center);
}

}  // namespace game

INSTANCE(game::RangeMarkers)
