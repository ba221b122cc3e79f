#include "ui/tutorial/arrow_label.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "base/string_data.h"
#include "config/managers/lookup.h"
#include "engine/math/quaternion.h"
#include "engine/templates/fields.h"
#include "engine/ui/area.h"
#include "engine/ui/look.h"
#include "ui/base/target_follower.h"

namespace game {

FIELDS(ArrowLabel, arrow_text, arrow_tip);

namespace {

// Where a label lies beside what it's about, and so where its arrow is and points to.
struct LabelSide {
    std::string_view word;
    engine::Vec2 edge;  // of the label, 0 to 1
    float degrees;      // from down, against the clock
};
constexpr LabelSide label_sides[] = {
    {"arrow_down", {0.5f, 0}, 0},
    {"uilabel_right_down", {0, 0.2f}, -90},
    {"uilabel_right_mid", {0, 0.5f}, -90},
    {"uilabel_right_up", {0, 0.8f}, -90},
    {"uilabel_down_right", {0.85f, 1}, 180},
    {"uilabel_down_mid", {0.5f, 1}, 180},
    {"uilabel_down_left", {0.15f, 1}, 180},
    {"uilabel_left_down", {1, 0.2f}, 90},
    {"uilabel_left_mid", {1, 0.5f}, 90},
    {"uilabel_left_up", {1, 0.8f}, 90},
    {"uilabel_up_right", {0.85f, 0}, 0},
    {"uilabel_up_mid", {0.5f, 0}, 0},
    {"uilabel_up_left", {0.15f, 0}, 0},
};
const LabelSide* SideOf(std::string_view type) {
    const auto* side = std::ranges::find(label_sides, type, &LabelSide::word);
    return side == std::end(label_sides) ? nullptr : side;
}

}  // namespace

bool ArrowLabel::Knows(std::string_view type) {
    return SideOf(type) != nullptr;
}

void ArrowLabel::Show(const ShowArrowVO& arrow, ScreenTarget target) {
    const LabelSide* side = SideOf(arrow.type);
    Object().SetActive(side != nullptr);
    if (!side) return;
    // It may lie over the very thing that is to be pressed.
    if (auto* window = Object().Get<engine::look::Panel>()) window->SetBlocksTouches(false);
    if (arrow_tip) {
        engine::Area& tip = *engine::Area::Of(arrow_tip->Object());
        tip.SetLayout({.anchor_min = side->edge, .anchor_max = side->edge, .size = tip.Size()});
        arrow_tip->Object().SetLocalRotation(engine::Quaternion::AngleAxis(side->degrees, {0, 0, 1}));
    }
    const auto offset = [&](int32_t place) { return static_cast<float>(ItemAt(arrow.offset, place)); };
    arrow_text->SetValue(tolvi::StringData::Instance().GetString(arrow.des));
    TargetFollower::On(engine::Ref<engine::Component>(this))
        ->Follow(std::move(target), {offset(0), offset(1)});
}

}  // namespace game
