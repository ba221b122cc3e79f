#include <charconv>
#include <cmath>
#include <optional>

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/flat_figure.h"
#include "engine/templates/form_layout.h"
#include "engine/templates/painted_picture.h"
#include "engine/templates/picture_loader.h"
#include "engine/templates/text_card.h"
#include "engine/templates/view_parts.h"
#include "engine/ui/control.h"
#include "engine/ui/input_field.h"
#include "engine/ui/layout_group.h"
#include "engine/ui/list_view.h"
#include "engine/ui/look.h"
#include "engine/ui/text.h"
#include "engine/ui/touch_shape.h"

namespace engine {

namespace {

using look::Panel;

template <class T>
struct Named {
    std::string_view name;
    T value;
};
template <class T, size_t count>
std::optional<T> Find(const Named<T> (&rows)[count], std::string_view name) {
    for (const Named<T>& row : rows) {
        if (row.name == name) return row.value;
    }
    return {};
}

constexpr Named<Button::Style> button_styles[] = {
    {"plain", Button::Style::Plain}, {"main", Button::Style::Main},     {"quiet", Button::Style::Quiet},
    {"row", Button::Style::Row},     {"chosen", Button::Style::Chosen}, {"unseen", Button::Style::Unseen},
};
constexpr Named<Panel::Style> panel_styles[] = {
    {"window", Panel::Style::Window}, {"sunken", Panel::Style::Sunken}, {"row", Panel::Style::Row},
    {"chosen", Panel::Style::Chosen}, {"head", Panel::Style::Head},     {"fade", Panel::Style::Fade},
    {"bar", Panel::Style::Bar},       {"badge", Panel::Style::Badge},   {"heard", Panel::Style::Heard},
    {"said", Panel::Style::Said},
};
constexpr Named<AlignX> aligns[] = {
    {"left", AlignX::Left}, {"center", AlignX::Center}, {"right", AlignX::Right}};
constexpr Named<bool> answers[] = {{"yes", true}, {"no", false}};

struct Anchors {
    Vec2 min;
    Vec2 max;
};
constexpr Named<Anchors> pins[] = {
    {"center", {{0.5f, 0.5f}, {0.5f, 0.5f}}}, {"left", {{0, 0.5f}, {0, 0.5f}}},
    {"right", {{1, 0.5f}, {1, 0.5f}}},        {"top", {{0.5f, 1}, {0.5f, 1}}},
    {"bottom", {{0.5f, 0}, {0.5f, 0}}},       {"top-left", {{0, 1}, {0, 1}}},
    {"top-right", {{1, 1}, {1, 1}}},          {"bottom-left", {{0, 0}, {0, 0}}},
    {"bottom-right", {{1, 0}, {1, 0}}},       {"fill", {{0, 0}, {1, 1}}},
    {"wide", {{0, 0.5f}, {1, 0.5f}}},         {"high", {{0.5f, 0}, {0.5f, 1}}},
    {"bottom-wide", {{0, 0}, {1, 0}}},        {"top-wide", {{0, 1}, {1, 1}}},
    {"left-high", {{0, 0}, {0, 1}}},          {"right-high", {{1, 0}, {1, 1}}},
};

// "1,2.5,3", or nothing when a part is no number, or so large that drawing it would never end.
std::vector<float> NumbersIn(std::string_view text) {
    constexpr float largest = 100'000;
    std::vector<float> numbers;
    for (const char* next = text.data(); next <= text.data() + text.size(); ++next) {
        const auto [end, problem] = std::from_chars(next, text.data() + text.size(), numbers.emplace_back());
        if (problem != std::errc() || (end != text.data() + text.size() && *end != ',')) return {};
        if (!(std::abs(numbers.back()) <= largest)) return {};  // "nan", too
        next = end;
    }
    return numbers;
}

// By its name, or by the shares of the width, and perhaps of the height, that its edges keep to.
std::optional<Anchors> PinOf(const std::string& value) {
    if (const std::optional<Anchors> named = Find(pins, value)) return named;
    std::vector<float> edges = NumbersIn(value);
    if (edges.size() == 2) edges.insert(edges.end(), 2, 0.5f);
    const auto are_shares = [](float from, float to) { return from >= 0 && from <= to && to <= 1; };
    if (edges.size() != 4 || !are_shares(edges[0], edges[1]) || !are_shares(edges[2], edges[3])) return {};
    return Anchors{{edges[0], edges[2]}, {edges[1], edges[3]}};
}

// The client's own colours have names: whoever changes one of them changes all layouts.
constexpr Named<Color> colors[] = {
    {"text", look::text},           {"soft_text", look::soft_text},
    {"note", look::note},           {"gold", look::gold},
    {"dark_gold", look::dark_gold}, {"text_on_gold", look::text_on_gold},
    {"line", look::line},           {"field", look::field},
    {"good", look::good},           {"bad", look::bad},
    {"quality0", look::quality[0]}, {"quality1", look::quality[1]},
    {"quality2", look::quality[2]}, {"quality3", look::quality[3]},
};

// A name, or "#rrggbb" with or without two more digits for what shines through.
std::optional<Color> ColorIn(std::string_view text) {
    if (const std::optional<Color> named = Find(colors, text)) return named;
    constexpr size_t opaque = 7, translucent = 9;
    uint32_t number = 0;
    if ((text.size() != opaque && text.size() != translucent) || text[0] != '#') return {};
    const auto [end, problem] = std::from_chars(text.data() + 1, text.data() + text.size(), number, 16);
    if (problem != std::errc() || end != text.data() + text.size()) return {};
    if (text.size() == opaque) return Hex(number);
    return Hex(number >> 8, static_cast<float>(number & 0xff) / 0xff);
}

// ---- what a line can say of a widget; false when it isn't for one like this, or the value makes no sense

// The text of a text widget, or the one that labels another widget.
Text* TextOn(SceneObject& object) {
    auto* own = object.Get<Text>();
    return own ? own : object.GetBelow<Text>(true);
}

void MarkStyled(SceneObject& object) {
    if (auto* item = object.Get<FormItem>()) item->styled = true;
}

template <class Change>
bool Restyle(SceneObject& object, Change change) {
    Text* text = TextOn(object);
    if (!text) return false;
    Text::Style style = text->CurrentStyle();
    if (!change(style)) return false;
    text->SetStyle(style);
    MarkStyled(object);
    return true;
}

bool SetText(SceneObject& object, const std::string& value) {
    Text* text = TextOn(object);
    // In place of its cross.
    if (auto* button = object.Get<Button>(); button && button->Icon() == "cross" && !value.empty()) {
        button->SetIcon("");
    }
    if (auto* input = object.Get<InputField>()) {
        input->SetPlaceholder(value);
    } else if (auto* list = object.Get<ListView>()) {
        list->SetEmptyText(value);
    } else if (auto* button = object.Get<Button>(); button && (!text || !button->Label().empty())) {
        button->SetLabel(value);  // texts of other things may lie on it
    } else if (text) {
        text->SetValue(value);
        MarkStyled(object);
    } else {
        return value.empty();  // there is none
    }
    return true;
}

bool SetIcon(SceneObject& object, const std::string& value) {
    if (auto* button = object.Get<Button>()) {
        button->SetIcon(value);
    } else if (auto* picture = object.Get<Picture>()) {
        picture->SetSprite({.name = value});
    } else {
        return false;
    }
    return true;
}

bool SetPicture(SceneObject& object, const std::string& value) {
    auto* picture = object.Get<Picture>();
    auto* painted = object.Get<PaintedPicture>();
    if (picture) PictureLoader::Of(*picture).Show(value);
    if (painted) painted->SetAddress(value);
    return picture || painted;
}

bool SetRound(SceneObject& object, const std::string& value) {
    auto* picture = object.Get<Picture>();
    auto* painted = object.Get<PaintedPicture>();
    const std::vector<float> radius = NumbersIn(value);
    if (radius.size() != 1) return false;
    if (picture) picture->SetRadius(radius[0]);
    if (painted) painted->SetRadius(radius[0]);
    return picture || painted;
}

bool SetUnless(SceneObject& object, const std::string& value) {
    object.Add<StandsInFor>(value);
    return true;
}

bool SetGap(SceneObject& object, const std::string& value) {
    const std::vector<float> gap = NumbersIn(value);
    if (gap.size() != 1) return false;
    Stack* column = object.Get<Stack>();
    (column ? *column : object.Add<Stack>(Stack::Direction::Right)).spacing = gap[0];
    return true;
}

bool SetFigure(SceneObject& object, const std::string& value) {
    if (SceneObject* body = object.Find("body")) body->DestroyNow();
    FlatFigure::Build(object, value);
    return true;
}

bool SetFont(SceneObject& object, const std::string& value) {
    const std::vector<float> size = NumbersIn(value);
    return size.size() == 1 &&
           Restyle(object, [&](Text::Style& style) { return (style.size = size[0]) > 0; });
}

bool SetOutline(SceneObject& object, const std::string& value) {
    const std::vector<float> width = NumbersIn(value);
    return width.size() == 1 &&
           Restyle(object, [&](Text::Style& style) { return (style.outline = width[0]) >= 0; });
}

bool SetColor(SceneObject& object, const std::string& value) {
    auto* picture = object.Get<Picture>();
    const size_t comma = value.find(',');
    const std::optional<Color> color = ColorIn(std::string_view(value).substr(0, comma));
    const std::optional<Color> lower =
        comma == std::string::npos ? color : ColorIn(std::string_view(value).substr(comma + 1));
    if (!color || !lower || (lower != color && !picture)) return false;
    if (picture) {
        picture->SetTint(*lower);
        picture->SetUpperTint(lower == color ? std::nullopt : color);
        return true;
    }
    if (auto* bar = object.Get<ProgressBar>()) {
        bar->SetColors(*color, *color);
        return true;
    }
    if (auto* painted = object.Get<PaintedPicture>()) {
        painted->SetTint(*color);
        return true;
    }
    return Restyle(object, [&](Text::Style& style) { return style.color = *color, true; });
}

bool SetMirror(SceneObject& object, const std::string& value) {
    auto* picture = object.Get<Picture>();
    const std::optional<bool> mirrored = Find(answers, value);
    if (picture && mirrored) picture->SetMirrored(*mirrored);
    return picture && mirrored;
}

bool SetWhole(SceneObject& object, const std::string& value) {
    auto* picture = object.Get<Picture>();
    const std::optional<bool> whole = Find(answers, value);
    if (picture && whole) picture->SetWhole(*whole);
    return picture && whole;
}

bool SetAlign(SceneObject& object, const std::string& value) {
    if (object.Get<Stack>()) return value == "end" || value == "center";  // see Place
    const std::optional<AlignX> align = Find(aligns, value);
    if (auto* pictures = object.Get<FormLayout>()) {
        pictures->SetCentred(align == AlignX::Center);
        return align && align != AlignX::Right;
    }
    return align && Restyle(object, [&](Text::Style& style) { return style.align_x = *align, true; });
}

bool SetLines(SceneObject& object, const std::string& value) {
    const std::vector<float> lines = NumbersIn(value);
    return lines.size() == 1 && Restyle(object, [&](Text::Style& style) {
               style.lines = static_cast<int>(lines[0]);
               if (style.lines > 1) style.align_y = AlignY::Top;
               return style.lines > 0;
           });
}

bool SetStyle(SceneObject& object, const std::string& value) {
    if (auto* button = object.Get<Button>()) {
        const std::optional<Button::Style> style = Find(button_styles, value);
        if (style) button->SetStyle(*style);
        if (Text* caption = TextOn(object); caption && style == Button::Style::Main) {
            caption->SetColor(look::text_on_gold);
        }
        return style.has_value();
    }
    auto* panel = object.Get<Panel>();
    // That of a window in the middle of the screen.
    SceneObject* frame = object.Find(frame_name);
    for (SceneObject* part : {frame, object.Find(title_name)}) {
        if (frame && part) part->DestroyNow();
    }
    if (value == "none") {
        // Without a frame its rows begin where those around it do.
        if (auto* rows = object.Get<FormLayout>()) rows->padding.left = rows->padding.right = 0;
        if (panel) panel->SetEnabled(false);
        // Views and mere objects have one only where they stand among other things.
        return panel || frame || object.Get<View>() || !object.Get<Graphic>();
    }
    const std::optional<Panel::Style> style = Find(panel_styles, value);
    if (style) (panel ? *panel : object.Add<Panel>()).SetStyle(*style);
    return style.has_value();
}

// On a canvas a mere object with buttons is taken for a window that somebody opens, and dims what is behind.
bool SetBackdrop(SceneObject& object, const std::string& value) {
    if (value != "none") return false;
    if (auto* backdrop = object.Get<Backdrop>()) backdrop->SetEnabled(false);
    return true;
}

bool SetLabel(SceneObject& object, const std::string& value) {
    SceneObject* label = object.Find(label_name);
    if (label) label->Get<Text>()->SetValue(value);
    auto* item = object.Get<FormItem>();
    if (item && value.empty()) item->before = {};
    return label || value.empty();
}

bool SetOn(SceneObject& object, const std::string& value) {
    auto* toggle = object.Get<Toggle>();
    const std::optional<bool> on = Find(answers, value);
    if (toggle && on) toggle->SetOnSilently(*on);
    return toggle && on;
}

bool SetCloses(SceneObject& object, const std::string& value) {
    auto* button = object.Get<Button>();
    const std::optional<bool> closes = Find(answers, value);
    if (button && closes) button->SetCloses(*closes);
    return button && closes;
}

bool SetHidden(SceneObject& object, const std::string& value) {
    const std::optional<bool> hidden = Find(answers, value);
    if (hidden) object.SetActive(!*hidden);
    return hidden.has_value();
}

using Setter = bool (*)(SceneObject& object, const std::string& value);
constexpr Named<Setter> setters[] = {
    {"text", SetText},     {"icon", SetIcon},         {"picture", SetPicture}, {"figure", SetFigure},
    {"font", SetFont},     {"color", SetColor},       {"align", SetAlign},     {"lines", SetLines},
    {"style", SetStyle},   {"outline", SetOutline},   {"label", SetLabel},     {"hidden", SetHidden},
    {"on", SetOn},         {"round", SetRound},       {"unless", SetUnless},   {"gap", SetGap},
    {"closes", SetCloses}, {"backdrop", SetBackdrop}, {"mirror", SetMirror},   {"whole", SetWhole},
};

using Adder = void (*)(SceneObject& object);
constexpr Named<Adder> adders[] = {
    {"panel", [](SceneObject& object) { object.Add<Panel>(); }},
    {"notice",
     [](SceneObject& object) {
         object.Add<Panel>();
         object.Add<TextCard>();
     }},
    {"text", [](SceneObject& object) { object.Add<Text>(); }},
    {"picture", [](SceneObject& object) { object.Add<Picture>().SetBlocksTouches(false); }},
    {"figure", [](SceneObject& object) { FlatFigure::Build(object, object.Name()); }},
    {"landscape", [](SceneObject& object) { object.Add<PaintedPicture>(PaintedPicture::Style::Landscape); }},
    {"card", [](SceneObject& object) { object.Add<PaintedPicture>(PaintedPicture::Style::Card); }},
    {"portrait", [](SceneObject& object) { object.Add<PaintedPicture>(PaintedPicture::Style::Portrait); }},
    {"group", [](SceneObject&) {}},
    {"column", [](SceneObject& object) { object.Add<Stack>(Stack::Direction::Down); }},
};

// Makes a window that scrolls narrower when there is little in it.
class AsWideAsContent final : public Component, public Measured {
  public:
    explicit AsWideAsContent(float most) : most_(most) {}

