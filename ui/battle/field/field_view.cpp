#include "ui/battle/field/field_view.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <limits>
#include <utility>

#include "battle/loop/battle_start.h"
#include "config/managers/battles/map_data_config_manager.h"
#include "engine/core/main_thread.h"
#include "engine/core/text.h"
#include "engine/render/display.h"
#include "engine/render/window_state.h"
#include "engine/render/world/world_picture.h"
#include "engine/scene/runtime.h"
#include "engine/scene/scene_object.h"
#include "engine/ui/look.h"
#include "engine/ui/widget.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/field/landscape.h"
#include "ui/battle/field/pad_ring.h"
#include "ui/battle/stage_texts.h"
#include "ui/battle/units/unit_figures.h"

namespace game {

using engine::Quaternion;
using engine::Rect;
using engine::Vec2;
using engine::Vec3;

namespace {

constexpr float field_of_view = 34;
constexpr float nearest = 17;        // metres, however little there is to see
constexpr float head_height = 2.4f;  // of who stands on a pad
constexpr float pad_top = 0.22f;
constexpr float between_pictures = 1.0f / 30;  // seconds: who only breathes needs no more

// Adds the points of something round that have to be in the picture.
void AddCorners(std::vector<Vec3>& corners, Vec3 place, float radius, float height) {
    for (const float side : {-radius, radius}) {
        corners.push_back(place + Vec3(side, 0, -radius));
        corners.push_back(place + Vec3(side, height, 0));
    }
}

}  // namespace

FieldView::FieldView() = default;
FieldView::FieldView(const FieldView& other) : Graphic(other) {}
FieldView::~FieldView() = default;

void FieldView::Show(FieldPlan plan, const Look& look) {
    if (Attached()) Show(std::make_shared<Landscape>(std::move(plan), FieldColors::Of(look.colors)), look);
}

void FieldView::Show(std::shared_ptr<Landscape> land, const Look& look) {
    if (!Attached()) return;
    const FieldPlan& plan = land->Plan();
    look_ = look;
    wanted_map_.clear();
    seen_.clear();
    for (const FieldPlan::Pad& pad : plan.pads) {
        AddCorners(seen_, pad.place, FieldPlan::pad_size, head_height);
    }
    for (const FieldPlan::Gate& gate : plan.gates) AddCorners(seen_, gate.place, 1.5f, 2.8f);
    for (const FieldPlan::Gate& castle : plan.castles) AddCorners(seen_, castle.place, 2, 4);
    MakePads(plan);
    landscape_ = std::move(land);
    if (!ring_) ring_ = std::make_unique<PadRing>();
    held_.clear();
    size_ = {};
    FitPicture();
}

// Makes the buttons of far pads first, so that near ones lie in front of them.
void FieldView::MakePads(const FieldPlan& plan) {
    for (const ShownPad& pad : pads_) {
        if (pad.button) pad.button->Object().DestroyNow();
    }
    pads_.clear();
    std::vector<size_t> far_ones_first;
    for (const FieldPlan::Pad& pad : plan.pads) {
        far_ones_first.push_back(pads_.size());
        pads_.push_back({.index = pad.index, .place = pad.place});
    }
    std::ranges::stable_sort(far_ones_first, std::greater(), [&](size_t pad) { return pads_[pad].place.z; });
    for (const size_t pad : far_ones_first) {
        pads_[pad].button = engine::AddWidget<engine::Button>(
            Object(), engine::Concat("pad_", plan.pads[pad].index), {}, "", engine::Button::Style::Unseen);
    }
}

void FieldView::ShowMap(const std::string& map_key, const Look& look, engine::Callback<void()> shown) {
    wanted_map_ = map_key;
    const auto show = [self = engine::Ref(this), map_key, look, shown] {
        const auto map = MapDataConfigManager::Instance().GetMap(map_key);
        if (!self || !map || self->wanted_map_ != map_key) return;
        self->Show(BattleField::PlanOf(std::make_shared<const BattleMap>(map->map)), look);
        if (shown) shown();
    };
    if (MapDataConfigManager::Instance().GetMap(map_key)) return show();
    if (!MapDataConfigManager::Instance().Knows(map_key)) return;  // without a server no map can be loaded
    MapDataConfigManager::Instance().InitMapData(map_key, [show](bool is_there) {
        if (is_there) engine::MainThread::Post(show);
    });
}

void FieldView::Put(size_t pad, Standing standing) {
    if (pad >= pads_.size()) return;
    ShownPad& shown = pads_[pad];
    shown.figure = standing.figure.empty() ? -1 : UnitFigures::Instance().Find(standing.figure);
    shown.standing = std::move(standing);
    drawn_at_ = -1;
}

engine::AreaLayout FieldView::SignAt(Side side, Vec2 size, float rise) {
    const float edge = side == Side::Under ? 0 : 1;
    return {.anchor_min = {0.5f, edge},
            .anchor_max = {0.5f, edge},
            .pivot = {0.5f, 1 - edge},
            .position = {0, rise},
            .size = size};
}

// ---- where things are seen

void FieldView::FitPicture() {
    const engine::Area* area = engine::Area::Of(Object());
    const Vec2 size = area ? area->Size() : Vec2();
    if (!landscape_ || size == size_ || size.x <= 0 || size.y <= 0) return;
    size_ = size;
    // Twice as many each way make edges smooth, which is too much for a whole screen in each frame.
    const float pixels = CanvasScale() * (look_.is_still ? 2 : 1);
    picture_ = std::make_unique<engine::WorldPicture>(static_cast<int>(std::round(size.x * pixels)),
                                                      static_cast<int>(std::round(size.y * pixels)));
    drawn_at_ = -1;
    has_picture_ = false;
    AimEye();
    PlacePads();
    Repaint();
}

// As near as it can be with everything between the sides that are free. Each side is a plane through the eye:
// how far it may go forward follows from the outermost thing at the left and right, and above and below.
void FieldView::AimEye() {
    engine::Eye& eye = picture_->eye;
    eye.rotation = Quaternion::AngleAxis(look_.pitch, {1, 0, 0});
    eye.field_of_view = field_of_view;
    eye.near = 1;
    eye.far = 400;
    const float tall = std::tan(field_of_view / 360 * 3.14159265f);
    const Vec2 half = {tall * size_.x / size_.y, tall};
    const Vec2 low = half * Vec2{look_.left / size_.x * 2 - 1, look_.bottom / size_.y * 2 - 1};
    const Vec2 high = half * Vec2{1 - look_.right / size_.x * 2, 1 - look_.top / size_.y * 2};

    constexpr float far_away = std::numeric_limits<float>::infinity();
    Vec2 least = {far_away, far_away}, most = {-far_away, -far_away};
    float front = far_away;
    for (const Vec3& corner : seen_) {
        const Vec3 seen = eye.rotation.Inverse() * corner;
        least.x = std::min(least.x, seen.x - low.x * seen.z);
        least.y = std::min(least.y, seen.y - low.y * seen.z);
        most.x = std::max(most.x, seen.x - high.x * seen.z);
        most.y = std::max(most.y, seen.y - high.y * seen.z);
        front = std::min(front, seen.z);
    }
    if (seen_.empty()) least = most = {}, front = 0;
    const Vec2 room = high - low;
    const float depth = std::min({(least.x - most.x) / std::max(room.x, 0.01f),
                                  (least.y - most.y) / std::max(room.y, 0.01f), front - nearest});
    const Vec2 aside = (least + low * depth + most + high * depth) / 2;
    eye.place = eye.rotation * Vec3(aside.x, aside.y, depth);
    if (look_.nearness > 1) {
        const Vec3 forward = eye.Forward();
        const float away = -eye.place.y / forward.y;
        eye.place += forward * (away * (1 - 1 / look_.nearness));
    }
}

Vec2 FieldView::PointOf(Vec3 place) const {
    if (!picture_) return {};
    const Vec2 pixel = picture_->eye.ToPixel(place).XY();
    const Vec2 whole = picture_->eye.picture;
    return {pixel.x / whole.x * size_.x, (1 - pixel.y / whole.y) * size_.y};
}

// A pad's button reaches from the lower edge of its stone to the head of who stands there.
void FieldView::PlacePads() {
    constexpr float least_to_touch = 44;
    for (const ShownPad& pad : pads_) {
        if (!pad.button) continue;
        const float left = PointOf(pad.place - Vec3(FieldPlan::pad_size, 0, 0)).x;
        const float right = PointOf(pad.place + Vec3(FieldPlan::pad_size, 0, 0)).x;
        const float low = PointOf(pad.place - Vec3(0, 0, FieldPlan::pad_size)).y;
        const float high = PointOf(pad.place + Vec3(0, head_height, 0)).y;
        const float width = std::max(right - left, least_to_touch);
        const float height = std::max(low - high, least_to_touch);
        engine::Area::Of(pad.button->Object())
            ->SetLayout(engine::AreaLayout::At((left + right - width) / 2, low - height, width, height));
    }
}

Vec3 FieldView::GroundAt(Vec2 pixel) const {
    if (!picture_) return {};
    const Rect area = engine::Area::Of(Object())->ScreenRect();
    const float pixels = picture_->eye.picture.x / area.width;
    const engine::Ray ray = picture_->eye.RayThrough((pixel - area.Min()) * pixels);
    return ray.At(-ray.origin.y / std::min(ray.direction.y, -0.01f));
}

int FieldView::PadAt(Vec2 pixel) const {
    if (!picture_) return -1;
    const Vec3 ground = GroundAt(pixel);
    for (size_t i = 0; i < pads_.size(); ++i) {
        if (Distance(pads_[i].place, ground) < BattleField::pad_radius) return static_cast<int>(i);
    }
    return -1;
}

void FieldView::Hold(std::string_view figure, Vec2 pixel) {
    if (!picture_) return;
    held_ = figure;
    const int found = PadAt(pixel);
    const ShownPad* pad = found < 0 ? nullptr : &pads_[static_cast<size_t>(found)];
    is_held_over_pad_ = pad && pad->figure < 0 && pad->button.Active();
    held_at_ = is_held_over_pad_ ? pad->place : GroundAt(pixel);
}

// ---- in each frame

void FieldView::OnLateStep() {
    Graphic::OnLateStep();
    FitPicture();
    if (!picture_ || !engine::Display::Exists() || engine::IsWindowMinimized()) return;
    const auto seconds = static_cast<float>(engine::Runtime::Current().Clock().delta);
    seconds_ += seconds;
    if (drawn_at_ >= 0 && (look_.is_still || seconds_ - drawn_at_ < between_pictures)) return;
    Draw(drawn_at_ < 0 ? 0 : seconds_ - drawn_at_);
    drawn_at_ = seconds_;
}

void FieldView::Draw(float seconds) {
    engine::PaintList above;
    StageTexts texts;
    const StageFrame frame(picture_->world, above, texts, picture_->eye, seconds);
    landscape_->Draw(frame);
    std::vector<ShownFigure> figures;
    if (!held_.empty() && is_held_over_pad_) ring_->Draw(frame.world, held_at_, engine::look::gold);
    for (const ShownPad& pad : pads_) {
        const Standing& standing = pad.standing;
        if (standing.ring.a > 0) ring_->Draw(frame.world, pad.place, standing.ring);
        if (pad.figure < 0) continue;
        figures.push_back({.figure = pad.figure,
                           .place = pad.place + Vec3(0, pad_top, 0),
                           .size = standing.size,
                           .shadow_size = standing.size,
                           .seconds = seconds_ + pad.place.x,  // so that the figures don't breathe in step
                           .is_somebody = true,
                           .tint = standing.tint});
    }
    if (!held_.empty()) {
        constexpr float lifted = 0.5f, size = 1.2f;
        figures.push_back({.figure = UnitFigures::Instance().Find(held_),
                           .place = held_at_ + Vec3(0, lifted, 0),
                           .size = size,
                           .shadow_size = size,
                           .seconds = seconds_,
                           .is_somebody = true});
    }
    UnitFigures::Instance().Draw(frame, std::move(figures));
    engine::Display::Current().DrawPicture(*picture_);
    if (!std::exchange(has_picture_, true)) Repaint();
}

void FieldView::Paint(const engine::Sheet& sheet) {
    if (!has_picture_) return;
    const Rect& area = sheet.area;
    // It's drawn anew all the time, and pages behind it with it, unless something solid hides them.
    if (look_.radius == 0) sheet.list.Box(area, engine::Hex(0x000000));
    sheet.list.Picture(picture_->Shown(), area, {.radius = sheet.Size(look_.radius)});
    constexpr engine::Color dark = engine::Hex(0x0d1420, 0.8f), clear = engine::Hex(0x0d1420, 0);
    const float high = sheet.Size(look_.top), low = sheet.Size(look_.bottom);
    sheet.list.Box({0, area.height - high, area.width, high}, {.top = dark, .bottom = clear});
    sheet.list.Box({0, 0, area.width, low}, {.top = clear, .bottom = dark});
}

}  // namespace game
