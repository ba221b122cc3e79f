#include "ui/battle/story/story_maps.h"

#include <algorithm>

#include "battle/units/unit_records.h"
#include "engine/render/display.h"
#include "engine/render/world/camera.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "engine/ui/pointer.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/field/camera_events.h"
#include "ui/battle/field/field_colors.h"
#include "ui/battle/units/battle_units.h"
#include "ui/canvases/battle_canvas_ui.h"

namespace game {

using engine::Rect;
using engine::Vec2;
using engine::Vec3;

FIELDS(StoryBattleSmallMapUI, down_parent, marks, button_openmap, button_close);
FIELDS(StoryBattleMapUI, down_parent, marks, button_close);

// ---- who is there

void MapMarks::OnLateStep() {
    constexpr float between = 0.1f;  // seconds: nobody walks far on it in that time
    seconds_ += static_cast<float>(engine::Runtime::Current().Clock().delta);
    if (seconds_ < between) return;
    seconds_ = 0;
    Repaint();
}

void MapMarks::Paint(const engine::Sheet& sheet) {
    if (!land_) return;
    const auto on_sheet = [&](Vec3 place) {
        const Vec2 point = land_->PointOf(place);
        return Vec2{sheet.Size(point.x), sheet.area.height - sheet.Size(point.y)};
    };
    const float dot = sheet.Size(9), skull = sheet.Size(22);
    const auto paint = [&](bool are_bosses) {
        for (const Unit& unit : BattleUnits::Instance().All()) {
            const bool is_enemy = unit.rules == &AllUnitRules().front() && unit.left < 0;
            if (!is_enemy || (unit.type != EnemyType::NORMAL) != are_bosses) continue;
            const Vec2 at = on_sheet(unit.place);
            const float size = are_bosses ? skull : dot;
            const Rect area = {at.x - size / 2, at.y - size / 2, size, size};
            const engine::Color color = are_bosses ? engine::Hex(0x7c1f24) : engine::Hex(0xff6a5e);
            sheet.list.Ellipse(area, {.top = color,
                                      .bottom = color,
                                      .border = are_bosses ? engine::Hex(0xff9a90) : engine::Hex(0x4a1512),
                                      .border_width = sheet.Line(1)});
            if (are_bosses) sheet.list.Icon("crowned-skull", area.Grown(-size * 0.18f), engine::look::text);
        }
    };
    paint(false);
    paint(true);

    if (!engine::Display::Exists()) return;
    const engine::Host& screen = engine::Display::Current().Screen();
    const Vec2 size = {static_cast<float>(screen.Width()), static_cast<float>(screen.Height())};
    Vec2 least = sheet.area.Max(), most = sheet.area.Min();
    // The corners far away would reach over the whole map wherever the camera looks.
    const Vec2 middle = size / 2;
    for (const Vec2 edge :
         {Vec2{0, middle.y}, Vec2{size.x, middle.y}, Vec2{middle.x, 0}, Vec2{middle.x, size.y}}) {
        const std::optional<Vec3> ground = BattleField::Instance().Ground(edge);
        if (!ground) return;
        const Vec2 at = on_sheet(*ground);
        least = {std::min(least.x, at.x), std::min(least.y, at.y)};
        most = {std::max(most.x, at.x), std::max(most.y, at.y)};
    }
    const Vec2 inset = Vec2{1, 1} * sheet.Line(3);
    const Vec2 low = sheet.area.Min() + inset, high = sheet.area.Max() - inset;
    least = {std::clamp(least.x, low.x, high.x), std::clamp(least.y, low.y, high.y)};
    most = {std::clamp(most.x, low.x, high.x), std::clamp(most.y, low.y, high.y)};
    constexpr engine::Color nothing = engine::Hex(0xffffff, 0);
    sheet.list.Box(engine::RectBetween(least, most), {.top = nothing,
                                                      .bottom = nothing,
                                                      .radius = sheet.Size(3),
                                                      .border = engine::Hex(0xffffff, 0.9f),
                                                      .border_width = sheet.Line(2)});
}

// ---- a map

void StoryMap::OnShow() {
    BasicUIScreen::OnShow();
    marks->Follow(down_parent);
    SetMapBg();
}

// The colours of the story's scenes may be loaded later than the map.
void StoryMap::OnStep() {
    BasicUIScreen::OnStep();
    if (colors_ != &FieldColors::Current()) SetMapBg();
}

void StoryMap::Open() {
    Object().SetActive(true);
}

void StoryMap::SetMapBg() {
    colors_ = &FieldColors::Current();
    down_parent->Show(BattleField::Instance().Plan(),
                      {.colors = std::string(colors_->name), .pitch = 84, .radius = 11, .is_still = true});
    // Nobody is placed on the pads of this map.
    for (size_t pad = 0; pad < down_parent->PadCount(); ++pad) down_parent->Pad(pad)->SetBlocksTouches(false);
}

// ---- the small one

void StoryBattleSmallMapUI::OnShow() {
    StoryMap::OnShow();
    Listen(button_openmap, Bind<&StoryBattleSmallMapUI::OnOpenMap>(this));
    Listen(button_close, Bind<&StoryBattleSmallMapUI::OnClose>(this));
}

void StoryBattleSmallMapUI::OnOpenMap() {
    EVENT_DEFINE::STORYBATTLE_OPEN_MAP.Queue();
    Close();
}

void StoryBattleSmallMapUI::OnClose() {
    Close();
    EVENT_DEFINE::STORYBATTLE_CLOSE_SMALLMAP.Queue();
}

// ---- the large one

namespace {

// Hides or shows the battle's controls, which would lie in front of the map.
void ShowControls(bool are_shown) {
    if (const BattleCanvasUI* canvas = BattleCanvasUI::Instance()) canvas->battleUI.SetActive(are_shown);
}

}  // namespace

void StoryBattleMapUI::OnShow() {
    StoryMap::OnShow();
    ShowControls(false);
    Listen(button_close, Bind<&StoryBattleMapUI::OnClose>(this));
    auto& touches = down_parent->Object().GetOrAdd<engine::PointerListener>();
    const auto look_there = Bind<&StoryBattleMapUI::CameraMove>(this);
    for (const engine::PointerStep step : {engine::PointerStep::Press, engine::PointerStep::Drag}) {
        touches.On(step).Add(look_there);
        WhenItEnds([&touches, step, look_there] { touches.On(step).Remove(look_there); });
    }
}

// A battle that ends behind the map takes them away for good, so only the player brings them back.
void StoryBattleMapUI::OnClose() {
    Close();
    ShowControls(true);
    EVENT_DEFINE::STORYBATTLE_OPEN_SMALLMAP.Queue();
}

// Moves the camera over the touched place, without changing its height and angle.
void StoryBattleMapUI::CameraMove(const engine::PointerEvent& touch) const {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return;
    const Vec3 eye = camera->Object().Position(), forward = camera->Object().Forward();
    const Vec3 seen = eye - forward * (eye.y / std::min(forward.y, -0.01f));
    EVENT_DEFINE::MAP_CAMERA_MOVE.Raise(eye + down_parent->GroundAt(touch.position) - seen);
}

}  // namespace game
