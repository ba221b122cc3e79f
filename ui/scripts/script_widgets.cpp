#include "ui/scripts/script_widgets.h"

#include <algorithm>
#include <functional>
#include <string>

#include "engine/script/script_object.h"
#include "engine/templates/painted_picture.h"
#include "engine/templates/picture_loader.h"
#include "engine/ui/control.h"
#include "engine/ui/input_field.h"
#include "engine/ui/picture.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "ui/base/add_on.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/scripts/script_view.h"
#include "ui/scripts/yvk_price_item.h"
#include "ui/scripts/yvk_simple_page_view.h"
#include "ui/scripts/zq_code_builder.h"

namespace game {

namespace {

using engine::Bound;
using engine::Component;
using engine::InputField;
using engine::PaintedPicture;
using engine::ScrollView;
using engine::Slider;
using engine::Vec2;
using engine::Vec3;
using Function = std::shared_ptr<engine::ScriptReference>;

template <class T>
class Held final : public ScriptWidget {
  public:
    engine::FieldPlace AsField() override { return widget_; }
    void Push(lua_State* state) const override { engine::Passed<T*>::Push(state, widget_.Get()); }

  private:
    Widget<T> widget_;
};

struct WidgetRow {
    std::string_view name;
    const engine::WidgetClass& (*about)();
    std::unique_ptr<ScriptWidget> (*make)();
};
template <class T>
constexpr WidgetRow RowOf(std::string_view name) {
    return {name, &engine::WidgetClass::Of<T>,
            []() -> std::unique_ptr<ScriptWidget> { return std::make_unique<Held<T>>(); }};
}
constexpr WidgetRow widgets[] = {
    RowOf<SceneObject>("SceneObject"),
    RowOf<Text>("Text"),
    RowOf<Picture>("Picture"),
    RowOf<Button>("Button"),
    RowOf<Toggle>("Toggle"),
    RowOf<Slider>("Slider"),
    RowOf<ProgressBar>("ProgressBar"),
    RowOf<InputField>("InputField"),
    RowOf<ScrollView>("ScrollView"),
    RowOf<YVKPriceItem>("YVKPriceItem"),
    RowOf<YVKSimplePageView>("YVKSimplePageView"),
    RowOf<ZQCodeBuilderComponent>("ZQCodeBuilderComponent"),
    RowOf<ZQCodeBuilderList>("ZQCodeBuilderList"),
};
const WidgetRow* FindRow(std::string_view name) {
    const auto* const row = std::ranges::find(widgets, name, &WidgetRow::name);
    return row == std::end(widgets) ? nullptr : row;
}

// ---- what happens to them. Rows are used again, so each has one listener, the latest.

class ScriptListener final : public AddOn<ScriptListener> {
  public:
    void Replace(std::function<void()> forget) {
        if (forget_) forget_();
        forget_ = std::move(forget);
    }

