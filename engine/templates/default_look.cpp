/*
 * Fills widgets with texts, icons and styles drawn from their class and the words of their names,
 * and gives them a FormItem for their place in a form. Dress finds the function for the widget's
 * class in a table; DressMark needs no widget. BadgeOn compares the names of two objects to tell
 * whether one is a caption, a dot or a mark of choice on the other. DressBadge carries this out
 * and reworks what the holder got when it was dressed, so the holder has to be dressed first.
 */
#include "engine/templates/default_look.h"

#include <algorithm>
#include <typeindex>
#include <unordered_map>

#include "engine/assets/assets.h"
#include "engine/assets/placeholder.h"
#include "engine/templates/captions.h"
#include "engine/templates/fields.h"
#include "engine/templates/flat_figure.h"
#include "engine/templates/form_layout.h"
#include "engine/templates/view_parts.h"
#include "engine/ui/control.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/input_field.h"
#include "engine/ui/look.h"
#include "engine/ui/text.h"

namespace engine {

namespace {

using look::Panel;
using Part = FormItem::Part;

// ---- labels of what cannot say itself what it is. They answer the room that they take.

Text::Style NoteStyle(AlignX align = AlignX::Left) {
    return {.size = look::note_size, .color = look::note, .align_x = align};
}

Vec2 AddLabelAbove(SceneObject& object, const std::string& text) {
    constexpr float height = 22;
    // The label's lower edge sits on the widget's upper one, so it lies outside the widget. The
    // height returned goes to FormItem as room before it.
    const AreaLayout above = {
        .anchor_min = {0, 1}, .anchor_max = {1, 1}, .pivot = {0.5f, 0}, .size = {0, height}};
    AddWidget<Text>(object, label_name, above, text, NoteStyle());
    return {0, height};
}

Vec2 AddLabelBeside(SceneObject& object, const std::string& text) {
    // Made with an empty layout first, since the width depends on the text. A text of 80 gets 92,
    // one of 120 stops at 110. The label lies outside, left of the widget.
    auto& label = AddWidget<Text>(object, label_name, AreaLayout(), text, NoteStyle());
    const float width = std::min(110.0f, label.PreferredWidth() + 12);
    Area::Of(label.Object())
        ->SetLayout({.anchor_min = {0, 0}, .anchor_max = {0, 1}, .pivot = {1, 0.5f}, .size = {width, 0}});
    return {width, 0};
}

// ---- one for each class of widgets

struct Dressed {
    SceneObject& object;
    Words words;
    Meaning meaning;

