#include "engine/templates/view_template.h"

#include <algorithm>
#include <typeindex>
#include <unordered_map>

#include "engine/assets/assets.h"
#include "engine/assets/placeholder.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/captions.h"
#include "engine/templates/flat_figure.h"
#include "engine/templates/form_layout.h"
#include "engine/templates/view_parts.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/input_field.h"
#include "engine/ui/list_view.h"
#include "engine/ui/look.h"
#include "engine/ui/text.h"

namespace engine {

namespace {

using look::Panel;
using Part = FormItem::Part;
using Words = std::vector<std::string>;

bool HasAny(const Words& words, std::initializer_list<std::string_view> wanted) {
    return std::any_of(words.begin(), words.end(), [&](const std::string& word) {
        return std::find(wanted.begin(), wanted.end(), word) != wanted.end();
    });
}

// ---- what each kind of widget looks like before anybody has said more about it

FormItem& AddItem(SceneObject& object, Part part, Vec2 before = {}, Vec2 size = {}) {
    return object.Add<FormItem>(part, before, size);
}

Text::Style NoteStyle() {
    return {.size = look::note_size, .color = look::note};
}

// Answers the room that it takes.
Vec2 AddLabelAbove(SceneObject& object, const std::string& text) {
    constexpr float height = 22;
    const AreaLayout above = {
        .anchor_min = {0, 1}, .anchor_max = {1, 1}, .pivot = {0.5f, 0}, .size = {0, height}};
    AddWidget<Text>(object, label_name, above, text, NoteStyle());
    return {0, height};
}
Vec2 AddLabelBeside(SceneObject& object, const std::string& text) {
    auto& label = AddWidget<Text>(object, label_name, AreaLayout(), text, NoteStyle());
    const float width = std::min(110.0f, label.PreferredWidth() + 12);
    Area::Of(label.Object())
        ->SetLayout({.anchor_min = {0, 0}, .anchor_max = {0, 1}, .pivot = {1, 0.5f}, .size = {width, 0}});
    return {width, 0};
}

void DressText(SceneObject& object, Component& component, const Meaning& caption, const Words& words) {
    auto& text = static_cast<Text&>(component);
    if (HasAny(words, {"desc", "des", "describe", "content", "tip", "tips", "info", "detail", "details",
                       "message", "msg", "notice", "explain", "error", "note"})) {
        text.SetValue(caption.text);
        text.SetStyle({.color = look::note, .align_y = AlignY::Top, .lines = Text::any_number});
        Area::Of(object)->SetFit(Area::Fit::Height);
        AddItem(object, Part::Words);
    } else if (caption.text.empty() || HasAny(words, {"title", "name", "label"})) {
        text.SetValue(caption.text);
        text.SetStyle({.size = look::button_size});
        AddItem(object, Part::Line);
    } else {
        text.SetValue("–");
        AddItem(object, Part::Line, AddLabelBeside(object, caption.text));
    }
}

bool Closes(const Words& words) {
    return HasAny(words, {"close", "back", "return", "exit"});
}

void DressButton(SceneObject& object, Component& component, const Meaning& caption, const Words& words) {
    auto& button = static_cast<Button&>(component);
    if (Closes(words)) {
        button.SetStyle(Button::Style::Quiet);
        AddWidget<Text>(object, label_name, AreaLayout::Fill(), "×",
                        Text::Style{.size = look::title_size, .align_x = AlignX::Center});
    } else {
        button.SetLabel(caption.text);
        button.SetIcon(caption.icon);
    }
    AddItem(object, Part::Button);
}

void DressPicture(SceneObject& object, Component& component, const Meaning& caption, const Words& words) {
    auto& picture = static_cast<Picture&>(component);
    picture.SetBlocksTouches(false);
    if (HasAny(words, {"bar", "progress", "fill", "slider"})) {
        picture.SetSprite({.name = "bar", .texture = Assets::Current().BuiltIn<Texture>("engine/white")});
        picture.SetTint(look::gold);
        AddItem(object, Part::Field, AddLabelAbove(object, caption.text), {0, 12});
        return;
    }
    picture.SetSprite({.name = caption.icon.empty() ? PlaceholderFor(object.Name()).icon : caption.icon});
    AddItem(object, Part::Cell);
}

void DressToggle(SceneObject& object, Component&, const Meaning& caption, const Words&) {
    AddWidget<Text>(object, label_name, AreaLayout::Fill(34), caption.text);
    AddItem(object, Part::Field, {}, {0, 44});
}

void DressInput(SceneObject& object, Component& component, const Meaning& caption, const Words& words) {
    auto& input = static_cast<InputField&>(component);
    input.SetPlaceholder(caption.text);
    if (HasAny(words, {"password", "pwd"})) input.SetContent(InputField::Content::Password);
    AddItem(object, Part::Field);
}

void DressField(SceneObject& object, Component&, const Meaning& caption, const Words&) {
    AddItem(object, Part::Field, AddLabelAbove(object, caption.text));
}

void DressBar(SceneObject& object, Component&, const Meaning& caption, const Words&) {
    AddItem(object, Part::Field, AddLabelAbove(object, caption.text), {0, 12});
}

void DressFigure(SceneObject& object, Component&, const Meaning&, const Words&) {
    FlatFigure::Build(object, object.Name());
    AddItem(object, Part::Cell, {}, {132, 132});
}

using Dress = void (*)(SceneObject& object, Component& component, const Meaning& caption, const Words& words);
const std::unordered_map<std::type_index, Dress>& Dresses() {
    static const auto& dresses = *new std::unordered_map<std::type_index, Dress>{
        {typeid(Text), DressText},      {typeid(Button), DressButton},    {typeid(Picture), DressPicture},
        {typeid(Toggle), DressToggle},  {typeid(InputField), DressInput}, {typeid(Slider), DressField},
        {typeid(DropDown), DressField}, {typeid(ProgressBar), DressBar},  {typeid(Figure), DressFigure},
    };
    return dresses;
}

// ---- building

// What a view, or a group in it, is part of.
enum class Setting {
    Canvas,  // everything lies over the whole screen
    Layer,   // the same, for a view that is always there
    Window,
    Block,  // among other things
    Entry,  // of a list
    Tile,   // of a grid
};

class ViewBuilder {
  public:
    View& Build(SceneObject& object, const WidgetClass& about, Setting setting, ViewParts& parts);

