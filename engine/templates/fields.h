#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <initializer_list>
#include <span>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <typeinfo>
#include <vector>

#include "engine/core/code_place.h"
#include "engine/templates/view.h"
#include "engine/ui/picture.h"
#include "engine/ui/widget.h"

// clang-format off

// The fields that the template of a view fills, in the order in which they are to be seen. The type of a
// field says what is made for it:
//
//     Widget<Button>, Widget<Text>...   that widget
//     Widget<SceneObject>               something that is shown and hidden; In(field, ...) puts others into it
//     Widget<SomeView>                  that view with all its own fields; or, when it's being built around
//                                       this one, a reference back to it
//     Template<SomeView>                the same, hidden: the view copies it
//     Widget<SomeListAdapter>           a list, with all its row templates
//     std::array, std::vector of those  so many of them; of an empty vector four
//     bool, int, std::string, Sprite... a value that a layout file may set
//
// A view that adds fields to those of its base writes the function itself:
//
//     void RoomUI::ListFields(FieldList& list) {
//         BasicRoomUI::ListFields(list);
//         list.Add(NAMED_FIELDS(ready_button, In(seats_gob, seats)));
//     }
#define FIELDS(Class, ...) \
    void Class::ListFields(::engine::FieldList& list) { list.Add(NAMED_FIELDS(__VA_ARGS__)); } \
    static_assert(true, "takes the semicolon")
#define NAMED_FIELDS(...) #__VA_ARGS__, {__VA_ARGS__}
// clang-format on

namespace engine {

// A visible copy below the parent, or beside the original.
SceneObject& CopyTemplate(const SceneObject& original, SceneObject* parent);

// Of a hidden object that the view copies for each thing it shows.
template <class T>
class Template : public Widget<T> {
  public:
    using Widget<T>::Widget;

    T& Copy(SceneObject* parent = nullptr) const {
        return *CopyTemplate((*this)->Object(), parent).template Get<T>();
    }
};
template <>
class Template<SceneObject> : public Widget<SceneObject> {
  public:
    using Widget<SceneObject>::Widget;

    SceneObject& Copy(SceneObject* parent = nullptr) const { return CopyTemplate(**this, parent); }
};

struct WidgetClass;

// What the compiler knows of a class of widgets.
struct WidgetFacts {
    const std::type_info* type = nullptr;
    Component* (*add)(SceneObject& object) = nullptr;  // null for a mere object
    void* (*cast)(Component& component) = nullptr;     // null when it's none of these; for a mere object
    bool is_view = false;
    bool starts_hidden = false;  // see StartsHidden
    bool is_list = false;        // the adapter of one
    bool rows_are_cells = false;
    // Entry views of a list, null for rows that only take room.
    std::span<const WidgetClass& (*const)()> entries = {};
    const WidgetClass* known = nullptr;
};

// What a template has to know of it. Main thread only.
struct WidgetClass : WidgetFacts {
    std::string name;                      // without namespaces
    std::vector<const WidgetClass*> rows;  // the entries

    template <class T>
    static const WidgetClass& Of();

  private:
    static const WidgetClass& Of(WidgetFacts& facts);
};

// What the compiler knows of a field: where it is, and what it's for.
class FieldPlace {
  public:
    template <class T>
    FieldPlace(Widget<T>& field) : place_(static_cast<AnyRef*>(&field)), class_(&WidgetClass::Of<T>()) {}
    template <class T>
    FieldPlace(Template<T>& field) : FieldPlace(static_cast<Widget<T>&>(field)) {
        kind_ = Kind::Template;
    }
    template <class T, size_t count>
    FieldPlace(std::array<T, count>& fields);
    template <class T>
    FieldPlace(std::vector<T>& fields);
    FieldPlace(bool& value) : FieldPlace(&value, &ReadBool) {}
    FieldPlace(int32_t& value) : FieldPlace(&value, &ReadNumber<int32_t>) {}
    FieldPlace(int64_t& value) : FieldPlace(&value, &ReadNumber<int64_t>) {}
    FieldPlace(float& value) : FieldPlace(&value, &ReadNumber<float>) {}
    FieldPlace(double& value) : FieldPlace(&value, &ReadNumber<double>) {}
    FieldPlace(std::string& value) : FieldPlace(&value, &ReadText) {}
    FieldPlace(Sprite& value) : FieldPlace(&value, &ReadSprite) {}
    // The first one, with the others inside.
    template <size_t count>
    FieldPlace(const std::array<FieldPlace, count>& group) : FieldPlace(group.front()) {
        inside_ = group.data() + 1;
        inside_count_ = count - 1;
    }

  private:
    friend class Field;
    friend FieldPlace Hidden(FieldPlace field);

    enum class Kind : uint8_t { Widget, Template, Array, Value };
    struct Elements;
    using Reader = bool (*)(void* value, std::string_view text);

    FieldPlace() = default;
    FieldPlace(void* value, Reader read) : place_(value), read_(read), kind_(Kind::Value) {}
    static bool ReadBool(void* value, std::string_view text);
    static bool ReadText(void* value, std::string_view text);
    static bool ReadSprite(void* value, std::string_view text);
    template <class T>
    static bool ReadNumber(void* value, std::string_view text);

