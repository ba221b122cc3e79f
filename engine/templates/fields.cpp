#include "engine/templates/fields.h"

#include <algorithm>

#include "engine/assets/assets.h"
#include "engine/core/error.h"
#include "engine/core/text.h"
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

void View::OnCopied(const CopyMap& copies) {
    FieldList list;
    ListFields(list);
    for (const Field& field : list.All()) field.Follow(copies);
}

void FieldList::Add(std::string_view names, std::initializer_list<Field> fields, CodePlace place) {
    const std::string_view file = place.File();
    const std::string_view folder = file.substr(0, std::min(file.rfind('/'), file.size()));
    family_ = folder.substr(folder.rfind('/') + 1);
    const auto give_names = [&](auto& self, Field& field) -> void {
        field.name_ = TakeName(names);
        for (Field& inner : field.inside_) self(self, inner);
    };
    for (const Field& field : fields) give_names(give_names, fields_.emplace_back(field));
}

void Field::Follow(const CopyMap& copies) const {
    if (kind_ == Kind::Array) {
        for (const Field& element : Elements()) element.Follow(copies);
    } else if (kind_ != Kind::Value) {
        access_->follow(place_, copies);
    }
    for (const Field& inner : inside_) inner.Follow(copies);
}

bool Field::ReadBool(void* value, std::string_view text) {
    const bool yes = text == "yes" || text == "true" || text == "1";
    if (!yes && text != "no" && text != "false" && text != "0") return false;
    *static_cast<bool*>(value) = yes;
    return true;
}

template <class T>
bool Field::ReadNumber(void* value, std::string_view text) {
    return ParseNumber(text, *static_cast<T*>(value));
}
template bool Field::ReadNumber<int32_t>(void*, std::string_view);
template bool Field::ReadNumber<int64_t>(void*, std::string_view);
template bool Field::ReadNumber<float>(void*, std::string_view);
template bool Field::ReadNumber<double>(void*, std::string_view);

bool Field::ReadText(void* value, std::string_view text) {
    *static_cast<std::string*>(value) = text;
    return true;
}

// An address, or the name of an icon.
bool Field::ReadSprite(void* value, std::string_view text) {
    Sprite sprite = {.name = std::string(text)};
    if (text.find('/') != std::string_view::npos) {
        sprite.texture = Assets::Current().BuiltIn<Texture>(sprite.name);
    }
    *static_cast<Sprite*>(value) = sprite;
    return true;
}

}  // namespace engine
