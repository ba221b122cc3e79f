#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <initializer_list>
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

// The fields that the template of a view fills, in the order in which they are to be seen. The type of a
// field says what is made for it:
//
//     Widget<Button>, Widget<Text>...   the widget
//     Widget<SceneObject>               something that is shown and hidden; In(field, ...) puts others into
//     it Widget<SomeView>                  that view with all its own fields; or, when it's being built
//     around
//                                       this one, a reference back to it
//     Template<SomeView>                the same, hidden: the view copies it
//     Widget<SomeListAdapter>           a list with its row templates
//     std::array, std::vector of those  so many of them; of an empty vector four
//     bool, int, std::string, Sprite... a value that a layout file may set
//
// A view that adds fields to those of its base writes the function itself:
//
//     void RoomUI::ListFields(FieldList& list) {
//         BasicRoomUI::ListFields(list);
//         list.Add(NAMED_FIELDS(ready_button, In(seats_gob, seats)));
//     }
// clang-format off
#define FIELDS(Class, ...) \
    void Class::ListFields(::engine::FieldList& list) { list.Add(NAMED_FIELDS(__VA_ARGS__)); } \
    static_assert(true, "takes the semicolon")
#define NAMED_FIELDS(...) #__VA_ARGS__, {__VA_ARGS__}
// clang-format on

namespace engine {

// Of a hidden object that the view copies for each thing it shows.
template <class T>
class Template : public Widget<T> {
  public:
    using Widget<T>::Widget;

    // A visible copy below the parent, or beside the template.
    T& Copy(SceneObject* parent = nullptr) const {
        const SceneObject& original = this->Get()->Object();
        SceneObject& copy = SceneObject::Copy(original, parent ? parent : original.Parent());
        copy.SetActive(true);
        return *copy.Get<T>();
    }
};
template <>
class Template<SceneObject> : public Widget<SceneObject> {
  public:
    using Widget<SceneObject>::Widget;

    SceneObject& Copy(SceneObject* parent = nullptr) const {
        const SceneObject& original = **this;
        SceneObject& copy = SceneObject::Copy(original, parent ? parent : original.Parent());
        copy.SetActive(true);
        return copy;
    }
};

// What a template has to know of a class of components.
struct WidgetClass {
    std::string name;  // without namespaces
    const std::type_info* type = nullptr;
    Component* (*add)(SceneObject& object) = nullptr;  // null for a mere object
    bool is_view = false;
    bool starts_hidden = false;  // see StartsHidden
    bool is_list = false;        // the adapter of one
    bool rows_are_cells = false;
    std::vector<const WidgetClass*> rows;  // entry views of a list, null for rows that only take room

    template <class T>
    static const WidgetClass& Of();
};

// One entry of a FieldList.
class Field {
  public:
    enum class Kind { Widget, Template, Array, Value };

    template <class T>
    Field(Widget<T>& field);
    template <class T>
    Field(Template<T>& field) : Field(static_cast<Widget<T>&>(field)) {
        kind_ = Kind::Template;
    }
    template <class T, size_t count>
    Field(std::array<T, count>& fields);
    template <class T>
    Field(std::vector<T>& fields);
    Field(bool& value) : Field(value, &ReadBool) {}
    Field(int32_t& value) : Field(value, &ReadNumber<int32_t>) {}
    Field(int64_t& value) : Field(value, &ReadNumber<int64_t>) {}
    Field(float& value) : Field(value, &ReadNumber<float>) {}
    Field(double& value) : Field(value, &ReadNumber<double>) {}
    Field(std::string& value) : Field(value, &ReadText) {}
    Field(Sprite& value) : Field(value, &ReadSprite) {}

    const std::string& Name() const { return name_; }
    Kind GetKind() const { return kind_; }
    const std::vector<Field>& Inside() const { return inside_; }  // what In puts there
    bool Hidden() const { return hidden_; }

    // ---- of widgets and templates
    const WidgetClass& Class() const { return *class_; }
    void Set(SceneObject& object, Component* component) const { access_->set(place_, object, component); }
    // Points it at a view around it, if that is one of the field's class.
    bool LinkTo(Component& view) const { return access_->link(place_, view); }

    // ---- of arrays; an empty vector first gets so many
    std::vector<Field> Elements(size_t if_empty = 0) const { return elements_(place_, if_empty); }

    // ---- of values; false when the text is none for it
    bool Read(std::string_view text) const { return read_(place_, text); }

    void Follow(const CopyMap& copies) const;

  private:
    friend class FieldList;
    template <class... Fields>
    friend Field In(Fields&&... fields);
    template <class T>
    friend Field Hidden(T&& field);

