/*
 * Lets scripts hold objects of the host as Lua userdata. PushObject wraps an object in a Handle
 * with its family, and all handles in a state share one metatable. Indexing a handle looks its
 * method up by name in the tables scripts see, and ReadObject turns a handle back into the object
 * after checking its family.
 */
#include "engine/script/script_object.h"

#include <lua5.4/lua.hpp>
#include <new>

#include "engine/core/error.h"
#include "engine/core/text.h"
#include "engine/core/type_name.h"

namespace engine::script {

namespace {

// Needs no end: that's why scripts need no finalizers.
struct Handle {
    const ObjectFamily* family;
    Ref<Referable> object;
};
static_assert(std::is_trivially_destructible_v<Handle>);

constexpr const char* handle_type = "object";

Handle& HandleAt(lua_State* state, int place) {
    auto* handle = static_cast<Handle*>(luaL_testudata(state, place, handle_type));
    if (!handle)
        Throw(ErrorKind::TypeMismatch, Concat("an object is needed, not ", luaL_typename(state, place)));
    return *handle;
}

Referable& ObjectOf(const Handle& handle) {
    // A script can keep a handle for longer than its object lives, so each use has to check.
    if (!handle.object) Throw(ErrorKind::NullReference, "the object is destroyed");
    return *handle.object;
}

// A method, by its name: of the class, or of all in its family.
int FindMethod(lua_State* state) {
    const Handle& handle = HandleAt(state, 1);
    const std::string name(ReadText(state, 2));
    if (!Sandbox::Find(state, handle.family->name(ObjectOf(handle)), name) &&
        !Sandbox::Find(state, handle.family->base, name)) {
        Throw(ErrorKind::KeyNotFound, Concat("the object has no ", name));
    }
    return 1;
}

int AreEqual(lua_State* state) {
    // Each push makes a new userdata, so two handles of one object would differ without this.
    lua_pushboolean(state, HandleAt(state, 1).object == HandleAt(state, 2).object);
    return 1;
}

void SetMetatable(lua_State* state) {
    // Builds the metatable for the first object of a state; later ones find it in the registry by
    // its name.
    if (luaL_newmetatable(state, handle_type)) {
        lua_pushcfunction(state, [](lua_State* called) { return Sandbox::CallNative(called, &FindMethod); });
        lua_setfield(state, -2, "__index");
        lua_pushcfunction(state, [](lua_State* called) { return Sandbox::CallNative(called, &AreEqual); });
        lua_setfield(state, -2, "__eq");
        // getmetatable shows scripts this false in place of the table, and setmetatable refuses to
        // replace it.
        lua_pushboolean(state, 0);
        lua_setfield(state, -2, "__metatable");
    }
    lua_setmetatable(state, -2);
}

}  // namespace

void PushObject(lua_State* state, const ObjectFamily& family, Referable* object) {
    if (!object) return lua_pushnil(state);
    // The family is kept by its address, which ReadObject compares, so it must outlive the
    // handles.
    new (lua_newuserdatauv(state, sizeof(Handle), 0)) Handle{&family, object};
    SetMetatable(state);
}

Referable& ReadObject(lua_State* state, int place, const ObjectFamily& family) {
    const Handle& handle = HandleAt(state, place);
    // Comes before the check of the family, whose message needs a living object to name.
    Referable& object = ObjectOf(handle);
    if (handle.family != &family) {
        Throw(ErrorKind::TypeMismatch,
              Concat("a ", family.base, " is needed, not ", handle.family->name(object)));
    }
    return object;
}

void ThrowOther(const std::type_info& wanted, const Component& given) {
    Throw(ErrorKind::TypeMismatch,
          Concat("a ", ShortTypeName(wanted), " is needed, not a ", given.Type().name));
}

}  // namespace engine::script
