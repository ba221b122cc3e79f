#include "ui/scripts/script_view.h"

#include <algorithm>
#include <utility>

#include "app/scripts/yvk_bridge_manager.h"
#include "app/states/current_state.h"
#include "app/states/state_events.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/script/script_object.h"
#include "engine/templates/form_layout.h"
#include "engine/templates/view_template.h"
#include "engine/ui/canvas.h"
#include "engine/ui/scroll_view.h"
#include "ui/canvases/main_scene_canvas_ui.h"

namespace game {

using engine::ScrollView;

namespace {

// All open pages, the latest last.
std::vector<engine::Ref<ScriptView>>& Pages() {
    static auto& pages = *new std::vector<engine::Ref<ScriptView>>;
    return pages;
}
std::string being_opened;

std::string_view LayoutOf(const std::string& name) {
    const engine::Bytes* const file = YVKBridgeManager::Instance().FileOfScripts(name + ".layout");
    return file ? engine::AsText(*file) : std::string_view();
}

// The object that holds the pages, among the other screens of the hall.
SceneObject& Root() {
    constexpr const char* name = "scriptUIRoot";
    if (engine::Canvas::All().empty())
        engine::Throw(engine::ErrorKind::InvalidOperation, "there is nothing to show a screen on");
    const MainSceneCanvasUI* const hall = MainSceneCanvasUI::Instance();
    SceneObject& canvas = hall ? hall->Object() : engine::Canvas::All().back()->Object();
    if (SceneObject* present = canvas.Find(name)) return *present;
    SceneObject& root = SceneObject::Make(name, canvas);
    root.Add<engine::Area>(engine::AreaLayout::Fill());
    return root;
}

}  // namespace

ScriptView::ScriptView(std::vector<Field> fields) : fields_(std::move(fields)), screen_(being_opened) {}

// Throws for a class that scripts can't use.
static std::vector<ScriptView::Field> MakeFields(const ScriptView::FieldNames& names) {
    std::vector<ScriptView::Field> fields;
    for (const std::string& name : names) {
        const size_t blank = std::min(name.find(' '), name.size());
        std::unique_ptr<ScriptWidget> widget =
            ScriptWidgets::Make(std::string_view(name).substr(std::min(blank + 1, name.size())));
        if (!widget)
            engine::Throw(engine::ErrorKind::Argument, engine::Concat("no widget is a \"", name, '"'));
        fields.push_back({name.substr(0, blank), std::move(widget)});
    }
    return fields;
}

void ScriptView::ListFields(engine::FieldList& list) {
    for (const Field& field : fields_) list.Add(field.name, {field.widget->AsField()});
}

void ScriptView::PushWidgets(lua_State* state) const {
    for (const Field& field : fields_) {
        engine::script::Push(state, std::string_view(field.name));
        field.widget->Push(state);
        engine::script::SetEntry(state);
    }
}

// ---- screens

bool ScriptView::Open(std::string_view screen, int32_t argument) {
    if (!Serves(screen)) return false;
    Close(screen);  // the screen may be open with another argument
    const std::string outer = std::exchange(being_opened, std::string(screen));
    const bool is_open = ScriptCall<int32_t>(screen, "YVK.screens").Try(argument);
    being_opened = outer;
    if (!is_open) Close(screen);
    return is_open;
}

void ScriptView::Close(std::string_view screen) {
    for (const engine::Ref<ScriptView>& page : std::vector(Pages())) {
        if (page && page->screen_ == screen) page->CloseThis();
    }
}

void ScriptView::CloseAll() {
    for (const engine::Ref<ScriptView>& page : std::vector(Pages())) {
        if (page) page->CloseThis();
    }
}

ScriptView& ScriptView::MakePage(const std::string& name, const FieldNames& names) {
    std::vector<Field> fields = MakeFields(names);
    SceneObject& object = SceneObject::Make(name, Root());
    object.SetActive(false);
    auto& page = object.Add<ScriptView>(std::move(fields));
    engine::FillView(page, name, LayoutOf(name));
    std::erase_if(Pages(), [](const engine::Ref<ScriptView>& other) { return !other; });
    Pages().push_back(page);
    object.SetActive(true);
    return page;
}

ScriptView& ScriptView::MakeRow(ScrollView& place, const std::string& name, const FieldNames& names) {
    std::vector<Field> fields = MakeFields(names);
    SceneObject& object = SceneObject::Make(name, place.Object().Child(0));
    object.SetActive(false);
    auto& row = object.Add<ScriptView>(std::move(fields));
    engine::FillBlock(row, name, LayoutOf(name));
    object.Add<engine::FormItem>(engine::FormItem::Part::Cell, engine::Vec2(),
                                 engine::Area::Of(object)->Size());
    return row;
}

void ScriptView::CloseThis() {
    std::erase(Pages(), engine::Ref(this));
    Object().SetActive(false);
    Object().Destroy();
}

void ScriptView::WhenItCloses(const Callback<void()>& call) {
    if (call) WhenItEnds(call);
}

void ScriptView::Guard(const SceneObject& object, const std::shared_ptr<engine::ScriptReference>& function) {
    ScriptView* page = nullptr;
    for (const SceneObject* above = &object; above; above = above->Parent()) {
        if (auto* view = above->Get<ScriptView>()) page = view;
    }
    if (page) function->WhenItFails(Bind<&ScriptView::Fail>(page));
}

void ScriptView::GuardKept(const std::shared_ptr<engine::ScriptReference>& function) {
    if (!function) engine::Throw(engine::ErrorKind::NullReference, "nobody listens");
    Guard(Object(), function);
    kept_.push_back(function);  // so that others always get the same object for it
}

// Closes the page after an error. If the state shows nothing else, the player goes back to the hall.
void ScriptView::Fail() {
    if (!Object().Active()) return;  // it has been closed already
    const std::string screen = screen_;
    engine::LogError("the screen ", Object().Name(), " of the scripts has failed, and closes");
    CloseThis();
    Close(screen);
    if (!screen.empty() && CurrentState::Is(screen)) EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_MAIN");
}

// ---- for scripts

namespace {

int PushView(lua_State* state, ScriptView& view) {
    engine::script::PushList(state, 0);
    view.PushWidgets(state);
    engine::script::Push(state, "view");
    engine::Passed<ScriptView>::Push(state, view);
    engine::script::SetEntry(state);
    return 1;
}

using Names = ScriptView::FieldNames;
int MakePage(lua_State* state) {
    return engine::Sandbox::CallNative(state, [](lua_State* called) {
        return PushView(called, ScriptView::MakePage(engine::Passed<std::string>::Read(called, 1),
                                                     engine::Passed<Names>::Read(called, 2)));
    });
}
int MakeRow(lua_State* state) {
    return engine::Sandbox::CallNative(state, [](lua_State* called) {
        return PushView(called, ScriptView::MakeRow(engine::Passed<ScrollView>::Read(called, 1),
                                                    engine::Passed<std::string>::Read(called, 2),
                                                    engine::Passed<Names>::Read(called, 3)));
    });
}

constexpr engine::ScriptOffer view_functions[] = {
    {"ScriptView", "MakePage", &MakePage},
    {"ScriptView", "MakeRow", &MakeRow},
    {"ScriptView", "Guard", engine::Bound<&ScriptView::GuardKept>},
    {"ScriptView", "Close", engine::Bound<&ScriptView::CloseThis>},
    {"ScriptView", "WhenItCloses", engine::Bound<&ScriptView::WhenItCloses>},
    {"", "CloseAllViews", engine::Bound<&ScriptView::CloseAll>},
};

}  // namespace

const std::span<const engine::ScriptOffer> view_offers = view_functions;

const std::string_view view_library = R"lua(
YVK = {screens = {}, YVKGameBridge = {}, YVKLauncherBridge = {}, GoToAnywhere = {}}

-- Rows of a list, as many as there are things to show. Their fields are those of the global list with that name.
local Rows = Class("Rows")
function Rows:Show(things, draw)
    for place, thing in ipairs(things) do
        local row = self[place]
        if not row then
            row = ScriptView.MakeRow(self.scroll, self.kind, _G[self.kind])
            self[place] = row
        end
        row.view:SetActive(true)
        draw(row, thing, place)
    end
    for place = #things + 1, #self do self[place].view:SetActive(false) end
end

Page = Class("Page")

-- A screen with these fields, each a name and a widget, or a name and a kind of row: "gifts Gift[]".
function View(name, fields)
    local rows, plain = {}, {}
    for place, field in ipairs(fields) do
        local blank = field:find(" ")
        if field:sub(-2) == "[]" then
            local own = field:sub(1, blank - 1)
            rows[own] = field:sub(blank + 1, -3)
            plain[place] = own .. " ScrollView"
        else
            plain[place] = field
        end
    end
    local page = setmetatable(ScriptView.MakePage(name, plain), Page)
    for own, kind in pairs(rows) do
        page[own] = setmetatable({scroll = page[own], kind = kind}, Rows)
    end
    return page
end

function Page:Close() self.view:Close() end
-- An event (see Listen), as long as the screen is open.
function Page:Hear(event, letters, handler)
    self.view:Guard(handler)
    Listen(event, letters, handler)
    self.view:WhenItCloses(function() Ignore(event, letters, handler) end)
end
)lua";

}  // namespace game
