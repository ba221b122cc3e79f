#include "engine/script/script_reference.h"

#include <lua5.4/lua.hpp>

#include "engine/script/sandbox.h"

namespace engine {

ScriptReference::ScriptReference(Sandbox& sandbox, std::shared_ptr<ReleasedReferences> released, int number,
                                 const void* identity)
    : sandbox_(sandbox), released_(std::move(released)), number_(number), identity_(identity) {}

ScriptReference::~ScriptReference() {
    const std::lock_guard lock(released_->mutex);
    released_->entries.push_back({number_, identity_});
}

LifeMark ScriptReference::Life() const {
    const Sandbox* const home = Home();
    return home ? home->Life() : LifeMark();
}

void ScriptReference::Push(lua_State* state) const {
    lua_rawgeti(state, LUA_REGISTRYINDEX, number_);
}

}  // namespace engine
