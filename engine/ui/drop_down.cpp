#include "engine/ui/drop_down.h"

#include <algorithm>
#include <utility>

#include "engine/scene/scene_object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/look.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/widget.h"

namespace engine {

namespace {

constexpr float row_height = 44;
constexpr float padding = 6;
constexpr int most_rows = 6;  // without scrolling

}  // namespace

int DropDown::Allowed(int value) const {
    return std::clamp(value, 0, std::max(0, static_cast<int>(options_.size()) - 1));
}

void DropDown::SetValue(int value) {
    const int before = value_;
    SetValueSilently(value);
    if (value_ != before) changed.Raise(value_);
}

void DropDown::SetValueSilently(int value) {
    const int allowed = Allowed(value);
    if (std::exchange(value_, allowed) != allowed) Repaint();
}

void DropDown::SetOptions(std::vector<std::string> options) {
    Close();
    options_ = std::move(options);
    value_ = Allowed(value_);
    Repaint();
}

const std::string& DropDown::Caption() const {
    static const std::string none;
    return options_.empty() ? none : options_[static_cast<size_t>(value_)];
}

void DropDown::OnCreate() {
    Control::OnCreate();
    list_ = nullptr;  // of the one it was copied from
}

void DropDown::OnHide() {
    Close();
    Control::OnHide();
}

void DropDown::Close() {
    if (SceneObject* list = std::exchange(list_, nullptr).Get()) list->Destroy();
}

void DropDown::Open() {
    Canvas* canvas = Object().GetAbove<Canvas>();
    if (IsOpen() || !canvas || options_.empty()) return;

    // A press beside the list closes it.
    Button& cover =
        AddWidget<Button>(canvas->Object(), "options", AreaLayout::Fill(), "", Button::Style::Unseen);
    cover.clicked.Add(Bind<&DropDown::Close>(this));
    list_ = cover.Object();

    const Rect own = Area::Of(Object())->ScreenRect();
    const float points = 1 / canvas->Scale();
    const int rows = static_cast<int>(options_.size());
    const float height = static_cast<float>(std::min(rows, most_rows)) * row_height + 2 * padding;
    // Below the control, or above it where there is no room.
    const float below = own.y * points - 4 - height;
    const float y = below >= 0 ? below : own.Max().y * points + 4;
    const AreaLayout place = {.anchor_min = {0, 0},
                              .anchor_max = {0, 0},
                              .pivot = {0, 0},
                              .position = {own.x * points, y},
                              .size = {own.width * points, height}};
    SceneObject& panel = AddWidget<look::Panel>(*list_, "panel", place).Object();
    ScrollView& view =
        AddWidget<ScrollView>(panel, "view", AreaLayout::Fill(padding, padding, padding, padding));
    const AreaLayout whole = AreaLayout::At(0, 0, own.width * points - 2 * padding, row_height);
    Stack& stack = AddWidget<Stack>(view.Object(), "rows", whole);
    stack.spacing = 0;
    stack.stretch = true;
    Area::Of(stack.Object())->SetFit(Area::Fit::Height);
    for (int i = 0; i < rows; ++i) {
        const auto style = i == value_ ? Button::Style::Chosen : Button::Style::Row;
        Button& row = AddWidget<Button>(stack.Object(), options_[static_cast<size_t>(i)], whole,
                                        options_[static_cast<size_t>(i)], style);
        row.clicked.Add([self = Ref<DropDown>(this), i] {
            if (!self) return;
            self->Close();
            self->SetValue(i);
        });
    }
    view.SetOffset({0, static_cast<float>(value_ - most_rows / 2) * row_height});
}

void DropDown::Paint(const Sheet& sheet) {
    const Color border = Hovered() || IsOpen() ? look::gold : look::line;
    const Color color = Interactable() ? look::text : look::note;
    sheet.list.Box(sheet.area, {look::field, look::field, sheet.Size(10), border, sheet.Line(1)});
    const float margin = std::round(sheet.Size(14));
    const float arrow = std::round(sheet.Size(16));
    const Rect room = {margin, 0, sheet.area.width - 3 * margin - arrow, sheet.area.height};
    sheet.list.Text(Caption(), room, {.size = sheet.Size(look::body_size), .color = color});
    sheet.list.Icon(
        "plain-arrow",
        {sheet.area.width - margin - arrow, std::round((sheet.area.height - arrow) / 2), arrow, arrow},
        look::note);
}

template const ComponentType& ComponentType::Of<DropDown>();

}  // namespace engine
