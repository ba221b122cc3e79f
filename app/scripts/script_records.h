#pragma once

#include <concepts>

#include "base/serialization/record_fields.h"
#include "engine/script/script_value.h"

// Records in the hands of scripts: tables with the names of their fields, copied both ways.
namespace game {

void PushValue(lua_State* state, const tolvi::ValueType& type, const void* value);
// Fields that the table lacks stay as they are.
void ReadValue(lua_State* state, int place, const tolvi::ValueType& type, void* value);

// How all that a field may hold is passed.
template <class T>
struct PassedField {
    static void Push(lua_State* state, const T& value) { PushValue(state, tolvi::value_type<T>, &value); }
    static T Read(lua_State* state, int place) {
        T value;
        ReadValue(state, place, tolvi::value_type<T>, &value);
        return value;
    }
};

}  // namespace game

template <class T>
requires requires {
    { &T::Type } -> std::same_as<const tolvi::RecordType*>;
}
struct engine::Passed<T> : game::PassedField<T> {};
template <class T>
struct engine::Passed<tolvi::Rows<T>> : game::PassedField<tolvi::Rows<T>> {};
template <class K, class V>
struct engine::Passed<tolvi::OrderedMap<K, V>> : game::PassedField<tolvi::OrderedMap<K, V>> {};