    Vec2 NaturalSize(float) override {
        Area& content = *Area::Of(Object().Child(0));
        content.FitNow();
        return {std::min(most_, content.Size().x), Area::Of(Object())->Size().y};
    }

  private:
    float most_;
};

// Around what is longer than its place it also catches touches beside what can be touched, as on a text.
class PullWindow final : public ScrollView, public TouchShape {
  public:
    using ScrollView::ScrollView;
    bool CatchesAt(Vec2) const override { return CanFollow({-1, 1}) || CanFollow({1, -1}); }
};

// ---- the lines

class LayoutReader {
  public:
    LayoutReader(ViewParts& view, const std::string& file) : file_(file) {
        levels_.push_back({-1, view.object, &view});
        sizes_[view.object] = {1280, 720};
    }

    void Read(const LayoutLine& line) {
        while (levels_.back().indent >= line.indent) levels_.pop_back();
        ViewParts& view = *levels_.back().view;
        if (line.name == "screen" && line.adds.empty()) {
            for (const auto& [key, value] : line.values) {
                if (!SetOfView(view, key, value)) Complain(line, key, value);
            }
            return;
        }
        SceneObject* object = line.adds.empty() ? FindWidget(line.name) : AddWidgetOf(line);
        if (!object) {
            // What is below it has nowhere to be.
            const char* what =
                line.adds.empty() ? ": the view has no widget named " : ": nothing is called +";
            LogWarning(file_, ':', line.number, what, line.adds.empty() ? line.name : line.adds);
            levels_.push_back({line.indent, levels_.back().object, &view});
            return;
        }
        SceneObject& above = *levels_.back().object;
        if (levels_.size() > 1 && !object->IsBelow(above)) MoveInto(above, *object);
        object->MoveToFront();
        for (const auto& [key, value] : line.values) {
            if (key == "at" || key == "pin" || key == "scrolls") continue;
            const std::optional<Setter> set = Find(setters, key);
            if (!set) {
                Complain(line, key, value);
            } else if (object->Filled() || *set == SetHidden) {
                if (!(*set)(*object, value)) Complain(line, key, value);
            } else {
                object->OnceFilled([set = *set, value = value,
                                    complaint = Complaint(line, key, value)](SceneObject& filled) {
                    if (!set(filled, value)) LogWarning(complaint);
                });
            }
        }
        Place(line, *object);
        const auto inner = view.views.find(object);
        levels_.push_back({line.indent, object, inner != view.views.end() ? &inner->second : &view});
    }