  private:
    std::function<void()> forget_;
};

void ListenToButton(Button& button, const Function& function, const Callback<void()>& handler) {
    ScriptView::Guard(button.Object(), function);
    ScriptListener::On(engine::Ref<Component>(button))->Replace([button = engine::Ref(button), handler] {
        BasicUIScreen::ButtonOnClickRemoveListener(button, handler);
    });
    BasicUIScreen::ButtonOnClickAddListener(button, handler);
}
template <class Control, class... Values>
void ListenToChanges(Control& control, const Function& function, const Callback<void(Values...)>& handler) {
    ScriptView::Guard(control.Object(), function);
    ScriptListener::On(engine::Ref<Component>(control))
        ->Replace([widget = Widget<Control>(control), handler] { widget->changed.Remove(handler); });
    control.changed.Add(handler);
}

// Lets a script listen to a control: reads the function as a Function, to guard it, and as the Handler that
// calls it.
template <auto listen, class Control, class Handler>
int Listen(lua_State* state) {
    return engine::Sandbox::CallNative(state, [](lua_State* called) {
        auto& control = engine::Passed<Control>::Read(called, 1);
        const Function function = engine::script::ReadFunction(called, 2);
        if (!function) engine::Throw(engine::ErrorKind::NullReference, "nobody listens");
        listen(control, function, engine::Passed<Handler>::Read(called, 2));
        return 0;
    });
}

// ---- methods that take other things here

void SetComponentActive(Component& component, bool active) {
    component.Object().SetActive(active);
}
SceneObject& ObjectOf(Component& component) {
    return component.Object();
}
SceneObject* FindBelow(SceneObject& object, const std::string& path) {
    return object.Find(path);
}

// Counts the objects that scripts have made, as these use the memory of the game and so need a limit.
struct MadeByScripts final : Component {
    MadeByScripts() { ++living; }
    MadeByScripts(const MadeByScripts& other) : Component(other) { ++living; }
    ~MadeByScripts() override { --living; }
    static inline int living = 0;
};
// Limits the depth of objects: functions that go through a scene call themselves for each level.
void CheckDepth(const SceneObject* parent) {
    constexpr int deepest = 100;
    int depth = 0;
    for (; parent; parent = parent->Parent()) {
        if (++depth > deepest) engine::Throw(engine::ErrorKind::Overflow, "objects are nested too deep");
    }
}
SceneObject& MakeObject(const std::string& name, SceneObject* parent) {
    constexpr int most = 10'000;
    if (MadeByScripts::living >= most)
        engine::Throw(engine::ErrorKind::Overflow, "scripts have made too many objects");
    CheckDepth(parent);
    SceneObject& object = parent ? SceneObject::Make(name, *parent) : SceneObject::Make(name);
    object.Add<MadeByScripts>();
    return object;
}
void SetParent(SceneObject& object, SceneObject* parent) {
    CheckDepth(parent);
    object.SetParent(parent);
}
void SetIcon(Picture& picture, const std::string& name) {
    picture.SetSprite({.name = name});
}
void ShowPicture(Picture& picture, const std::string& address) {
    engine::ShowAsset(engine::Ref(picture), address);
}
void ShowPainting(SceneObject& place, const std::string& address) {
    constexpr float radius = 12;
    PaintedPicture& painting = PaintedPicture::On(place, PaintedPicture::Style::Card);
    painting.SetRadius(radius);
    painting.SetAddress(address);
}

void HearPageChange(YVKSimplePageView& pages, const Callback<void(int32_t)>& call) {
    pages.OnPageChange = call;
}

constexpr engine::ScriptOffer widget_functions[] = {
    {"SceneObject", "Make", Bound<&MakeObject>},
    {"SceneObject", "Name", Bound<&SceneObject::Name>},
    {"SceneObject", "Find", Bound<&FindBelow>},
    {"SceneObject", "Parent", Bound<&SceneObject::Parent>},
    {"SceneObject", "SetParent", Bound<&SetParent>},
    {"SceneObject", "SetActive", Bound<&SceneObject::SetActive>},
    {"SceneObject", "Active", Bound<&SceneObject::Active>},
    {"SceneObject", "Visible", Bound<&SceneObject::Visible>},
    {"SceneObject", "Destroy", Bound<&SceneObject::Destroy>},
    {"SceneObject", "Position", Bound<&SceneObject::Position>},
    {"SceneObject", "SetPosition", Bound<&SceneObject::SetPosition>},
    {"SceneObject", "LocalPosition", Bound<&SceneObject::LocalPosition>},
    {"SceneObject", "SetLocalPosition", Bound<&SceneObject::SetLocalPosition>},
    {"SceneObject", "LocalRotation", Bound<&SceneObject::LocalRotation>},
    {"SceneObject", "SetLocalRotation", Bound<&SceneObject::SetLocalRotation>},
    {"SceneObject", "SetLocalScale", Bound<&SceneObject::SetLocalScale>},
    {"SceneObject", "ShowPainting", Bound<&ShowPainting>},
    {"Component", "Object", Bound<&ObjectOf>},
    {"Component", "SetActive", Bound<&SetComponentActive>},
    {"Component", "SetEnabled", Bound<&Component::SetEnabled>},
    {"Text", "Value", Bound<&Text::Value>},
    {"Text", "SetValue", Bound<&Text::SetValue>},
    {"Picture", "SetIcon", Bound<&SetIcon>},
    {"Picture", "Show", Bound<&ShowPicture>},
    {"Button", "SetLabel", Bound<&Button::SetLabel>},
    {"Button", "SetIcon", Bound<&Button::SetIcon>},
    {"Button", "SetInteractable", Bound<&engine::Control::SetInteractable>},
    {"Button", "Listen", Listen<&ListenToButton, Button, Callback<void()>>},
    {"Toggle", "On", Bound<&Toggle::On>},
    {"Toggle", "SetOn", Bound<&Toggle::SetOn>},
    {"Toggle", "Listen", Listen<&ListenToChanges<Toggle, bool>, Toggle, Callback<void(bool)>>},
    {"Slider", "Value", Bound<&Slider::Value>},
    {"Slider", "SetValue", Bound<&Slider::SetValue>},
    {"Slider", "SetRange", Bound<&Slider::SetRange>},
    {"Slider", "Listen", Listen<&ListenToChanges<Slider, float>, Slider, Callback<void(float)>>},
    {"ProgressBar", "SetValue", Bound<&ProgressBar::SetValue>},
    {"InputField", "Value", Bound<&InputField::Value>},
    {"InputField", "SetValue", Bound<&InputField::SetValue>},
    {"InputField", "Listen",
     Listen<&ListenToChanges<InputField, const std::string&>, InputField,
            Callback<void(const std::string&)>>},
    {"ScrollView", "SetOffset", Bound<&ScrollView::SetOffset>},
    {"YVKPriceItem", "InitData", Bound<&YVKPriceItem::InitData>},
    {"YVKSimplePageView", "NextPage", Bound<&YVKSimplePageView::NextPage>},
    {"YVKSimplePageView", "PrevPage", Bound<&YVKSimplePageView::PrevPage>},
    {"YVKSimplePageView", "SetMaxIndex", Bound<&YVKSimplePageView::SetMaxIndex>},
    {"YVKSimplePageView", "SetCurIndex", Bound<&YVKSimplePageView::SetCurIndex>},
    {"YVKSimplePageView", "CurIndex", Bound<&YVKSimplePageView::CurIndex>},
    {"YVKSimplePageView", "OnPageChange", Bound<&HearPageChange>},
    {"YVKSimplePageView", "ResetPosition", Bound<&YVKSimplePageView::ResetPosition>},
};

}  // namespace

const engine::WidgetClass* ScriptWidgets::Find(std::string_view name) {
    const WidgetRow* const row = FindRow(name);
    return row ? &row->about() : nullptr;
}

std::unique_ptr<ScriptWidget> ScriptWidgets::Make(std::string_view name) {
    const WidgetRow* const row = FindRow(name);
    return row ? row->make() : nullptr;
}

const std::span<const engine::ScriptOffer> widget_offers = widget_functions;

}  // namespace game