    void Add(Part part, Vec2 before = {}, Vec2 size = {}) const { object.Add<FormItem>(part, before, size); }
};

void DressText(const Dressed& it, Text& text) {
    // Tested first, so "title_desc" becomes a block of many lines and not a single one.
    if (HasAny(it.words, {"desc", "des", "describe", "content", "tip", "tips", "info", "detail", "details",
                          "message", "msg", "notice", "explain", "error", "note"})) {
        text.SetValue(it.meaning.text);
        text.SetStyle({.color = look::note, .align_y = AlignY::Top, .lines = Text::any_number});
        Area::Of(it.object)->SetFit(Area::Fit::Height);
        it.Add(Part::Words);
    } else if (it.meaning.text.empty() || HasAny(it.words, {"title", "name", "label"})) {
        text.SetValue(it.meaning.text);
        text.SetStyle({.size = look::button_size});
        it.Add(Part::Line);
    } else {
        // The name tells what the value is about, not the value: "price_text" gets its caption
        // beside it, and a dash holds the place of the value.
        text.SetValue("–");
        it.Add(Part::Line, AddLabelBeside(it.object, it.meaning.text));
    }
}

void DressButton(const Dressed& it, Button& button) {
    if (Closes(it.words)) {
        button.SetStyle(Button::Style::Quiet);
        button.SetIcon("cross");
    } else {
        button.SetLabel(it.meaning.text);
        button.SetIcon(it.meaning.icon);
    }
    // Wider than the test above: "cancel_button" keeps its caption and icon but counts as closing
    // too.
    button.SetCloses(Closes(it.words) || HasAny(it.words, {"cancel", "cancle"}));
    it.Add(Part::Button);
}

void DressPicture(const Dressed& it, Picture& picture) {
    // Else a picture lying over a button would take its touches.
    picture.SetBlocksTouches(false);
    if (HasAny(it.words, {"bar", "progress", "fill"})) {
        picture.SetSprite({.name = "bar", .texture = Assets::Current().BuiltIn<Texture>("engine/white")});
        picture.SetTint(look::gold);
        it.Add(Part::Field, AddLabelAbove(it.object, it.meaning.text), {0, 12});
        return;
    }
    const std::string& icon = it.meaning.icon;
    // Without an icon among the known words, the placeholder for the name supplies one.
    picture.SetSprite({.name = icon.empty() ? PlaceholderFor(it.object.Name()).icon : icon});
    it.Add(Part::Cell);
}

void DressToggle(const Dressed& it, Toggle&) {
    AddWidget<Text>(it.object, label_name, AreaLayout::Fill(34), it.meaning.text);
    it.Add(Part::Field, {}, {0, 44});
}

void DressInput(const Dressed& it, InputField& input) {
    input.SetPlaceholder(it.meaning.text);
    if (HasAny(it.words, {"password", "pwd"})) input.SetContent(InputField::Content::Password);
    it.Add(Part::Field);
}

void DressSlider(const Dressed& it, Slider&) {
    it.Add(Part::Field, AddLabelAbove(it.object, it.meaning.text), {0, 44});
}

void DressDropDown(const Dressed& it, DropDown&) {
    it.Add(Part::Field, AddLabelAbove(it.object, it.meaning.text));
}

void DressBar(const Dressed& it, ProgressBar&) {
    it.Add(Part::Field, AddLabelAbove(it.object, it.meaning.text), {0, 12});
}

void DressFigure(const Dressed& it, Figure&) {
    FlatFigure::Build(it.object, it.object.Name());
    it.Add(Part::Cell, {}, {132, 132});
}

using Dresser = void (*)(const Dressed& it, Component& widget);
template <class T, void (*dress)(const Dressed&, T&)>
std::pair<const std::type_index, Dresser> DressedBy() {
    // The cast is unchecked. It holds because the function is stored under typeid(T), so Dress
    // must be given a widget of the very class that it looks up. Without a capture the lambda
    // turns into a plain function pointer.
    return {typeid(T), [](const Dressed& it, Component& widget) { dress(it, static_cast<T&>(widget)); }};
}
const std::unordered_map<std::type_index, Dresser>& Dressers() {
    // Made at the first call and not destroyed, so it can still be used while other statics are
    // torn down at exit.
    static const auto& dressers = *new std::unordered_map<std::type_index, Dresser>{
        DressedBy<Text, DressText>(),         DressedBy<Button, DressButton>(),
        DressedBy<Picture, DressPicture>(),   DressedBy<Toggle, DressToggle>(),
        DressedBy<InputField, DressInput>(),  DressedBy<Slider, DressSlider>(),
        DressedBy<DropDown, DressDropDown>(), DressedBy<ProgressBar, DressBar>(),
        DressedBy<Figure, DressFigure>(),
    };
    return dressers;
}

// ---- badges

class GoldOutline final : public Graphic {
  public:
    // It covers the whole button, which has to go on getting its touches.
    GoldOutline() { SetBlocksTouches(false); }