  private:
    struct Level {
        int indent;
        SceneObject* object;
        ViewParts* view;
    };

    std::string Complaint(const LayoutLine& line, const std::string& key, const std::string& value) const {
        return Concat(file_, ':', line.number, ": ", line.name, " can't have ", key, '=', value);
    }
    void Complain(const LayoutLine& line, const std::string& key, const std::string& value) const {
        LogWarning(Complaint(line, key, value));
    }

    static void MoveInto(SceneObject& above, SceneObject& object) {
        SceneObject* const before = object.Parent();
        object.SetParent(&above);
        // What was there to scroll this widget would go on catching touches.
        if (before->ChildCount() == 0 && before->Get<ScrollView>()) before->DestroyNow();
    }

    SceneObject* FindWidget(const std::string& name) const {
        for (size_t i = levels_.size(); i > 0; --i) {
            const auto found = levels_[i - 1].view->widgets.find(name);
            if (found != levels_[i - 1].view->widgets.end()) return found->second;
        }
        return nullptr;
    }

    SceneObject* AddWidgetOf(const LayoutLine& line) const {
        const std::optional<Adder> add = Find(adders, line.adds);
        if (!add) return nullptr;
        SceneObject& object = SceneObject::Make(line.name, *levels_.back().object);
        object.Add<Area>(AreaLayout::Fill());
        (*add)(object);
        return &object;
    }

