#include "engine/templates/view_template.h"

#include <algorithm>
#include <map>
#include <utility>

#include "engine/assets/assets.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/captions.h"
#include "engine/templates/default_look.h"
#include "engine/templates/form_layout.h"
#include "engine/templates/view_parts.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/keyboard_focus.h"
#include "engine/ui/list_view.h"
#include "engine/ui/look.h"
#include "engine/ui/text.h"

namespace engine {

namespace {

using look::Panel;
using Part = FormItem::Part;

FormItem& AddItem(SceneObject& object, Part part, Vec2 before = {}, Vec2 size = {}) {
    return object.Add<FormItem>(part, before, size);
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
    View& Build(SceneObject& object, const WidgetClass& about, Setting setting, ViewParts& parts) {
        auto& view = static_cast<View&>(*about.add(object));
        Fill(view, about, setting, parts);
        return view;
    }
    void FillMade(View& view, const std::string& name, std::string_view layout, Setting setting) {
        const std::string file = name + ".layout";
        layouts_[file] = ParseLayout(layout, file);
        ViewParts parts;
        Fill(view, {{.type = &typeid(view)}, name, {}}, setting, parts);
    }

  private:
    void Fill(View& view, const WidgetClass& about, Setting setting, ViewParts& parts);
    struct Place {
        SceneObject& parent;
        Setting setting;
        ViewParts& parts;
    };

    void MakeAll(const Place& place, const std::vector<Field>& fields);
    void Make(const Place& place, const Field& field, const std::string& name);
    void MakeWidget(const Place& place, SceneObject& object, const Field& field);
    void MakeInner(const Place& place, SceneObject& object, const Field& field);
    bool IsRefined(std::string_view widget) const;
    ScrollView::Axes AxesOf(std::string_view list) const;
    void FillLater(View& view, const WidgetClass& about) const;
    void MakeList(SceneObject& object, const Field& field, ViewParts& parts);
    void MakeMere(const Place& place, SceneObject& object, const Field& field);
    static void MakeScrolling(SceneObject& content);
    const std::vector<LayoutLine>& LayoutOf(const std::string& file);

    static void Finish(const ViewParts& parts, const std::string& title, Setting setting);
    static void FinishWindow(const ViewParts& parts, const std::string& title);
    static void FinishBlock(const ViewParts& parts, FormLayout::Shape shape);
    static void LetScroll(SceneObject& window);
    static void CloseFirst(SceneObject& panel);

    struct Around {
        View* view;
        const std::vector<LayoutLine>* lines;
    };
    std::vector<Around> around_;                              // what is being made, the innermost last
    std::map<std::string, std::vector<LayoutLine>> layouts_;  // by file; empty where there is none
};

void ViewBuilder::MakeAll(const Place& place, const std::vector<Field>& fields) {
    struct OnAnother {
        const Field& field;
        const Field& holder;
        Badge badge;
    };
    std::vector<OnAnother> badges;
    const auto find_holder = [&](const Field& field) {
        for (const Field& other : fields) {
            if (&other == &field || other.GetKind() != Field::Kind::Widget) continue;
            const Badge badge = BadgeOn(other.Name(), other.Class(), field.Name(), field.Class());
            if (badge == Badge::None) continue;
            badges.push_back({field, other, badge});
            return true;
        }
        return false;
    };
    for (const Field& field : fields) {
        if (field.GetKind() == Field::Kind::Value) {
            place.parts.values.emplace(field.Name(), field);
        } else if (field.GetKind() == Field::Kind::Array) {
            int number = 0;
            for (const Field& element : field.Elements(4)) {
                Make(place, element, Concat(field.Name(), '_', ++number));
            }
        } else if (!field.Inside().empty() || !find_holder(field)) {
            Make(place, field, field.Name());
        }
    }
    for (const auto& [field, holder, badge] : badges) {
        const auto below = place.parts.widgets.find(holder.Name());
        if (below == place.parts.widgets.end()) {
            // The holder is a badge itself.
            Make(place, field, field.Name());
            continue;
        }
        SceneObject& object = SceneObject::Make(field.Name(), *below->second);
        field.Set(object, DressBadge(object, *below->second, badge, place.parts.family));
        place.parts.widgets[field.Name()] = &object;
    }
}

void ViewBuilder::Make(const Place& place, const Field& field, const std::string& name) {
    const WidgetClass& about = field.Class();
    const auto is_around = [&](const Around& outer) { return field.LinkTo(*outer.view); };
    if (about.is_view && std::any_of(around_.rbegin(), around_.rend(), is_around)) return;

    SceneObject& object = SceneObject::Make(name, place.parent);
    object.Add<Area>(AreaLayout::Fill());
    place.parts.widgets[name] = &object;
    if (about.is_list) {
        MakeList(object, field, place.parts);
    } else if (about.is_view && about.add) {
        MakeInner(place, object, field);
    } else if (*about.type == typeid(SceneObject)) {
        MakeMere(place, object, field);
    } else if (about.add) {
        MakeWidget(place, object, field);
    } else {
        LogError("Nothing can make a ", about.name, " for the field ", object.Path());
    }
    if (field.GetKind() == Field::Kind::Template || field.Hidden()) object.SetActive(false);
}

void ViewBuilder::MakeWidget(const Place& place, SceneObject& object, const Field& field) {
    Component* widget = field.Class().add(object);
    field.Set(object, widget);
    SceneObject* inside = &object;
    if (dynamic_cast<ScrollView*>(widget)) {
        Area::Of(object)->SetClips(true);
        AddItem(object, Part::Rows);
        inside = &SceneObject::Make("content", object);
        MakeScrolling(*inside);
    } else if (!Dress(object, *widget, field.Class(), place.parts.family) && dynamic_cast<Graphic*>(widget)) {
        AddItem(object, Part::Block);
    }
    MakeAll({*inside, Setting::Block, place.parts}, field.Inside());
}

// A view in another one.
void ViewBuilder::MakeInner(const Place& place, SceneObject& object, const Field& field) {
    const WidgetClass& about = field.Class();
    const bool has_screen = place.setting <= Setting::Window && field.GetKind() != Field::Kind::Template;
    Setting setting = Setting::Block;
    if (has_screen && about.starts_hidden) {
        setting = Setting::Window;
    } else if (has_screen && place.setting != Setting::Window) {
        setting = Setting::Layer;
    }
    if (setting == Setting::Window && !IsRefined(object.Name())) {
        auto& window = static_cast<View&>(*about.add(object));
        field.Set(object, &window);
        object.SetActive(false);
        return FillLater(window, about);
    }
    ViewParts& parts = place.parts.views[&object];
    View& view = Build(object, about, setting, parts);
    field.Set(object, &view);
    object.SetActive(!about.starts_hidden);
    if (setting != Setting::Block) return;
    if (about.starts_hidden) CloseFirst(object);

    Vec2 size = parts.size;
    if (size == Vec2()) {
        const bool is_tile = object.Get<FormLayout>()->GetShape() == FormLayout::Shape::Tile;
        size = {is_tile ? FormLayout::tile_width : 0,
                Area::Of(object)->Fits() ? 0 : Area::Of(object)->Size().y};
    }
    AddItem(object, size.x > 0 ? Part::Cell : Part::Block, {}, size);
}

// Whether the layout file of a view around it speaks of what is in it, which has to be there then.
bool ViewBuilder::IsRefined(std::string_view widget) const {
    return std::any_of(around_.begin(), around_.end(), [&](const Around& outer) {
        const std::vector<LayoutLine>& lines = *outer.lines;
        for (size_t i = 0; i + 1 < lines.size(); ++i) {
            if (lines[i].name == widget && lines[i + 1].indent > lines[i].indent) return true;
        }
        return false;
    });
}

// By the layout file: a list has to know it before it has rows.
ScrollView::Axes ViewBuilder::AxesOf(std::string_view list) const {
    const std::pair<std::string, std::string> sideways = {"scrolls", "sideways"};
    const bool moves_sideways = std::ranges::any_of(*around_.back().lines, [&](const LayoutLine& line) {
        return line.name == list && std::ranges::count(line.values, sideways) > 0;
    });
    return moves_sideways ? ScrollView::Axes::Horizontal : ScrollView::Axes::Vertical;
}

// A window that somebody opens is made when he does.
void ViewBuilder::FillLater(View& view, const WidgetClass& about) const {
    int levels = 0;  // up to the outermost view
    for (const SceneObject* above = &view.Object(); above != &around_.front().view->Object();
         above = above->Parent()) {
        ++levels;
    }
    view.Object().FillLater(view, [&about, levels](SceneObject& object) {
        static const std::vector<LayoutLine> none;
        ViewBuilder builder;
        const auto list_views = [&](auto& self, const SceneObject* above, int left) -> void {
            if (!above || left == 0) return;
            self(self, above->Parent(), left - 1);
            for (const auto& component : above->Components()) {
                if (auto* view = dynamic_cast<View*>(component.get()))
                    builder.around_.push_back({view, &none});
            }
        };
        list_views(list_views, object.Parent(), levels);
        for (const auto& component : object.Components()) {
            Component& owner = *component;
            if (typeid(owner) != *about.type) continue;
            ViewParts parts;
            return builder.Fill(static_cast<View&>(owner), about, Setting::Window, parts);
        }
    });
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
    auto& list = object.Add<ListView>(AxesOf(object.Name()));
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
    if (Component* adapter = about.add ? about.add(object) : nullptr) {
        field.Set(object, adapter);
        if (auto* view = dynamic_cast<View*>(adapter)) {
            FieldList own;
            view->ListFields(own);
            ViewParts& inner = parts.views[&object];
            inner.object = &object;
            inner.family = own.Family();
            MakeAll({object, Setting::Block, inner}, own.All());
        }
    }
    AddItem(object, Part::List);
}

// Then a group on a canvas is a window, which somebody opens. What only tells something has no frame there.
bool HoldsButton(const std::vector<Field>& fields) {
    return std::any_of(fields.begin(), fields.end(), [](const Field& field) {
        if (field.GetKind() == Field::Kind::Array) return HoldsButton(field.Elements());
        const bool is_widget = field.GetKind() == Field::Kind::Widget;
        return (is_widget && *field.Class().type == typeid(Button)) || HoldsButton(field.Inside());
    });
}

// An object without a widget: a group, the place for rows or for other screens, or a mark.
void ViewBuilder::MakeMere(const Place& place, SceneObject& object, const Field& field) {
    field.Set(object, nullptr);
    const auto ends_with = [&](std::initializer_list<std::string_view> words) {
        return std::any_of(words.begin(), words.end(), [&](std::string_view word) {
            return WordsOfName(object.Name()).back().ends_with(word);
        });
    };
    const bool on_canvas = place.setting <= Setting::Layer;
    const bool holds_views = std::any_of(
        field.Inside().begin(), field.Inside().end(),
        [](const Field& inner) { return inner.GetKind() == Field::Kind::Widget && inner.Class().is_view; });
    const ViewParts group = {.object = &object, .family = place.parts.family};
    if (on_canvas && holds_views) {
        MakeAll({object, place.setting, place.parts}, field.Inside());
    } else if (on_canvas && HoldsButton(field.Inside())) {
        MakeAll({object, Setting::Window, place.parts}, field.Inside());
        FinishWindow(group, object.Name());
        // As with views, somebody opens it.
        object.SetActive(false);
    } else if (!field.Inside().empty()) {
        MakeAll({object, Setting::Block, place.parts}, field.Inside());
        if (field.Hidden()) {
            // Its button may say what it closes: btn_close_tip.
            for (const SceneObject* child : object.Children()) {
                auto* button = child->Get<Button>();
                if (!button || !HasAny(WordsOfName(child->Name()), {"close"})) continue;
                button->SetCloses(true);
                object.GetOrAdd<AnsweredByKeys>();
            }
        }
        FinishBlock(group, FormLayout::Shape::Rows);
        AddItem(object, Part::Block);
    } else if (on_canvas || ends_with({"root", "node", "pos", "position", "mount", "layer", "point"}) ||
               HasAny(WordsOfName(object.Name()), {"preview", "skeleton", "spine", "model"})) {
        // Others put into it what has its own place.
    } else if (ends_with({"content", "grid", "list", "items", "rows", "parent", "group"})) {
        SceneObject& scroll = SceneObject::Make("scroll", place.parent);
        scroll.Add<Area>(AreaLayout::Fill()).SetClips(true);
        scroll.Add<ScrollView>();
        AddItem(scroll, Part::Rows);
        object.SetParent(&scroll);
        MakeScrolling(object);
    } else {
        DressMark(object, place.parts.family);
    }
}

bool LeavesOutOthers(const std::vector<LayoutLine>& lines) {
    return std::any_of(lines.begin(), lines.end(), [](const LayoutLine& line) {
        return line.indent == 0 && line.name == "screen" &&
               std::find(line.values.begin(), line.values.end(),
                         std::pair<std::string, std::string>("others", "absent")) != line.values.end();
    });
}

// The widgets that a layout file speaks of, and all fields that are no widgets.
std::vector<Field> OnlyNamed(const std::vector<LayoutLine>& lines, std::vector<Field> fields) {
    std::erase_if(fields, [&](const Field& field) {
        return field.GetKind() != Field::Kind::Value &&
               std::none_of(lines.begin(), lines.end(),
                            [&](const LayoutLine& line) { return line.name == field.Name(); });
    });
    return fields;
}

void ViewBuilder::Fill(View& view, const WidgetClass& about, Setting setting, ViewParts& parts) {
    SceneObject& object = view.Object();
    parts.object = &object;
    const std::string file = about.name + ".layout";
    const std::vector<LayoutLine>& lines = LayoutOf(file);
    around_.push_back({&view, &lines});
    FieldList fields;
    view.ListFields(fields);
    parts.family = fields.Family();
    MakeAll({object, setting, parts}, LeavesOutOthers(lines) ? OnlyNamed(lines, fields.All()) : fields.All());
    around_.pop_back();

    ApplyLayout(parts, lines, file);
    Finish(parts, about.name, setting);
}

const std::vector<LayoutLine>& ViewBuilder::LayoutOf(const std::string& file) {
    const auto [known, is_new] = layouts_.try_emplace(file);
    const AssetFile* found = is_new ? Assets::Current().Files().Find(file) : nullptr;
    if (found) known->second = ParseLayout(ReadTextFile(found->path).value_or(""), file);
    return known->second;
}

// ---- finishing

void AddButtons(const SceneObject& object, std::vector<Button*>& buttons) {
    for (SceneObject* child : object.Children()) {
        if (!child->Active() || child->Get<View>()) continue;
        const auto* item = child->Get<FormItem>();
        auto* button = child->Get<Button>();
        if (button && !(item && item->part == Part::Tab)) buttons.push_back(button);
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
        return HasAny(WordsOfName(button->Object().Name()),
                      {"delete", "remove", "clear", "logout", "quit", "cancel", "cancle", "refuse", "no",
                       "report", "sell"});
    });
    return buttons.empty() || buttons.size() > 3 ? nullptr : buttons.back();
}

// Also in a view inside, unless that is a window of its own, as all are that are still to be filled.
bool HasMain(const SceneObject& object) {
    const auto is_main = [](const SceneObject* child) {
        const auto* button = child->Get<Button>();
        return (button && button->CurrentStyle() == Button::Style::Main) ||
               (child->Filled() && !child->Get<Backdrop>() && HasMain(*child));
    };
    return std::any_of(object.Children().begin(), object.Children().end(), is_main);
}

// Makes one button of a window gold, unless a layout file has chosen one.
void ChooseMain(const SceneObject& window) {
    if (HasMain(window)) return;
    std::vector<Button*> buttons;
    AddButtons(window, buttons);
    std::erase_if(buttons, [](Button* button) {
        return button->CurrentStyle() != Button::Style::Plain || Closes(WordsOfName(button->Object().Name()));
    });
    Button* main = MainAmong(buttons);
    if (!main) return;
    main->SetStyle(Button::Style::Main);
    for (SceneObject* child : main->Object().Children()) {
        if (auto* text = child->Get<Text>()) text->SetColor(look::text_on_gold);
    }
}

// Finds the title, the button that closes it, and those that belong to the lower right.
void ChooseParts(SceneObject& window, const std::string& title, std::string_view family) {
    FormItem* head = nullptr;
    bool closes = false;
    std::vector<FormItem*> actions;
    for (SceneObject* child : window.Children()) {
        auto* item = child->Get<FormItem>();
        if (!item || !item->Enabled()) continue;
        const Words words = WordsOfName(child->Name());
        if (!head && item->part == Part::Line && HasAny(words, {"title"})) {
            head = item;
        } else if (!closes && item->part == Part::Button && Closes(words)) {
            closes = true;
            item->part = Part::Close;
        } else if (item->part == Part::Button) {
            actions.push_back(item);
        }
    }
    for (FormItem* item : actions) {
        const bool is_main = item->Object().Get<Button>()->CurrentStyle() == Button::Style::Main;
        if (is_main) item->Object().MoveToFront();  // the last one
        if (is_main || actions.size() <= 5) item->part = Part::Action;
    }
    if (!head) head = &AddItem(AddWidget<Text>(window, title_name, AreaLayout()).Object(), Part::Title);
    head->part = Part::Title;
    if (head->styled) return;
    const std::string caption = Captions::Current().For(title, family).text;
    head->Object().Get<Text>()->SetValue(caption.empty() ? title : caption);
    head->Object().Get<Text>()->SetStyle({.size = look::title_size});
}

void ViewBuilder::FinishWindow(const ViewParts& parts, const std::string& title) {
    SceneObject& object = *parts.object;
    if (parts.backdrop.find('/') != std::string::npos) {
        object.Add<Backdrop>(parts.backdrop);
    } else if (parts.backdrop != "none") {
        object.Add<Backdrop>(parts.backdrop == "sky" ? Backdrop::Style::Sky : Backdrop::Style::Dim);
    }
    object.Add<AnsweredByKeys>();
    ChooseMain(object);
    auto& layout = object.Add<FormLayout>();
    if (!parts.framed) return;

    ChooseParts(object, title, parts.family);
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
        const bool is_row = item && item->Enabled() && item->part > Part::Tab && item->part < Part::Scroll;
        if (is_row) child->SetParent(&content);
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
        const bool is_large = item->part == Part::Cell && item->wanted != Vec2();
        if (item->part == Part::Cell && !is_large) {
            ++pictures;
        } else if (item->part == Part::Line) {
            ++lines;
        } else if (item->part == Part::Mark) {
            ++marks;
        } else if (item->part == Part::Button) {
            ++buttons;
        } else {
            return Shape::Rows;
        }
    }
    const bool is_tile = pictures == 1 && lines <= 3 && marks <= 2 && buttons == 0;
    if (is_tile && setting != Setting::Entry) return Shape::Tile;
    // What is left between pictures and buttons for the second line of texts, in a rather narrow list.
    const int room = 330 - 56 * pictures - 60 * marks - 120 * buttons;
    return room >= std::max(112, 64 * (lines - 1)) ? Shape::Entry : Shape::Rows;
}