  protected:
    void Paint(const Sheet& sheet) override {
        const Color clear = look::gold.WithAlpha(0);
        sheet.list.Box(sheet.area,
                       {clear, look::gold.WithAlpha(0.25f), sheet.Size(9), look::gold, sheet.Line(2)});
    }
};

void AddDot(SceneObject& object) {
    auto& dot = object.Add<Picture>(Sprite{.name = "plain-circle"});
    dot.SetTint(look::bad);
    dot.SetBlocksTouches(false);
}

constexpr std::string_view words_for_chosen[] = {"choose", "chosen", "choosed",
                                                 "chose",  "select", "selected"};
constexpr std::string_view words_for_dots[] = {"red", "reddot", "redpoint", "dot"};

// What is left says which thing it is: "ok" of "ok_button".
Words WordsWithout(std::string_view name, std::span<const std::string_view> others) {
    Words words = WordsOfName(name);
    // "btn_choose_sound" without the words for choosing leaves sound. The order is kept, and
    // BadgeOn relies on it when it compares two lists.
    std::erase_if(words,
                  [&](const std::string& word) { return IsKindOfWidget(word) || HasAny({word}, others); });
    return words;
}

}  // namespace

bool HasAny(const Words& words, std::span<const std::string_view> wanted) {
    return std::any_of(words.begin(), words.end(), [&](const std::string& word) {
        return std::find(wanted.begin(), wanted.end(), word) != wanted.end();
    });
}

bool Closes(const Words& words) {
    // The closing word has to be the only one besides kinds of widgets: "close_btn" closes,
    // "back_to_city" doesn't, as three words count.
    return HasAny(words, {"close", "back", "return", "exit"}) &&
           std::count_if(words.begin(), words.end(),
                         [](const std::string& word) { return !IsKindOfWidget(word); }) == 1;
}

bool Dress(SceneObject& object, Component& widget, const WidgetClass& about, std::string_view family) {
    const auto dresser = Dressers().find(*about.type);
    // A class without an entry leaves the object as it was, and the caller learns it from the
    // false.
    if (dresser == Dressers().end()) return false;
    dresser->second({object, WordsOfName(object.Name()), Captions::Current().For(object.Name(), family)},
                    widget);
    return true;
}

void DressMark(SceneObject& object, std::string_view family) {
    // One such word is enough here, whatever the others are.
    if (HasAny(WordsOfName(object.Name()), words_for_dots)) {
        AddDot(object);
        object.Add<FormItem>(Part::Mark, Vec2(), Vec2{14, 14});
        return;
    }
    object.Add<Panel>(Panel::Style::Sunken).SetBlocksTouches(false);
    AddWidget<Text>(object, label_name, AreaLayout::Fill(6, 0, 6, 0),
                    Captions::Current().For(object.Name(), family).text, NoteStyle(AlignX::Center));
    object.Add<FormItem>(Part::Mark);
}

Badge BadgeOn(std::string_view holder, const WidgetClass& holder_class, std::string_view name,
              const WidgetClass& about) {
    const bool on_button = *holder_class.type == typeid(Button);
    const auto belongs = [&](std::span<const std::string_view> others) {
        const Words words = WordsWithout(name, others);
        // Names made of kinds alone, such as "text", leave nothing and belong to no holder; else
        // two empty lists would count as equal. "ok_text" belongs to "ok_button", as both leave
        // ok.
        return !words.empty() && words == WordsWithout(holder, others);
    };
    if (*about.type == typeid(Text)) {
        const bool can_hold = on_button || *holder_class.type == typeid(SceneObject);
        return can_hold && belongs({}) ? Badge::Caption : Badge::None;
    }
    if (*about.type != typeid(SceneObject) || !on_button) return Badge::None;
    const Words words = WordsOfName(name);
    // The words are taken out of both names, so "sound_select" fits "btn_choose_sound". A bare
    // "select" leaves nothing to compare and is no badge.
    if (HasAny(words, words_for_chosen) && belongs(words_for_chosen)) return Badge::Chosen;
    if (HasAny(words, words_for_dots) && belongs(words_for_dots)) return Badge::Dot;
    return Badge::None;
}

Component* DressBadge(SceneObject& object, SceneObject& holder, Badge badge, std::string_view family) {
    Area& area = object.GetOrAdd<Area>();
    if (badge == Badge::Chosen) {
        area.SetLayout(AreaLayout::Fill());
        object.Add<GoldOutline>();
        // Off at first: the outline shows once the object is made active.
        object.SetActive(false);
        if (auto* item = holder.Get<FormItem>()) item->part = Part::Tab;
        // "btn_choose_sound" chooses the sounds.
        std::string name;
        // The underscore lets the words be split again. "btn_choose_sound" asks for "sound_", so
        // the word for choosing drops out of the label that Dress gave.
        for (const std::string& word : WordsWithout(holder.Name(), words_for_chosen)) name += word + '_';
        if (auto* button = holder.Get<Button>()) button->SetLabel(Captions::Current().For(name, family).text);
        return nullptr;
    }
    if (badge == Badge::Dot) {
        area.SetLayout({.anchor_min = {1, 1}, .anchor_max = {1, 1}, .position = {-9, -9}, .size = {12, 12}});
        AddDot(object);
        return nullptr;
    }
    area.SetLayout(AreaLayout::Fill(8, 0, 8, 0));
    auto& text = object.Add<Text>("", Text::Style{.size = look::button_size, .align_x = AlignX::Center});
    // The new text takes over what the button says. The label is read before it is cleared, and
    // cleared so that it doesn't show twice; the icon goes too.
    if (auto* button = holder.Get<Button>()) {
        text.SetValue(button->Label());
        button->SetLabel("");
        button->SetIcon("");
    } else if (SceneObject* label = holder.Find(label_name)) {
        // Replaces the label that DressMark made, whose value has to be read before it is
        // destroyed.
        text.SetValue(label->Get<Text>()->Value());
        text.SetStyle({.size = look::note_size, .align_x = AlignX::Center});
        label->DestroyNow();
    }
    return &text;
}

}  // namespace engine