    struct Access {
        void (*set)(void* field, SceneObject& object, Component* component);
        bool (*link)(void* field, Component& view);
        void (*follow)(void* field, const CopyMap& copies);
    };
    template <class T>
    static const Access& AccessTo();

    using Reader = bool (*)(void* value, std::string_view text);
    template <class T>
    Field(T& value, Reader read) : place_(&value), kind_(Kind::Value), read_(read) {}
    static bool ReadBool(void* value, std::string_view text);
    static bool ReadText(void* value, std::string_view text);
    static bool ReadSprite(void* value, std::string_view text);
    template <class T>
    static bool ReadNumber(void* value, std::string_view text);

    void* place_;
    Kind kind_ = Kind::Widget;
    const WidgetClass* class_ = nullptr;
    const Access* access_ = nullptr;
    std::vector<Field> (*elements_)(void* fields, size_t if_empty) = nullptr;
    Reader read_ = nullptr;
    std::string name_;
    std::vector<Field> inside_;
    bool hidden_ = false;
};

// One that is not seen until the view shows it: Hidden(error_gob).
template <class T>
Field Hidden(T&& field) {
    Field hidden(field);
    hidden.hidden_ = true;
    return hidden;
}

// Puts fields into the first one: In(reward_gob, reward_text, claim_button).
template <class... Fields>
Field In(Fields&&... fields) {
    std::vector<Field> all = {Field(fields)...};
    Field group = all.front();
    group.inside_.assign(all.begin() + 1, all.end());
    return group;
}

class FieldList {
  public:
    // Names as they stand in the source, "a, In(b, c)": see NAMED_FIELDS.
    void Add(std::string_view names, std::initializer_list<Field> fields,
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

template <class T>
const WidgetClass& WidgetClass::Of() {
    static const WidgetClass& made = [] {
        auto* about = new WidgetClass{.name = ShortTypeName(typeid(T)), .type = &typeid(T), .rows = {}};
        if constexpr (std::derived_from<T, Component> && std::default_initializable<T>) {
            about->add = [](SceneObject& object) -> Component* { return &object.Add<T>(); };
        }
        if constexpr (std::derived_from<T, View>) {
            about->is_view = true;
            about->starts_hidden = StartsHidden<T>();
        }
        if constexpr (requires { typename T::EntryViews; }) {
            about->is_list = true;
            []<class... Entries>(WidgetClass& list, std::type_identity<std::tuple<Entries*...>>) {
                const auto add = [&]<class Entry>(Entry*) {
                    if constexpr (std::is_void_v<Entry>) {
                        list.rows.push_back(nullptr);
                    } else {
                        list.rows.push_back(&WidgetClass::Of<Entry>());
                    }
                };
                (add(static_cast<Entries*>(nullptr)), ...);
            }(*about, std::type_identity<typename T::EntryViews>());
        }
        about->rows_are_cells = requires {
            T::rows_are_cells;
        };
        return std::ref(*about);
    }();
    return made;
}

template <class T>
const Field::Access& Field::AccessTo() {
    static constexpr Access access = {
        .set =
            [](void* field, SceneObject& object, Component* component) {
                auto& widget = *static_cast<Widget<T>*>(field);
                if constexpr (std::same_as<T, SceneObject>) {
                    widget = Ref<T>(object);
                } else {
                    widget = Ref<T>(static_cast<T*>(component));
                }
            },
        .link =
            [](void* field, Component& view) {
                if constexpr (std::derived_from<T, View>) {
                    if (T* found = dynamic_cast<T*>(&view)) {
                        *static_cast<Widget<T>*>(field) = Ref<T>(found);
                        return true;
                    }
                }
                return false;
            },
        .follow = [](void* field, const CopyMap& copies) { copies.Follow(*static_cast<Widget<T>*>(field)); },
    };
    return access;
}

template <class T>
Field::Field(Widget<T>& field) : place_(&field), class_(&WidgetClass::Of<T>()), access_(&AccessTo<T>()) {}

template <class T, size_t count>
Field::Field(std::array<T, count>& fields) : place_(&fields), kind_(Kind::Array) {
    elements_ = [](void* place, size_t) {
        auto& all = *static_cast<std::array<T, count>*>(place);
        return std::vector<Field>(all.begin(), all.end());
    };
}

template <class T>
Field::Field(std::vector<T>& fields) : place_(&fields), kind_(Kind::Array) {
    elements_ = [](void* place, size_t if_empty) {
        auto& all = *static_cast<std::vector<T>*>(place);
        if (all.empty()) all.resize(if_empty);
        return std::vector<Field>(all.begin(), all.end());
    };
}

}  // namespace engine
