#include "app/scripts/script_records.h"

#include <lua5.4/lua.hpp>
#include <string>

#include "engine/core/text.h"

namespace game {

using engine::Passed;
using tolvi::ValueType;

namespace {

template <class T>
void PushAs(lua_State* state, const void* value) {
    Passed<T>::Push(state, *static_cast<const T*>(value));
}
template <class T>
void ReadAs(lua_State* state, int place, void* value) {
    *static_cast<T*>(value) = Passed<T>::Read(state, place);
}

const void* AddressOfItem(const ValueType& list, const ValueType::Items& items, size_t index) {
    return static_cast<const char*>(items.first) + index * list.item->size;
}

// Calls use(keys) with the items of a set, or the keys of a map, as what they are.
template <class Use>
void WithKeys(const ValueType& key, void* keys, const Use& use) {
    if (key.kind == tolvi::Kind::Int32) {
        use(*static_cast<tolvi::OrderedSet<int32_t>*>(keys));
    } else {
        use(*static_cast<tolvi::OrderedSet<std::string>*>(keys));
    }
}

void PushRecord(lua_State* state, const tolvi::RecordType& type, const void* record) {
    lua_createtable(state, 0, static_cast<int>(type.fields.size()));
    for (const tolvi::Field& field : type.fields) {
        engine::script::Push(state, field.name);
        PushValue(state, *field.type, field.In(record));
        lua_rawset(state, -3);
    }
}

void ReadRecord(lua_State* state, int table, const tolvi::RecordType& type, void* record) {
    luaL_checktype(state, table, LUA_TTABLE);
    for (const tolvi::Field& field : type.fields) {
        engine::script::Push(state, field.name);
        lua_rawget(state, table);
        if (!lua_isnil(state, -1)) ReadValue(state, -1, *field.type, field.In(record));
        lua_pop(state, 1);
    }
}

// The caller may hold a list that is filled already.
void ReadItems(lua_State* state, int table, const ValueType& type, void* list) {
    const size_t count = engine::script::CountItems(state, table);
    type.resize(list, 0);
    auto* item = static_cast<char*>(type.resize(list, count));
    for (size_t index = 0; index < count; ++index) {
        engine::script::PushItem(state, table, index);
        ReadValue(state, -1, *type.item, item);
        lua_pop(state, 1);
        item += type.item->size;
    }
}

void PushMap(lua_State* state, const ValueType& type, const void* map) {
    const ValueType::Entries entries = type.entries(const_cast<void*>(map));
    const ValueType::Items values = type.item->items(entries.values);
    lua_createtable(state, 0, static_cast<int>(values.count));
    WithKeys(*type.key, entries.keys, [&](const auto& keys) {
        for (size_t index = 0; index < values.count; ++index) {
            PushValue(state, *type.key, &keys.Items()[index]);
            PushValue(state, *type.item->item, AddressOfItem(*type.item, values, index));
            lua_rawset(state, -3);
        }
    });
}

void ReadMap(lua_State* state, int table, const ValueType& type, void* map) {
    luaL_checktype(state, table, LUA_TTABLE);
    const ValueType::Entries entries = type.entries(map);
    WithKeys(*type.key, entries.keys, [&]<class K>(tolvi::OrderedSet<K>& keys) {
        keys.Clear();
        for (lua_pushnil(state); lua_next(state, table); lua_pop(state, 1))
            keys.Add(Passed<K>::Read(state, -2));
        type.item->resize(entries.values, 0);
        auto* value = static_cast<char*>(type.item->resize(entries.values, keys.Count()));
        for (const K& key : keys.Items()) {
            Passed<K>::Push(state, key);
            lua_rawget(state, table);
            ReadValue(state, -1, *type.item->item, value);
            lua_pop(state, 1);
            value += type.item->item->size;
        }
    });
}

}  // namespace

void PushValue(lua_State* state, const ValueType& type, const void* value) {
    luaL_checkstack(state, 6, nullptr);  // records hold others
    switch (type.kind) {
        case tolvi::Kind::Bool:
            return PushAs<bool>(state, value);
        case tolvi::Kind::Int32:
            return PushAs<int32_t>(state, value);
        case tolvi::Kind::Int64:
            return PushAs<int64_t>(state, value);
        case tolvi::Kind::Float:
            return PushAs<float>(state, value);
        case tolvi::Kind::Fixed:
            return engine::script::Push(state, static_cast<const engine::Fixed*>(value)->ToDouble());
        case tolvi::Kind::FixedVec3: {
            const auto& place = *static_cast<const engine::FixedVec3*>(value);
            return Passed<engine::Vec3>::Push(state,
                                              {place.x.ToFloat(), place.y.ToFloat(), place.z.ToFloat()});
        }
        case tolvi::Kind::String:
            return PushAs<std::string>(state, value);
        case tolvi::Kind::OptionalString:
            return PushAs<std::optional<std::string>>(state, value);
        case tolvi::Kind::Bytes:
            return engine::script::Push(state, engine::AsText(*static_cast<const engine::Bytes*>(value)));
        case tolvi::Kind::BigInt: {
            const auto& number = *static_cast<const engine::BigInt*>(value);
            if (number.FitsLong()) return engine::script::Push(state, number.ToLong());
            return engine::script::Push(state, number.ToText());
        }
        case tolvi::Kind::Record:
            return PushRecord(state, *type.record, value);
        case tolvi::Kind::Row:
            if (const void* const record = type.items(value).first)
                return PushRecord(state, *type.record, record);
            return lua_pushnil(state);
        case tolvi::Kind::List: {
            const ValueType::Items items = type.items(value);
            engine::script::PushList(state, items.count);
            for (size_t index = 0; index < items.count; ++index) {
                PushValue(state, *type.item, AddressOfItem(type, items, index));
                engine::script::SetItem(state, index);
            }
            return;
        }
        case tolvi::Kind::Set:
            return WithKeys(*type.item, const_cast<void*>(value),
                            [&]<class K>(const tolvi::OrderedSet<K>& set) {
                                Passed<std::vector<K>>::Push(state, set.Items());
                            });
        case tolvi::Kind::Map:
            return PushMap(state, type, value);
    }
}

void ReadValue(lua_State* state, int place, const ValueType& type, void* value) {
    luaL_checkstack(state, 6, nullptr);
    place = lua_absindex(state, place);
    switch (type.kind) {
        case tolvi::Kind::Bool:
            return ReadAs<bool>(state, place, value);
        case tolvi::Kind::Int32:
            return ReadAs<int32_t>(state, place, value);
        case tolvi::Kind::Int64:
            return ReadAs<int64_t>(state, place, value);
        case tolvi::Kind::Float:
            return ReadAs<float>(state, place, value);
        case tolvi::Kind::String:
            return ReadAs<std::string>(state, place, value);
        case tolvi::Kind::OptionalString:
            return ReadAs<std::optional<std::string>>(state, place, value);
        case tolvi::Kind::Bytes: {
            const engine::ByteView bytes = engine::AsBytes(engine::script::ReadText(state, place));
            static_cast<engine::Bytes*>(value)->assign(bytes.begin(), bytes.end());
            return;
        }
        case tolvi::Kind::BigInt:
            if (lua_isinteger(state, place)) {
                *static_cast<engine::BigInt*>(value) = lua_tointeger(state, place);
            } else if (!engine::BigInt::Parse(Passed<std::string>::Read(state, place),
                                              *static_cast<engine::BigInt*>(value))) {
                engine::Throw(engine::ErrorKind::Format, "an integer is needed");
            }
            return;
        case tolvi::Kind::Record:
            return ReadRecord(state, place, *type.record, value);
        case tolvi::Kind::Row:
            if (lua_isnil(state, place)) return void(type.resize(value, 0));
            return ReadRecord(state, place, *type.record, type.resize(value, 1));
        case tolvi::Kind::List:
            return ReadItems(state, place, type, value);
        case tolvi::Kind::Set:
            return WithKeys(*type.item, value, [&]<class K>(tolvi::OrderedSet<K>& set) {
                set.Clear();
                for (K& item : Passed<std::vector<K>>::Read(state, place)) set.Add(std::move(item));
            });
        case tolvi::Kind::Map:
            return ReadMap(state, place, type, value);
        case tolvi::Kind::Fixed:
        case tolvi::Kind::FixedVec3:
            // Scripts have floating point, and battles are to be the same everywhere.
            engine::Throw(engine::ErrorKind::NotSupported, "scripts take no part in battles");
    }
}

}  // namespace game