// The button of a whole row or tile, which lies behind the rest of it.
void SpreadOwnButton(SceneObject& object) {
    for (SceneObject* child : object.Children()) {
        auto* item = child->Get<FormItem>();
        if (!item || !item->Enabled() || item->part != Part::Button) continue;
        const Words words = WordsOfName(child->Name());
        const bool says_nothing = std::all_of(words.begin(), words.end(), IsKindOfWidget);
        if (!says_nothing && !HasAny(words, {"self"})) continue;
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

// Texts of an entry or a tile are smaller, and in a tile they have no labels.
void FitTexts(SceneObject& object, FormLayout::Shape shape) {
    bool first = true;
    for (SceneObject* child : object.Children()) {
        auto* item = child->Get<FormItem>();
        if (!item || !item->Enabled() || item->part != Part::Line) continue;
        auto& text = *child->Get<Text>();
        Text::Style style = text.CurrentStyle();
        if (shape == FormLayout::Shape::Tile) {
            if (SceneObject* label = child->Find(label_name)) label->DestroyNow();
            item->before = {};
            style.align_x = AlignX::Center;
            style.size = look::body_size;
        } else if (!std::exchange(first, false)) {
            style.size = look::note_size;
            style.color = look::note;
        }
        if (!item->styled) text.SetStyle(style);
    }
}

// What somebody opens on a screen. Escape closes it before the screen, if it has a button for that.
void ViewBuilder::CloseFirst(SceneObject& panel) {
    const auto closes = [](const SceneObject* child) {
        const auto* button = child->Get<Button>();
        return button && button->Closes();
    };
    if (std::ranges::any_of(panel.Children(), closes)) panel.Add<AnsweredByKeys>();
}

void ViewBuilder::FinishBlock(const ViewParts& parts, FormLayout::Shape shape) {
    SceneObject& object = *parts.object;
    if (parts.has_panel) object.Add<Panel>(Panel::Style::Row);
    object.Add<FormLayout>(shape);
    if (shape != FormLayout::Shape::Rows) FitTexts(object, shape);
    for (SceneObject* child : object.Children()) {
        auto* item = child->Get<FormItem>();
        // Lists have no side of their own here.
        if (item && item->part == Part::List) item->part = Part::Rows;
    }

    Area& area = *Area::Of(object);
    area.SetFit(Area::Fit::Height);
    if (parts.size == Vec2() && shape == FormLayout::Shape::Rows) return;
    // Nothing in it grows.
    area.FitNow();
    area.SetFit(Area::Fit::Neither);
    if (parts.size == Vec2()) return;
    // The entry of a list stays as wide as the list.
    const AreaLayout layout = area.Layout();
    const bool stretches = layout.anchor_min.x != layout.anchor_max.x;
    area.SetSize({stretches ? area.Size().x : parts.size.x, parts.size.y});
}

void ViewBuilder::Finish(const ViewParts& parts, const std::string& title, Setting setting) {
    switch (setting) {
        case Setting::Layer:
            // What has buttons of its own is a screen, and the rest keeps out of the way.
            for (const SceneObject* child : parts.object->Children()) {
                if (child->Active() && child->Get<Button>()) return FinishWindow(parts, title);
            }
            [[fallthrough]];
        case Setting::Canvas:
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

static View& MakeAs(Setting setting, SceneObject& object, const WidgetClass& view) {
    const bool was_active = object.Active();
    object.SetActive(false);
    ViewParts parts;
    View& made = ViewBuilder().Build(object, view, setting, parts);
    object.SetActive(was_active);
    return made;
}

View& MakeView(SceneObject& object, const WidgetClass& view) {
    if (object.Get<Canvas>()) return MakeAs(Setting::Canvas, object, view);
    object.GetOrAdd<Area>().SetLayout(AreaLayout::Fill());
    return MakeAs(Setting::Window, object, view);
}

View& MakeBlock(SceneObject& object, const WidgetClass& view) {
    object.GetOrAdd<Area>().SetLayout(AreaLayout::At(0, 0, 0, 0));
    return MakeAs(Setting::Block, object, view);
}

void FillView(View& view, const std::string& name, std::string_view layout) {
    view.Object().GetOrAdd<Area>().SetLayout(AreaLayout::Fill());
    ViewBuilder().FillMade(view, name, layout, Setting::Window);
}

void FillBlock(View& view, const std::string& name, std::string_view layout) {
    view.Object().GetOrAdd<Area>().SetLayout(AreaLayout::At(0, 0, 0, 0));
    ViewBuilder().FillMade(view, name, layout, Setting::Block);
}

void DefineView(const std::string& address, const WidgetClass& view) {
    Assets::Current().DefineTemplate(address, [&view](SceneObject& root, const std::string&) {
        MakeView(root, view);
        root.SetActive(!view.starts_hidden);
    });
}

}  // namespace engine
