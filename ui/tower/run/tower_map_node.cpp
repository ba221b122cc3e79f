#include "ui/tower/run/tower_map_node.h"

#include <algorithm>
#include <cmath>

#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "config/managers/levels/tower_config_manager.h"
#include "engine/scene/runtime.h"
#include "engine/ui/look.h"
#include "ui/base/ui_utils.h"
#include "ui/tower/run/tower_map_ui.h"
#include "ui/tower/tower_ui_events.h"

namespace game {

FIELDS(TowerTeammateItem, icon_item, chapter_text);
FIELDS(TowerMapNodeItem, lines, Hidden(next_step_gob), sign, Hidden(choose_gob), lock_icon, icon, unknown_gob,
       Hidden(choose_step_gob), name_text, Hidden(teammate_item), Hidden(teammate_arrow_gob), choose_button,
       mapUI);
FIELDS(TowerMapFloorItem, node_template, mapUI);

using engine::BoxStyle;
using engine::Color;
using engine::Rect;
using engine::Sheet;
using engine::Vec2;
namespace look = engine::look;

namespace {

// Sizes in points.
constexpr float place_width = 112;  // between two places of a floor that differ by 1
constexpr float floor_height = 116;
constexpr Vec2 node_size = {136, 116};
constexpr float sign_y = 38;  // its middle, measured from the top of the node
constexpr float sign_radius = 31;

constexpr int32_t boss = static_cast<int32_t>(TowerLevelType::battle_hard);

}  // namespace

// ---- the sign

void TowerNodeSign::Show(State state, bool is_boss) {
    if (std::exchange(state_, state) == state && is_boss_ == is_boss) return;
    is_boss_ = is_boss;
    Repaint();
}

void TowerNodeSign::Paint(const Sheet& sheet) {
    struct Look {
        Color top, bottom, border;
    };
    static constexpr Look looks[] = {
        {engine::Hex(0x1b3150), engine::Hex(0x132640), engine::Hex(0x3d5f8a)},  // later
        {engine::Hex(0xf9c65a), engine::Hex(0xd98e2c), engine::Hex(0xfff3d6)},  // next
        {engine::Hex(0xf9c65a), engine::Hex(0xd98e2c), engine::Hex(0xffffff)},  // where the player stands
        {engine::Hex(0x3c8f61), engine::Hex(0x2a6b47), engine::Hex(0x8fe3b0)},  // passed
        {engine::Hex(0x131d2c), engine::Hex(0x0f1826), engine::Hex(0x2a3c55)},  // missed
    };
    const Look& colors = looks[static_cast<size_t>(state_)];
    const float radius = sheet.Size(is_boss_ ? 31 : 27);
    const Vec2 middle = sheet.area.Center();
    const Rect disc = {middle.x - radius, middle.y - radius, 2 * radius, 2 * radius};
    const bool glows = state_ == State::Next || state_ == State::Here;
    sheet.list.Shadow(disc, radius,
                      {.offset = {0, glows ? 0 : -sheet.Size(3)},
                       .blur = sheet.Size(glows ? 16 : 8),
                       .color = glows ? Color{1, 0.78f, 0.3f, 0.6f} : Color{0, 0, 0, 0.5f}});
    sheet.list.Box(disc, {colors.top, colors.bottom, radius, is_boss_ && !glows ? look::bad : colors.border,
                          sheet.Line(2.5f)});
}

// ---- the lines

void TowerPathLine::Lead(int32_t places) {
    places_ = places;
    const float way = static_cast<float>(std::abs(places)) * place_width;
    const float middle = node_size.x / 2;
    const float left = places < 0 ? middle - way : middle;
    engine::Area::Of(Object())->SetLayout(
        engine::AreaLayout::At(left - 6, sign_y - floor_height - 6, way + 12, floor_height + 12));
    SetBlocksTouches(false);
    Repaint();
}

void TowerPathLine::SetLook(const Color& color, bool is_walked) {
    if (color_ == color && is_walked_ == is_walked) return;
    color_ = color;
    is_walked_ = is_walked;
    Repaint();
}

void TowerPathLine::Run() {
    shown_ = 0;
    Repaint();
}

void TowerPathLine::OnStep() {
    constexpr float seconds = 0.6f;
    if (shown_ >= 1) return;
    shown_ = std::min(1.0f, shown_ + static_cast<float>(engine::Runtime::Current().Clock().delta) / seconds);
    Repaint();
}

// Draws dots along the way. They are closer to each other where the player has walked.
void TowerPathLine::Paint(const Sheet& sheet) {
    const float edge = sheet.Size(6);
    const Rect& area = sheet.area;
    const Vec2 low = {places_ < 0 ? area.x + area.width - edge : area.x + edge, area.y + edge};
    const Vec2 high = {places_ < 0 ? area.x + edge : area.x + area.width - edge, area.y + area.height - edge};
    const Vec2 way = high - low;
    const float length = std::sqrt(way.x * way.x + way.y * way.y);
    const float gap = sheet.Size(is_walked_ ? 2 : 11);
    const float radius = sheet.Size(is_walked_ ? 3.2f : 2.4f);
    // A line straight up ends below the name of the upper node.
    constexpr float name_height = 26;
    const float start = sheet.Size(sign_radius + 5),
                end = length - sheet.Size(sign_radius + 5 + (places_ == 0 ? name_height : 0));
    const auto dots = [&](float size, const Color& color) {
        for (float at = start; at <= start + (end - start) * shown_; at += gap) {
            const Vec2 place = low + way * (at / length);
            sheet.list.Box({place.x - size, place.y - size, 2 * size, 2 * size}, color, size);
        }
    };
    if (is_walked_) dots(radius + sheet.Size(2), {0.05f, 0.07f, 0.12f, color_.a * 0.8f});
    dots(radius, color_);
}

// ---- a teammate

void TowerTeammateItem::SetData() {
    icon_item->SetIcon(Store().teammate_image);
    chapter_text->SetValue(
        TextOf("SYSTEM_TIPS_811", {std::to_string(Store().teammateInfo.teammate_chapter)}));
}

// ---- a node

void TowerMapNodeItem::OnShow() {
    TowerScreen::OnShow();
    Listen(choose_button, Bind<&TowerMapNodeItem::Choose>(this));
    Listen(EVENT_DEFINE::TOWER_UPDATE_MAP_NODE, Bind<&TowerMapNodeItem::UpdateInfo>(this));
    Listen(EVENT_DEFINE::TOWER_UPDATE_TEAMMATE, Bind<&TowerMapNodeItem::ShowTeammate>(this));
    Listen(EVENT_DEFINE::TOWER_CHOOSE_MAP_NODE, Bind<&TowerMapNodeItem::ShowChosen>(this));
}

void TowerMapNodeItem::SetData(const NodeInfo& info) {
    constexpr int32_t places[] = {0, -1, 1, -2, 2};  // of the slots
    info_ = info;
    for (size_t slot = 0; slot < lines.size(); ++slot) {
        lines[slot]->Lead(places[slot]);
        lines[slot].SetActive(false);
    }
    const float middle = engine::Area::Of(*Object().Parent())->Size().x / 2;
    const float x = middle - static_cast<float>(info.line_pos) * place_width - node_size.x / 2;
    engine::Area::Of(Object())->SetLayout(engine::AreaLayout::At(x, 0, node_size.x, node_size.y));
    is_no_pass_ = false;
    UpdateInfo();
}

bool TowerMapNodeItem::WasChosen() const {
    const std::vector<int32_t>& history = Climb().GetStepChooseHistory(mapUI->ShownChapter());
    return std::find(history.begin(), history.end(), info_.id) != history.end();
}

void TowerMapNodeItem::UpdateInfo() {
    const int32_t level = mapUI->ShownLevel();
    const std::vector<int32_t>& history = Climb().GetStepChooseHistory(mapUI->ShownChapter());
    const int32_t last = history.empty() ? -1 : history.back();
    const bool passed = Climb().current_event.passed;
    const int32_t* type = Climb().GetAllStepEvent(mapUI->ShownChapter()).Find(info_.id);
    const TowerLevelTypeConfigVO* row =
        type ? TowerConfigManager::Instance().GetLevelTypeConfigVO(*type) : nullptr;

    is_can_choose_ = false;
    is_path_ = false;
    node_type_ = row ? *type : 0;
    icon.SetActive(row != nullptr);
    lock_icon.SetActive(false);
    unknown_gob.SetActive(!row);
    name_text->SetValue(TextOf(row ? std::string_view(row->name) : "TOWER_TIP_3"));
    if (row) {
        ShowSign(icon, row->icon);
        ShowSign(lock_icon, row->icon);
        // Only nodes of the next floor can be chosen, though more floors may be visible.
        is_can_choose_ = passed || level == 0 ? info_.floor == level + 1 : info_.id == last;
    }
    is_no_pass_ = level >= 1 && info_.floor <= level && !WasChosen();
    choose_step_gob.SetActive(WasChosen() && (info_.id != last || passed));
    ShowState();
    ShowTeammate();
    ShowChosen();
}

void TowerMapNodeItem::SetCanChoose(bool can_choose) {
    is_can_choose_ = can_choose;
    ShowState();
}

void TowerMapNodeItem::ShowState() {
    using State = TowerNodeSign::State;
    const bool is_passed = choose_step_gob.Active();
    next_step_gob.SetActive(is_can_choose_);
    sign->Show(is_passed        ? State::Passed
               : is_can_choose_ ? (WasChosen() ? State::Here : State::Next)
               : is_no_pass_    ? State::Missed
                                : State::Later,
               node_type_ == boss);
    icon->SetTint(is_passed        ? Color{1, 1, 1, 0.25f}
                  : is_can_choose_ ? look::text_on_gold
                  : is_no_pass_    ? Color{0.5f, 0.6f, 0.7f, 0.4f}
                                   : engine::Hex(0xa9bdd6));
    name_text->SetColor(is_can_choose_ ? look::text : look::note);
}

void TowerMapNodeItem::ShowTeammate() {
    const S2C_TowerTeammateProgressSync& mate = Store().teammateInfo;
    const bool is_here = Climb().is_team && mate.teammate_chapter == mapUI->ShownChapter() &&
                         mate.teammate_choose_id == info_.id;
    teammate_item.SetActive(is_here);
    teammate_arrow_gob.SetActive(is_here && !next_step_gob.Active());
    if (is_here) teammate_item->SetData();
}

void TowerMapNodeItem::ShowChosen() {
    choose_gob.SetActive(mapUI->GetChooseId() == info_.id);
}

void TowerMapNodeItem::Choose() {
    if (is_can_choose_) mapUI->ChooseNode(info_.id);
}

void TowerMapNodeItem::SetLineState(int32_t slot, int32_t type, bool is_chosen, bool is_missed) {
    const float alpha = is_missed && !is_chosen ? 100.0f / 255 : 1;
    lines[static_cast<size_t>(slot)]->SetLook(
        QualityColors::GetTowerLineColorByType(is_chosen ? type : 0, alpha), is_chosen);
}

void TowerMapNodeItem::ShowNextLineEffect(int32_t slot, int32_t type, bool is_selectable) {
    if (!is_selectable) return;
    SetLineState(slot, type, true, false);
    lines[static_cast<size_t>(slot)]->Run();
}

void TowerMapNodeItem::ShowNextNodeEffect(float delay) {
    CallLater(delay, [this, was_chosen = WasChosen()] { Reveal(was_chosen); });
}

void TowerMapNodeItem::Reveal(bool was_chosen) {
    if (node_type_ == 0) return;
    const bool is_open = is_can_choose_ || was_chosen;
    lock_icon.SetActive(!is_open);
    icon.SetActive(is_open);
    lock_icon->SetTint(engine::Hex(0xa9bdd6));
}

// ---- a floor

int32_t TowerMapFloorItem::GetLinePos(size_t count, size_t index) {
    constexpr int32_t places[3][3] = {{0}, {1, -1}, {2, 0, -2}};
    return count >= 1 && count <= 3 && index < count ? places[count - 1][index] : 0;
}

int32_t TowerMapFloorItem::GetLineIndex(int32_t difference) {
    constexpr int32_t slots[] = {3, 1, 0, 2, 4};
    return difference >= -2 && difference <= 2 ? slots[difference + 2] : -1;
}

// A floor has room for three nodes; further ones are left out.
void TowerMapFloorItem::SetData(const std::vector<NodeInfo>& nodes) {
    std::vector<NodeInfo> placed(nodes.begin(),
                                 nodes.begin() + static_cast<long>(std::min<size_t>(nodes.size(), 3)));
    for (size_t i = 0; i < placed.size(); ++i) placed[i].line_pos = GetLinePos(placed.size(), i);
    item_list_.Show(node_template, placed, &TowerMapNodeItem::SetData);
}

Widget<TowerMapNodeItem> TowerMapFloorItem::GetNodeItem(int32_t id) const {
    for (int i = 0; i < item_list_.Count(); ++i) {
        if (item_list_[i]->Info().id == id) return item_list_[i];
    }
    return {};
}

void TowerMapFloorItem::SetLine(bool is_animated) {
    for (int i = 0; i < item_list_.Count(); ++i) {
        TowerMapNodeItem& node = *item_list_[i];
        if (node.Info().floor == 1) node.ShowNextNodeEffect(0);
        for (const int32_t id : node.Info().next_ids) LinkTo(node, id, is_animated);
    }
}

void TowerMapFloorItem::LinkTo(TowerMapNodeItem& from, int32_t id, bool is_animated) {
    constexpr float line_runs = 1;  // seconds
    const Widget<TowerMapNodeItem> to = mapUI->GetMapNodeItem(id);
    if (!to) return;
    const std::vector<int32_t>& history = Climb().GetStepChooseHistory(mapUI->ShownChapter());
    const auto was_chosen = [&](int32_t node) {
        return std::find(history.begin(), history.end(), node) != history.end();
    };
    const bool is_from_chosen = was_chosen(from.Info().id);
    if (is_from_chosen) to->SetPath(true);
    if (mapUI->ShownLevel() == from.Info().floor && Climb().current_event.passed) {
        if (is_from_chosen && to->IsPath()) to->SetCanChoose(true);
        if (!is_from_chosen && !to->IsPath()) to->SetCanChoose(false);
    }
    const int32_t slot = GetLineIndex(from.Info().line_pos - to->Info().line_pos);
    if (slot >= 0) {
        from.lines[static_cast<size_t>(slot)].SetActive(true);
        const bool is_walked = is_from_chosen && was_chosen(id);
        const bool is_open = is_from_chosen && to->IsCanChoose();
        from.SetLineState(slot, to->NodeType(), is_walked || (is_open && !is_animated), to->IsNoPass());
        if (is_animated && !from.IsNoPass()) from.ShowNextLineEffect(slot, to->NodeType(), is_open);
        if (from.IsNoPass()) from.SetLineState(slot, 0, false, true);
    }
    to->ShowNextNodeEffect(is_animated ? line_runs : 0);
}

}  // namespace game