    void* place_ = nullptr;
    union {
        const WidgetClass* class_ = nullptr;
        Elements (*elements_)(void* fields, size_t if_empty);  // of an array
        Reader read_;                                          // of a value
    };
    const FieldPlace* inside_ = nullptr;
    uint32_t inside_count_ = 0;
    Kind kind_ = Kind::Widget;
    bool hidden_ = false;
};

// One that is not seen until the view shows it: Hidden(error_gob).
inline FieldPlace Hidden(FieldPlace field) {
    field.hidden_ = true;
    return field;
}

// Puts fields into the first one: In(reward_gob, reward_text, claim_button). For a FieldList only, which is
// done with them before they are gone.
template <class... Fields>
std::array<FieldPlace, sizeof...(Fields)> In(Fields&&... fields) {
    return {FieldPlace(std::forward<Fields>(fields))...};  // another In is a group, too, no field
}

// One entry of a FieldList.
class Field {
  public:
    using Kind = FieldPlace::Kind;

    const std::string& Name() const { return name_; }
    Kind GetKind() const { return at_.kind_; }
    const std::vector<Field>& Inside() const { return inside_; }  // what In puts there
    bool Hidden() const { return at_.hidden_; }

    // ---- of widgets and templates
    const WidgetClass& Class() const { return *at_.class_; }
    void Set(SceneObject& object, Component* component) const;
    // Points it at a view around it, if that is one of the field's class.
    bool LinkTo(Component& view) const;

    // ---- of arrays; an empty vector first gets so many
    std::vector<Field> Elements(size_t if_empty = 0) const;

    // ---- of values; false when the text is none for it
    bool Read(std::string_view text) const { return at_.read_(at_.place_, text); }

    void Follow(const CopyMap& copies) const;

  private:
    friend class FieldList;
    explicit Field(const FieldPlace& place) : at_(place) {}
    // Takes the names of this one and those inside off the front.
    Field(const FieldPlace& place, std::string_view& names);
    AnyRef& Reference() const { return *static_cast<AnyRef*>(at_.place_); }

    FieldPlace at_;
    std::string name_;
    std::vector<Field> inside_;
};

class FieldList {
  public:
    // Names as they stand in the source, "a, In(b, c)": see NAMED_FIELDS.
    void Add(std::string_view names, std::initializer_list<FieldPlace> fields,
             CodePlace place = CodePlace::Here());
    const std::vector<Field>& All() const { return fields_; }
    // The folder of the source file that added the last ones: "mail" for ui/mail/mail_ui.cpp.
    std::string_view Family() const { return family_; }

  private:
    std::vector<Field> fields_;
    std::string_view family_;
};

// Whether a view of this class is hidden until somebody opens it: it has a member named Open, or says so with
// static constexpr bool starts_hidden.
template <class T>
constexpr bool StartsHidden() {
    if constexpr (requires { T::starts_hidden; }) {
        return T::starts_hidden;
    } else if constexpr (std::is_class_v<T> && !std::is_final_v<T>) {
        struct Named {
            int Open;
        };
        struct Both : T, Named {};
        return !requires {
            &Both::Open;
        };  // two of that name are ambiguous
    } else {
        return false;
    }
}

// ---- details

namespace detail {

template <class Entries>
inline constexpr std::array<const WidgetClass& (*)(), 0> entries_of = {};
template <class... Entries>
inline constexpr std::array<const WidgetClass& (*)(), sizeof...(Entries)>
    entries_of<std::tuple<Entries*...>> = {
        (std::is_void_v<Entries> ? nullptr : &WidgetClass::Of<Entries>)...};

template <class T>
constexpr WidgetFacts WidgetFactsOf() {
    static_assert(std::derived_from<T, Component> || std::same_as<T, SceneObject>,
                  "a field is a component or an object");
    WidgetFacts facts = {.type = &typeid(T)};
    if constexpr (std::derived_from<T, Component>) {
        facts.cast = &CastComponent<T>;
        if constexpr (std::default_initializable<T>) {
            facts.add = [](SceneObject& object) -> Component* { return &object.Add<T>(); };
        }
    }
    if constexpr (std::derived_from<T, View>) {
        facts.is_view = true;
        facts.starts_hidden = StartsHidden<T>();
    }
    if constexpr (requires { typename T::EntryViews; }) {
        facts.is_list = true;
        facts.entries = entries_of<typename T::EntryViews>;
    }
    facts.rows_are_cells = requires {
        T::rows_are_cells;
    };
    return facts;
}

}  // namespace detail

template <class T>
const WidgetClass& WidgetClass::Of() {
    static constinit WidgetFacts facts = detail::WidgetFactsOf<T>();
    return Of(facts);
}

struct FieldPlace::Elements {
    FieldPlace first;
    size_t count = 0;
    size_t size = 0;  // of each

    template <class T>
    static Elements Of(T* elements, size_t count) {
        if (count == 0) return {FieldPlace()};
        return {FieldPlace(*elements), count, sizeof(T)};
    }
};

template <class T, size_t count>
FieldPlace::FieldPlace(std::array<T, count>& fields) : place_(&fields), kind_(Kind::Array) {
    elements_ = [](void* place, size_t) { return Elements::Of(static_cast<T*>(place), count); };
}

template <class T>
FieldPlace::FieldPlace(std::vector<T>& fields) : place_(&fields), kind_(Kind::Array) {
    elements_ = [](void* place, size_t if_empty) {
        auto& all = *static_cast<std::vector<T>*>(place);
        if (all.empty()) all.resize(if_empty);
        return Elements::Of(all.data(), all.size());
    };
}

}  // namespace engine
