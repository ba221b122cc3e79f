#include "engine/templates/fields.h"

#include <algorithm>

#include "engine/assets/assets.h"
#include "engine/core/error.h"
#include "engine/core/text.h"
#include "engine/core/type_name.h"
#include "engine/render/texture.h"

namespace engine {

namespace {

bool IsNamePart(char c) {
    return c == '_' || (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}

// Takes the next name off the front of "a, In(b, c)": a, then b, then c.
std::string_view TakeName(std::string_view& names) {
    while (!names.empty()) {
        size_t begin = 0;
        while (begin < names.size() && !IsNamePart(names[begin])) ++begin;
        size_t end = begin;
        while (end < names.size() && IsNamePart(names[end])) ++end;
        const std::string_view name = names.substr(begin, end - begin);
        names.remove_prefix(end);
        const size_t next = names.find_first_not_of(" \n\t");
        const bool is_function = next != std::string_view::npos && (names[next] == '(' || names[next] == ':');
        if (!is_function) return name;
    }
    return {};
}

}  // namespace

SceneObject& CopyTemplate(const SceneObject& original, SceneObject* parent) {
    // A layout file may have put the place for the copies there: each would double all that it copies.
    if (parent && parent->IsBelow(original))
        Throw(ErrorKind::Argument, Concat("copies of ", original.Path(), " cannot go into it"));
    SceneObject& copy = SceneObject::Copy(original, parent ? parent : original.Parent());
    copy.SetActive(true);
    return copy;
}

void View::OnCopied(const CopyMap& copies) {
    FieldList list;
    ListFields(list);
    for (const Field& field : list.All()) field.Follow(copies);
}

const WidgetClass& WidgetClass::Of(WidgetFacts& facts) {
    if (facts.known) return *facts.known;
    auto* made = new WidgetClass{facts, ShortTypeName(*facts.type), {}};
    facts.known = made;
    for (const auto entry : facts.entries) made->rows.push_back(entry ? &entry() : nullptr);
    return *made;
}

void FieldList::Add(std::string_view names, std::initializer_list<FieldPlace> fields, CodePlace place) {
    const std::string_view file = place.File();
    const std::string_view folder = file.substr(0, std::min(file.rfind('/'), file.size()));
    family_ = folder.substr(folder.rfind('/') + 1);
    fields_.reserve(fields_.size() + fields.size());
    for (const FieldPlace& field : fields) fields_.push_back(Field(field, names));
}

Field::Field(const FieldPlace& place, std::string_view& names) : at_(place), name_(TakeName(names)) {
    inside_.reserve(place.inside_count_);
    for (const FieldPlace& inner : std::span(place.inside_, place.inside_count_)) {
        inside_.push_back(Field(inner, names));
    }
    at_.inside_ = nullptr;  // which is gone soon
}

void Field::Set(SceneObject& object, Component* component) const {
    if (!Class().cast) {
        Reference() = Ref<SceneObject>(object);
    } else if (component) {
        Reference() = AnyRef(Class().cast(*component), component->Life());
    } else {
        Reference() = AnyRef();
    }
}

bool Field::LinkTo(Component& view) const {
    const void* found = Class().is_view ? Class().cast(view) : nullptr;
    if (found) Reference() = AnyRef(found, view.Life());
    return found;
}

std::vector<Field> Field::Elements(size_t if_empty) const {
    auto [next, count, size] = at_.elements_(at_.place_, if_empty);
    std::vector<Field> all;
    all.reserve(count);
    for (size_t i = 0; i < count; ++i) {
        all.push_back(Field(next));
        next.place_ = static_cast<char*>(next.place_) + size;
    }
    return all;
}

void Field::Follow(const CopyMap& copies) const {
    if (GetKind() == Kind::Array) {
        for (const Field& element : Elements()) element.Follow(copies);
    } else if (GetKind() != Kind::Value) {
        copies.Follow(Reference());
    }
    for (const Field& inner : inside_) inner.Follow(copies);
}

bool FieldPlace::ReadBool(void* value, std::string_view text) {
    const bool yes = text == "yes" || text == "true" || text == "1";
    if (!yes && text != "no" && text != "false" && text != "0") return false;
    *static_cast<bool*>(value) = yes;
    return true;
}

template <class T>
bool FieldPlace::ReadNumber(void* value, std::string_view text) {
    return ParseNumber(text, *static_cast<T*>(value));
}
template bool FieldPlace::ReadNumber<int32_t>(void*, std::string_view);
template bool FieldPlace::ReadNumber<int64_t>(void*, std::string_view);
template bool FieldPlace::ReadNumber<float>(void*, std::string_view);
template bool FieldPlace::ReadNumber<double>(void*, std::string_view);

bool FieldPlace::ReadText(void* value, std::string_view text) {
    *static_cast<std::string*>(value) = text;
    return true;
}

// An address, or the name of an icon.
bool FieldPlace::ReadSprite(void* value, std::string_view text) {
    Sprite sprite = {.name = std::string(text)};
    if (text.find('/') != std::string_view::npos) {
        sprite.texture = Assets::Current().BuiltIn<Texture>(sprite.name);
    }
    *static_cast<Sprite*>(value) = sprite;
    return true;
}

}  // namespace engine