  private:
    struct Place {
        SceneObject& parent;
        Setting setting;
        ViewParts& parts;
    };

    void MakeAll(const Place& place, const std::vector<Field>& fields);
    void Make(const Place& place, const Field& field, const std::string& name);
    void MakeList(SceneObject& object, const Field& field, ViewParts& parts);
    void MakeMere(const Place& place, SceneObject& object, const Field& field);
    static void MakeScrolling(SceneObject& content);

    static void Finish(const ViewParts& parts, const std::string& title, Setting setting);
    static void FinishWindow(const ViewParts& parts, const std::string& title);
    static void FinishBlock(const ViewParts& parts, FormLayout::Shape shape);
    static void LetScroll(SceneObject& window);

    std::vector<View*> around_;  // views that are being made, the innermost last
};

// The words that say which thing it is, not what kind of widget: "ok_text" belongs to "ok_button".
std::string StemOf(std::string_view name) {
    std::string stem;
    for (const std::string& word : WordsOfName(name)) {
        if (!HasAny({word}, {"button", "btn", "text", "txt", "gob", "obj", "go", "object"}))
            stem += word + '_';
    }
    return stem;
}

bool Is(const Field& field, const std::type_info& type) {
    return field.GetKind() == Field::Kind::Widget && *field.Class().type == type;
}

void ViewBuilder::MakeAll(const Place& place, const std::vector<Field>& fields) {
    const auto holder_of = [&](const Field& text) -> const Field* {
        const std::string stem = StemOf(text.Name());
        if (!Is(text, typeid(Text)) || stem.empty()) return nullptr;
        const auto found = std::find_if(fields.begin(), fields.end(), [&](const Field& field) {
            return (Is(field, typeid(Button)) || Is(field, typeid(SceneObject))) &&
                   StemOf(field.Name()) == stem;
        });
        return found != fields.end() ? &*found : nullptr;
    };
    for (const Field& field : fields) {
        if (field.GetKind() == Field::Kind::Value) {
            place.parts.values.emplace(field.Name(), field);
        } else if (field.GetKind() == Field::Kind::Array) {
            int number = 0;
            for (const Field& element : field.Elements(4)) {
                Make(place, element, Concat(field.Name(), '_', ++number));
            }
        } else if (!holder_of(field)) {
            Make(place, field, field.Name());
        }
    }
    for (const Field& field : fields) {
        const Field* holder = holder_of(field);
        SceneObject* object = holder ? place.parts.widgets[holder->Name()] : nullptr;
        if (!object) continue;
        auto& text = AddWidget<Text>(*object, field.Name(), AreaLayout::Fill(8, 0, 8, 0), "",
                                     Text::Style{.size = look::button_size, .align_x = AlignX::Center});
        field.Set(text.Object(), &text);
        place.parts.widgets[field.Name()] = &text.Object();
        if (auto* button = object->Get<Button>()) {
            text.SetValue(button->Label());
            button->SetLabel("");
            button->SetIcon("");
        } else if (SceneObject* label = object->Find(label_name)) {
            text.SetValue(label->Get<Text>()->Value());
            text.SetStyle({.size = look::note_size, .align_x = AlignX::Center});
            label->DestroyNow();
        }
    }
}

void ViewBuilder::Make(const Place& place, const Field& field, const std::string& name) {
    const WidgetClass& about = field.Class();
    if (about.is_view) {
        const auto links = [&](View* view) { return field.LinkTo(*view); };
        if (std::any_of(around_.rbegin(), around_.rend(), links)) return;
    }
    SceneObject& object = SceneObject::Make(name, place.parent);
    object.Add<Area>(AreaLayout::Fill());
    place.parts.widgets[name] = &object;

    const bool is_template = field.GetKind() == Field::Kind::Template;
    if (about.is_list) {
        MakeList(object, field, place.parts);
    } else if (about.is_view && about.add) {
        const bool free = place.setting <= Setting::Window && !is_template;
        const bool on_canvas = place.setting <= Setting::Layer;
        const Setting setting = free && about.starts_hidden ? Setting::Window
                                : free && on_canvas         ? Setting::Layer
                                                            : Setting::Block;
        ViewParts& parts = place.parts.views[&object];
        View& view = Build(object, about, setting, parts);
        if (setting == Setting::Block) {
            const bool is_tile = object.Get<FormLayout>()->GetShape() == FormLayout::Shape::Tile;
            const Area& area = *Area::Of(object);
            AddItem(object, is_tile ? Part::Cell : Part::Block, {},
                    {is_tile ? FormLayout::tile_width : 0, area.Fits() ? 0 : area.Size().y});
        }
        object.SetActive(!about.starts_hidden);
        field.Set(object, &view);
    } else if (*about.type == typeid(SceneObject)) {
        MakeMere(place, object, field);
    } else if (!about.add) {
        LogError("Nothing can make a ", about.name, " for the field ", object.Path());
    } else {
        Component* component = about.add(object);
        field.Set(object, component);
        const auto dress = Dresses().find(*about.type);
        if (dress != Dresses().end()) {
            dress->second(object, *component, Captions::Current().For(name), WordsOfName(name));
        } else if (auto* scroll = dynamic_cast<ScrollView*>(component)) {
            SceneObject& content = SceneObject::Make("content", object);
            MakeScrolling(content);
            scroll->Object().Get<Area>()->SetClips(true);
            AddItem(object, Part::Rows);
            MakeAll({content, Setting::Block, place.parts}, field.Inside());
            return;
        } else if (dynamic_cast<Graphic*>(component)) {
            AddItem(object, Part::Block);
        }
    }
    if (*about.type != typeid(SceneObject)) MakeAll({object, Setting::Block, place.parts}, field.Inside());
    if (is_template || field.Hidden()) object.SetActive(false);
}

// Something as high as what it holds, for a ScrollView above it.
void ViewBuilder::MakeScrolling(SceneObject& content) {
    content.GetOrAdd<Area>().SetLayout(
        {.anchor_min = {0, 1}, .anchor_max = {1, 1}, .pivot = {0.5f, 1}, .size = {}});
    Area::Of(content)->SetFit(Area::Fit::Height);
    content.Add<FormLayout>().padding = {};
}

void ViewBuilder::MakeList(SceneObject& object, const Field& field, ViewParts& parts) {
    const WidgetClass& about = field.Class();
    auto& list = object.Add<ListView>();
    list.SetEmptyText(Captions::Current().For("empty").text);
    for (const WidgetClass* row : about.rows) {
        if (!row) {
            list.AddTemplate("gap", 16);
            continue;
        }
        SceneObject& cell =
            about.rows_are_cells
                ? list.AddTemplate(row->name, AreaLayout::At(0, 0, FormLayout::tile_width, 100))
                : list.AddTemplate(row->name, 72);
        if (row->is_view) {
            Build(cell, *row, about.rows_are_cells ? Setting::Tile : Setting::Entry, parts.views[&cell]);
        } else if (row->add) {
            row->add(cell);
        }
        parts.widgets.emplace(row->name, &cell);
    }
    MakeAll({object, Setting::Block, parts}, field.Inside());
    if (about.rows.empty()) {
        for (const Field& page : field.Inside()) {
            if (SceneObject* made = parts.widgets[page.Name()]) list.UsePage(*made);
        }
    }
    Component* adapter = about.add ? about.add(object) : nullptr;
    if (adapter) field.Set(object, adapter);
    AddItem(object, Part::List);
}

// An object without a widget: a group, the place for rows or for other screens, or a mark.
void ViewBuilder::MakeMere(const Place& place, SceneObject& object, const Field& field) {
    field.Set(object, nullptr);
    const Words words = WordsOfName(object.Name());
    const bool on_canvas = place.setting <= Setting::Layer;
    if (!field.Inside().empty()) {
        MakeAll({object, on_canvas ? Setting::Window : Setting::Block, place.parts}, field.Inside());
        const ViewParts group = {.object = &object};
        if (on_canvas) {
            FinishWindow(group, object.Name());
        } else {
            FinishBlock(group, FormLayout::Shape::Rows);
            AddItem(object, Part::Block);
        }
    } else if (HasAny(words, {"content", "grid", "list", "items", "rows", "parent", "group"}) && !on_canvas) {
        SceneObject& scroll = SceneObject::Make("scroll", place.parent);
        scroll.Add<Area>(AreaLayout::Fill()).SetClips(true);
        scroll.Add<ScrollView>();
        AddItem(scroll, Part::Rows);
        object.SetParent(&scroll);
        MakeScrolling(object);
    } else if (!on_canvas && !HasAny(words, {"root", "node", "pos", "position", "mount", "layer", "point"})) {
        if (HasAny(words, {"red", "reddot", "dot"})) {
            auto& dot = object.Add<Picture>(Sprite{.name = "plain-circle"});
            dot.SetTint(look::bad);
            dot.SetBlocksTouches(false);
            AddItem(object, Part::Mark, {}, {14, 14});
            return;
        }
        object.Add<Panel>(Panel::Style::Sunken).SetBlocksTouches(false);
        Text::Style style = NoteStyle();
        style.align_x = AlignX::Center;
        AddWidget<Text>(object, label_name, AreaLayout::Fill(6, 0, 6, 0),
                        Captions::Current().For(object.Name()).text, style);
        AddItem(object, Part::Mark);
    }
}

View& ViewBuilder::Build(SceneObject& object, const WidgetClass& about, Setting setting, ViewParts& parts) {
    auto& view = static_cast<View&>(*about.add(object));
    parts.object = &object;
    around_.push_back(&view);
    FieldList fields;
    view.ListFields(fields);
    MakeAll({object, setting, parts}, fields.All());
    around_.pop_back();

    const std::string file = about.name + ".layout";
    if (const AssetFile* found = Assets::Current().Files().Find(file)) {
        ApplyLayout(parts, ParseLayout(ReadTextFile(found->path).value_or(""), file), file);
    }
    Finish(parts, about.name, setting);
    return view;
}

// ---- finishing

void AddButtons(const SceneObject& object, std::vector<Button*>& buttons) {
    for (SceneObject* child : object.Children()) {
        if (!child->Active() || child->Get<View>()) continue;
        if (auto* button = child->Get<Button>()) buttons.push_back(button);
        AddButtons(*child, buttons);
    }
}

// What most people come to do, by the words of its name; else the last one, where there are few.
Button* MainAmong(std::vector<Button*> buttons) {
    for (const char* word :
         {"start", "claim",    "receive", "get",     "login",  "enter",  "ok",    "sure",      "confirm",
          "yes",   "buy",      "send",    "save",    "create", "join",   "fight", "challenge", "match",
          "ready", "continue", "use",     "upgrade", "lvup",   "unlock", "agree", "add"}) {
        for (Button* button : buttons) {
            if (HasAny(WordsOfName(button->Object().Name()), {word})) return button;
        }
    }
    std::erase_if(buttons, [](Button* button) {
        return HasAny(WordsOfName(button->Object().Name()), {"delete", "remove", "clear", "logout", "quit",
                                                             "cancel", "cancle", "refuse", "no", "report"});
    });
    return buttons.empty() || buttons.size() > 3 ? nullptr : buttons.back();
}

void MakeMain(Button& button) {
    button.SetStyle(Button::Style::Main);
    for (SceneObject* child : button.Object().Children()) {
        if (auto* text = child->Get<Text>()) text->SetColor(look::text_on_gold);
    }
}

void ViewBuilder::FinishWindow(const ViewParts& parts, const std::string& title) {
    SceneObject& object = *parts.object;
    FormItem* head = nullptr;
    FormItem* close = nullptr;
    std::vector<FormItem*> actions;
    for (SceneObject* child : object.Children()) {
        auto* item = child->Get<FormItem>();
        if (!item || !item->Enabled()) continue;
        const Words words = WordsOfName(child->Name());
        if (!head && item->part == Part::Line && HasAny(words, {"title"})) {
            head = item;
        } else if (!close && item->part == Part::Button && Closes(words)) {
            close = item;
            close->part = Part::Close;
        } else if (item->part == Part::Button) {
            actions.push_back(item);
        }
    }

    std::vector<Button*> buttons;
    AddButtons(object, buttons);
    std::erase_if(buttons, [](Button* button) { return Closes(WordsOfName(button->Object().Name())); });
    const auto is_main = [](Button* button) { return button->CurrentStyle() == Button::Style::Main; };
    Button* main = nullptr;
    if (std::none_of(buttons.begin(), buttons.end(), is_main)) main = MainAmong(buttons);
    if (main) MakeMain(*main);
    for (FormItem* item : actions) {
        const bool chosen = main && &main->Object() == &item->Object();
        if (chosen) item->Object().MoveToFront();
        if (chosen || actions.size() <= 5) item->part = Part::Action;
    }

    if (parts.backdrop != "none") {
        object.Add<Backdrop>(parts.backdrop == "sky" ? Backdrop::Style::Sky : Backdrop::Style::Dim);
    }
    auto& layout = object.Add<FormLayout>();
    if (!parts.framed) return;

    if (!head) {
        const std::string caption = Captions::Current().For(title).text;
        auto& text = AddWidget<Text>(object, title_name, AreaLayout(), caption.empty() ? title : caption);
        head = &AddItem(text.Object(), Part::Title);
    }
    head->part = Part::Title;
    head->Object().Get<Text>()->SetStyle({.size = look::title_size});
    auto& frame = AddWidget<WindowFrame>(object, frame_name, AreaLayout());
    AddItem(frame.Object(), Part::Frame);
    frame.Object().MoveToBack();
    if (!layout.BecomeWindow()) LetScroll(object);
}

// Moves the rows of a window into something that scrolls.
void ViewBuilder::LetScroll(SceneObject& window) {
    SceneObject& scroll = SceneObject::Make("scroll", window);
    scroll.Add<Area>().SetClips(true);
    scroll.Add<ScrollView>();
    AddItem(scroll, Part::Scroll);
    SceneObject& content = SceneObject::Make("content", scroll);
    const std::vector<SceneObject*> children(window.Children().begin(), window.Children().end());
    for (SceneObject* child : children) {
        const auto* item = child->Get<FormItem>();
        if (item && item->Enabled() && item->part < Part::Scroll) child->SetParent(&content);
    }
    MakeScrolling(content);
}

// How a view among other things is best laid out, by what it holds.
FormLayout::Shape ShapeOf(const SceneObject& object, Setting setting) {
    using Shape = FormLayout::Shape;
    int pictures = 0;
    int lines = 0;
    int marks = 0;
    int buttons = 0;
    for (const SceneObject* child : object.Children()) {
        const auto* item = child->Get<FormItem>();
        if (!item || !item->Enabled()) continue;
        if (item->part > Part::Button || item->part == Part::Words || item->part == Part::Field)
            return Shape::Rows;
        if (item->part == Part::Cell && item->wanted != Vec2()) return Shape::Rows;
        pictures += item->part == Part::Cell;
        lines += item->part == Part::Line;
        marks += item->part == Part::Mark;
        buttons += item->part == Part::Button;
    }
    if (setting != Setting::Entry && pictures == 1 && lines <= 3 && marks <= 2 && buttons == 0)
        return Shape::Tile;
    return pictures <= 2 && lines <= 5 && marks <= 3 && buttons <= 2 ? Shape::Entry : Shape::Rows;
}

// The button of a whole row or tile, which lies behind the rest of it.
void SpreadOwnButton(SceneObject& object) {
    for (SceneObject* child : object.Children()) {
        auto* item = child->Get<FormItem>();
        if (!item || !item->Enabled() || item->part != Part::Button) continue;
        if (!HasAny(WordsOfName(child->Name()), {"self"}) && !StemOf(child->Name()).empty()) continue;
        item->SetEnabled(false);
        Area::Of(*child)->SetLayout(AreaLayout::Fill());
        auto& button = *child->Get<Button>();
        button.SetStyle(Button::Style::Row);
        button.SetLabel("");
        button.SetIcon("");
        child->MoveToBack();
        return;
    }
}

void ViewBuilder::FinishBlock(const ViewParts& parts, FormLayout::Shape shape) {
    SceneObject& object = *parts.object;
    object.Add<Panel>(Panel::Style::Row);
    object.Add<FormLayout>(shape);
    for (SceneObject* child : object.Children()) {
        auto* item = child->Get<FormItem>();
        if (!item || !item->Enabled()) continue;
        // Lists have no side of their own here.
        if (item->part == Part::List) item->part = Part::Rows;
        if (item->part != Part::Line) continue;
        auto& text = *child->Get<Text>();
        Text::Style style = text.CurrentStyle();
        if (shape == FormLayout::Shape::Tile) {
            if (SceneObject* label = child->Find(label_name)) label->DestroyNow();
            item->before = {};
            style.align_x = AlignX::Center;
        }
        style.size = std::min(style.size, look::body_size);
        text.SetStyle(style);
    }

    Area& area = *Area::Of(object);
    area.SetFit(Area::Fit::Height);
    if (parts.size == Vec2() && shape == FormLayout::Shape::Rows) return;
    // Nothing in it grows.
    area.FitNow();
    area.SetFit(Area::Fit::Neither);
    if (parts.size != Vec2()) area.SetSize({area.Size().x, parts.size.y});
}

void ViewBuilder::Finish(const ViewParts& parts, const std::string& title, Setting setting) {
    switch (setting) {
        case Setting::Canvas:
        case Setting::Layer:
            parts.object->Add<FormLayout>();
            return;
        case Setting::Window:
            return FinishWindow(parts, title);
        case Setting::Block:
        case Setting::Entry:
        case Setting::Tile:
            SpreadOwnButton(*parts.object);
            return FinishBlock(parts, ShapeOf(*parts.object, setting));
    }
}

}  // namespace

View& MakeView(SceneObject& object, const WidgetClass& view) {
    const bool was_active = object.Active();
    object.SetActive(false);
    const bool is_canvas = object.Get<Canvas>();
    if (!is_canvas) object.GetOrAdd<Area>().SetLayout(AreaLayout::Fill());
    ViewParts parts;
    View& made = ViewBuilder().Build(object, view, is_canvas ? Setting::Canvas : Setting::Window, parts);
    object.SetActive(was_active);
    return made;
}

void DefineView(const std::string& address, const WidgetClass& view) {
    Assets::Current().DefineTemplate(address, [&view](SceneObject& root, const std::string&) {
        MakeView(root, view);
        root.SetActive(!view.starts_hidden);
    });
}

}  // namespace engine
