#include "engine/ui/keyboard_focus.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <limits>

#include "engine/core/main_thread.h"
#include "engine/render/display.h"
#include "engine/scene/runtime.h"
#include "engine/ui/area.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/input_field.h"
#include "engine/ui/look.h"

namespace engine {

namespace {

Rect RectOf(const Control& control) {
    return Area::Of(control.Object())->ScreenRect();
}

void AddControls(const SceneObject& object, std::vector<Control*>& controls) {
    for (SceneObject* child : object.Children()) {
        if (!child->Active()) continue;
        auto* control = child->Get<Control>();
        if (control && control->Visible() && control->Interactable()) controls.push_back(control);
        AddControls(*child, controls);
    }
}

// Such a one is there to be pressed beside something else.
bool CoversScreen(const Control& control) {
    const Host& screen = Display::Current().Screen();
    const Rect area = RectOf(control);
    return area.width >= static_cast<float>(screen.Width()) * 0.9f &&
           area.height >= static_cast<float>(screen.Height()) * 0.9f;
}

// Null without one in front.
Button* Cover() {
    const std::vector<SceneObject*> hits = Pointer::HitsAt({1, 1});
    auto* button = hits.empty() ? nullptr : hits.front()->Get<Button>();
    return button && CoversScreen(*button) ? button : nullptr;
}

// Null on what is always there.
const AnsweredByKeys* ScreenOf(const Control& control) {
    return control.Object().GetAbove<AnsweredByKeys>();
}

bool CanBeTouched(const Control& control) {
    const Rect area = RectOf(control);
    const auto* button = dynamic_cast<const Button*>(&control);
    // What closes a list lies all around it, and so below it.
    const bool is_around = button && button->Closes() && button->CurrentStyle() == Button::Style::Unseen;
    return Pointer::HitOf(control.Object(), is_around ? area.Min() + Vec2{1, 1} : area.Center()) != nullptr;
}

std::vector<Control*> FromBackToFront() {
    std::vector<Control*> controls;
    for (const Canvas* canvas : Canvas::All()) AddControls(canvas->Object(), controls);
    std::erase_if(controls,
                  [](const Control* control) { return CoversScreen(*control) || !CanBeTouched(*control); });
    return controls;
}

void SortAsRead(std::vector<Control*>& controls) {
    std::stable_sort(controls.begin(), controls.end(), [](const Control* a, const Control* b) {
        const Vec2 first = RectOf(*a).Center();
        const Vec2 second = RectOf(*b).Center();
        return first.y != second.y ? first.y > second.y : first.x < second.x;
    });
}

void Click(const Control& control) {
    Pointer::Send(control.Object(), {.step = PointerStep::Click, .position = RectOf(control).Center()});
}

Vec2 WayOf(Key key) {
    switch (key) {
        case Key::Left:
            return {-1, 0};
        case Key::Right:
            return {1, 0};
        case Key::Up:
            return {0, 1};
        case Key::Down:
            return {0, -1};
        default:
            return {};
    }
}

}  // namespace

void KeyboardFocus::OnCreate() {
    Runtime::Current().Plug(Phase::Pointer, Bind<&KeyboardFocus::Follow>(this));
    if (!Display::Exists()) return;
    Display::Current().AddOverlay(std::numeric_limits<int>::max(), Bind<&KeyboardFocus::Draw>(this));
}

void KeyboardFocus::Focus(Control& control) {
    auto* field = dynamic_cast<InputField*>(&control);
    // A field takes over from the one before: between them, the window would throw letters away.
    if (&control != focused_.Get() && !field) Drop();
    focused_ = control;
    place_ = RectOf(control).Center();
    has_place_ = true;
    // In the next frame, so that it doesn't take this key for its own.
    if (field) {
        MainThread::Post([field = Ref(field)] {
            if (field) field->Focus();
        });
    }
}

void KeyboardFocus::Drop() {
    if (auto* field = dynamic_cast<InputField*>(focused_.Get())) field->Unfocus();
    focused_ = nullptr;
}

void KeyboardFocus::Follow() {
    if (!Display::Exists()) return;
    const Input& input = Display::Current().CurrentInput();
    if (input.pressed) focused_ = nullptr;
    if (focused_ && (!focused_->Visible() || !focused_->Interactable())) Drop();
    if (focused_) place_ = RectOf(*focused_).Center();
    for (const KeyPress& press : input.keys) PressKey(press);
}

void KeyboardFocus::PressKey(const KeyPress& press) {
    const InputField* field = InputField::Typing();
    if (press.control || (field && field->Composing())) return;
    const bool is_his = field && (field->IsUsed() || field == focused_.Get());
    if (press.key == Key::Escape && !is_his) field = nullptr;  // he means the window that has opened with it
    if (press.key == Key::Tab) return Step(press.shift);
    if (field) {
        // All other keys belong to the text.
        if (press.key == Key::Enter && !press.repeated) LeaveField(*field);
        return;
    }
    if (press.key == Key::Escape) {
        if (!Escape()) unused.Raise(press);
        return;
    }
    if (press.key == Key::Enter && press.repeated) return;  // it was meant for what was there before
    if (press.key == Key::Enter && !focused_) return PressGold();
    const Vec2 way = WayOf(press.key);
    if (!focused_ && way != Vec2()) return Step(false);  // there is no way yet, only a beginning
    if (focused_ && (press.key == Key::Enter || press.key == Key::Space)) return Use();
    if (way == Vec2()) return unused.Raise(press);
    auto* slider = dynamic_cast<Slider*>(focused_.Get());
    if (slider && way.x != 0) return slider->Nudge(way.x);
    Move(way);
}

std::vector<Control*> KeyboardFocus::Reachable() const {
    std::vector<Control*> controls = FromBackToFront();
    SortAsRead(controls);
    return controls;
}

void KeyboardFocus::Step(bool back) {
    const std::vector<Control*> controls = Reachable();
    if (controls.empty()) return;
    // The player may have begun to type after a press.
    const auto typing = std::find_if(controls.begin(), controls.end(), [](Control* control) {
        const auto* field = dynamic_cast<InputField*>(control);
        return field && field->Focused();
    });
    if (typing != controls.end()) focused_ = *typing;
    const auto count = static_cast<int>(controls.size());
    int next = back ? count - 1 : 0;
    const auto now = std::find(controls.begin(), controls.end(), focused_.Get());
    if (now != controls.end()) {
        const auto is_field = [](Control* control) { return dynamic_cast<InputField*>(control) != nullptr; };
        const auto ahead = std::find_if(now + 1, controls.end(), is_field);
        const auto behind = std::find_if(std::make_reverse_iterator(now), controls.rend(), is_field);
        next = (static_cast<int>(now - controls.begin()) + (back ? count - 1 : 1)) % count;
        // Who types goes on typing, whatever stands beside the field.
        if (is_field(*now) && !back && ahead != controls.end())
            next = static_cast<int>(ahead - controls.begin());
        if (is_field(*now) && back && behind != controls.rend())
            next = static_cast<int>(behind.base() - controls.begin()) - 1;
    } else if (has_place_) {
        // What had the ring is gone: its neighbour is next.
        const auto nearest = std::min_element(controls.begin(), controls.end(), [&](auto* a, auto* b) {
            return Distance(RectOf(*a).Center(), place_) < Distance(RectOf(*b).Center(), place_);
        });
        next = static_cast<int>(nearest - controls.begin());
    }
    Focus(*controls[static_cast<size_t>(next)]);
}

bool KeyboardFocus::Move(Vec2 way) {
    Control* best = nullptr;
    float least = std::numeric_limits<float>::infinity();
    for (Control* control : Reachable()) {
        const Vec2 path = RectOf(*control).Center() - place_;
        const float along = path.x * way.x + path.y * way.y;
        const float aside = std::abs(path.x * way.y) + std::abs(path.y * way.x);
        if (control == focused_.Get() || along < 4 || along + 2 * aside >= least) continue;
        least = along + 2 * aside;
        best = control;
    }
    if (best) Focus(*best);
    return best != nullptr;
}

void KeyboardFocus::Use() {
    if (dynamic_cast<InputField*>(focused_.Get())) return Focus(*focused_);
    Click(*focused_);
}

// The field itself ends with this key.
void KeyboardFocus::LeaveField(const InputField& field) {
    if (const auto* own = field.Object().Get<EnterPresses>()) {
        if (own->button && own->button->Visible() && own->button->Interactable()) Click(*own->button);
        return;
    }
    if (!ScreenOf(field)) return;
    const std::vector<Control*> controls = Reachable();
    const auto here = std::find(controls.begin(), controls.end(), &field);
    const auto next = std::find_if(here == controls.end() ? here : here + 1, controls.end(),
                                   [](Control* control) { return dynamic_cast<InputField*>(control); });
    if (next != controls.end()) {
        Focus(**next);
    } else {
        Drop();
        PressGold();
    }
}

void KeyboardFocus::PressGold() const {
    std::vector<Control*> controls = Reachable();
    if (const Button* cover = controls.empty() ? Cover() : nullptr) return Click(*cover);
    std::erase_if(controls, [](const Control* control) {
        const auto* button = dynamic_cast<const Button*>(control);
        return !button || button->CurrentStyle() != Button::Style::Main || !ScreenOf(*button);
    });
    // Among several only the player can choose.
    if (controls.size() == 1) Click(*controls[0]);
}

bool KeyboardFocus::Escape() {
    std::vector<Control*> ways_out = FromBackToFront();
    std::erase_if(ways_out, [](const Control* control) {
        const auto* button = dynamic_cast<const Button*>(control);
        return !button || !button->Closes() || !ScreenOf(*button);
    });
    // Of panels side by side the one in front closes, and what has opened on a screen before that.
    const AnsweredByKeys* front = nullptr;
    const auto compare = [&](const AnsweredByKeys* screen) {
        if (!front || !screen || !front->Object().IsBelow(screen->Object())) front = screen;
    };
    for (const Control* control : ways_out) compare(ScreenOf(*control));
    if (const Button* cover = Cover()) {
        compare(ScreenOf(*cover));
        if (front == ScreenOf(*cover)) {
            Click(*cover);
            return true;
        }
    }
    Drop();
    if (ways_out.empty()) return false;
    std::erase_if(ways_out, [&](const Control* control) { return ScreenOf(*control) != front; });
    SortAsRead(ways_out);
    Click(*ways_out.front());
    return true;
}

void KeyboardFocus::Draw(Painter& painter) {
    if (!focused_ || !focused_->Visible()) return;
    const Canvas* canvas = focused_->Object().GetAbove<Canvas>();
    const float scale = canvas ? canvas->Scale() : 1;
    const float room = std::round(4 * scale);
    const Rect area = RectOf(*focused_).Grown(room);
    if (std::exchange(ring_size_, area.Size()) != area.Size()) {
        ring_.Clear();
        const Color clear = look::gold.WithAlpha(0);
        ring_.Box({0, 0, std::round(area.width), std::round(area.height)},
                  {clear, clear, 12 * scale, look::gold, std::max(2.0f, std::round(2 * scale))});
    }
    painter.Draw(ring_, {.offset = area.Min()});
}

}  // namespace engine