    bool SetOfView(ViewParts& view, const std::string& key, const std::string& value) {
        if (key == "frame") {
            if (value == "none") view.framed = false;
            return value == "none";
        }
        if (key == "style") {
            view.has_panel = value != "none";
            return value == "none";
        }
        if (key == "backdrop") {
            view.backdrop = value;
            return value == "none" || value == "dim" || value == "sky" ||
                   value.find('/') != std::string::npos;
        }
        if (key == "others") return value == "absent";  // known before the widgets are made
        if (key == "size") {
            const std::vector<float> size = NumbersIn(value);
            if (size.size() != 2) return false;
            view.size = sizes_[view.object] = {size[0], size[1]};
            return true;
        }
        const auto field = view.values.find(key);
        return field != view.values.end() && field->second.Read(value);
    }

    void Place(const LayoutLine& line, SceneObject& object) {
        std::string at;
        std::string pin = "center";
        std::string align, scrolls;
        for (const auto& [key, value] : line.values) {
            if (key == "at") at = value;
            if (key == "pin") pin = value;
            if (key == "align") align = value;
            if (key == "scrolls") scrolls = value;
        }
        if (at.empty()) return;
        const std::vector<float> numbers = NumbersIn(at);
        const std::optional<Anchors> anchors = PinOf(pin);
        if (numbers.size() != 2 && numbers.size() != 4) return Complain(line, "at", at);
        if (!anchors) return Complain(line, "pin", pin);

        if (auto* item = object.Get<FormItem>()) item->SetEnabled(false);
        Area& area = object.GetOrAdd<Area>();
        const Vec2 size = numbers.size() == 4 ? Vec2{numbers[2], numbers[3]} : area.Size();
        if (numbers.size() == 4) {
            area.SetFit(object.Get<TextCard>() ? Area::Fit::Height : Area::Fit::Neither);
        }
        const Vec2 room = SizeOf(*object.Parent());
        const Vec2 center = {numbers[0] + size.x / 2, room.y - numbers[1] - size.y / 2};
        area.SetLayout({.anchor_min = anchors->min,
                        .anchor_max = anchors->max,
                        .position = center - room * (anchors->min + anchors->max) / 2,
                        .size = size - room * (anchors->max - anchors->min)});
        sizes_[&object] = size;
        // What grows with its content does so from there.
        const auto hold = [&](Vec2 pivot) {
            AreaLayout layout = area.Layout();
            layout.position += size * (pivot - layout.pivot);
            layout.pivot = pivot;
            area.SetLayout(layout);
        };
        if (object.Get<TextCard>()) hold({0.5f, (anchors->min.y + anchors->max.y) / 2});
        if (!scrolls.empty()) {
            const auto* list = object.Get<ListView>();
            if (scrolls == "sideways" && list && !list->Vertical()) return;  // it has been made so
            if (scrolls != "yes" || !object.Get<Stack>()) return Complain(line, "scrolls", scrolls);
            return line.adds == "column" ? LetScrollDown(area) : LetScroll(area, align == "center");
        }
        if ((align != "end" && align != "center") || !object.Get<Stack>()) return;
        // As large as what is in it, from its lower right corner or its middle.
        if (align == "end") hold({1, 0});
        area.SetFit(line.adds == "column" ? Area::Fit::Height : Area::Fit::Width);
    }

