#pragma once

#include <concepts>

#include "base/serialization/record_fields.h"
#include "engine/script/script_value.h"

// Records in the hands of scripts: tables with the names of their fields, copied both ways.
namespace game {

void PushValue(lua_State* state, const tolvi::ValueType& type, const void* value);
// Fields that the table lacks stay as they are.
void ReadValue(lua_State* state, int place, const tolvi::ValueType& type, void* value);

}  // namespace game

template <class T>
requires requires {
    { &T::Type } -> std::same_as<const tolvi::RecordType*>;
}
struct engine::Passed<T> {
    static void Push(lua_State* state, const T& record) {
        game::PushValue(state, tolvi::value_type<T>, &record);
    }
    static T Read(lua_State* state, int place) {
        T record;
        game::ReadValue(state, place, tolvi::value_type<T>, &record);
        return record;
    }
};

template <class T>
struct engine::Passed<tolvi::Rows<T>> {
    static void Push(lua_State* state, const tolvi::Rows<T>& rows) {
        game::PushValue(state, tolvi::value_type<tolvi::Rows<T>>, &rows);
    }
    static tolvi::Rows<T> Read(lua_State* state, int place) {
        tolvi::Rows<T> rows;
        game::ReadValue(state, place, tolvi::value_type<tolvi::Rows<T>>, &rows);
        return rows;
    }
};