    // A window that takes the place of what the player is to pull.
    static SceneObject& PutBehindWindow(Area& content, ScrollView::Axes axes) {
        SceneObject& object = content.Object();
        const Vec2 size = content.Size();
        SceneObject& window = SceneObject::Make("scroll", *object.Parent());
        window.Add<Area>(content.Layout());
        window.Add<PullWindow>(axes);
        object.SetParent(&window);
        content.SetLayout({.anchor_min = {0, 1}, .anchor_max = {0, 1}, .pivot = {0, 1}, .size = size});
        return window;
    }

    // A centred row has a window that is only as wide as itself.
    static void LetScroll(Area& row, bool centred) {
        const float most = row.Size().x;
        SceneObject& window = PutBehindWindow(row, ScrollView::Axes::Horizontal);
        row.SetFit(Area::Fit::Width);
        if (auto* form = row.Object().Get<FormLayout>()) form->SetEnabled(false);
        if (!centred) return;
        window.Add<AsWideAsContent>(most);
        Area::Of(window)->SetFit(Area::Fit::Width);
    }

    static void LetScrollDown(Area& column) {
        PutBehindWindow(column, ScrollView::Axes::Vertical);
        column.SetFit(Area::Fit::Height);
    }

    // As in the design.
    Vec2 SizeOf(const SceneObject& object) const {
        const auto known = sizes_.find(&object);
        const Area* area = Area::Of(object);
        return known != sizes_.end() ? known->second : area ? area->Size() : Vec2();
    }

    const std::string& file_;
    std::vector<Level> levels_;
    std::map<const SceneObject*, Vec2> sizes_;
};

}  // namespace

void ApplyLayout(ViewParts& view, const std::vector<LayoutLine>& lines, const std::string& file) {
    LayoutReader reader(view, file);
    for (const LayoutLine& line : lines) reader.Read(line);
}

}  // namespace engine
