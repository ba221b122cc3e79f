#include "tests/engine/script/attacks.h"

#include <lua5.4/lua.hpp>

namespace engine {

void RunText(lua_State* state, const std::string& text) {
    if (luaL_loadbufferx(state, text.data(), text.size(), "=attack", "t") != LUA_OK) lua_error(state);
    lua_call(state, 0, 0);
}

const std::vector<Attack> attacks = {
    // ---- loops
    {"loops", "while true do end"},
    {"loops with a jump", "::again:: goto again"},
    {"loops and catches", "while true do pcall(function() while true do end end) end"},
    {"catches itself", "local function f() while true do pcall(f) end end f()"},
    {"handles errors with a loop", "xpcall(error, function() while true do end end)"},
    {"handles errors with errors",
     "local function f() error() end xpcall(f, f) while true do xpcall(f, f) end"},
    {"loops in a coroutine", "coroutine.wrap(function() while true do end end)()"},
    {"goes on in another coroutine", R"(
        local function f() while true do coroutine.resume(coroutine.create(f)) end end f())"},
    {"wraps and catches", "local function f() while true do pcall(coroutine.wrap(f)) end end f()"},
    {"yields for ever", R"(
        local c = coroutine.wrap(function() while true do coroutine.yield() end end)
        while true do c() end)"},
    {"loops when closed", R"(
        local meta = {__close = function() while true do end end}
        local function f() local x <close> = setmetatable({}, meta); while true do pcall(f) end end f())"},
    {"loops in an iterator", "for _ in function() return 1 end do end"},
    {"counts up", "for i = 1, math.maxinteger do end"},

    // ---- loops inside Lua's own functions
    {"sorts without order", R"(
        local t = {} for i = 1, 1e5 do t[i] = i end
        table.sort(t, function() while true do end end))"},
    {"sorts long texts", R"(
        local a = ("a"):rep(1e6) local t = {}
        for i = 1, 30000 do t[i] = a .. i % 3 end
        table.sort(t))"},
    {"sorts equal long texts", R"(
        local a, b = ("a"):rep(4e6), ("a"):rep(4e6 - 1) .. "b" local t = {}
        for i = 1, 1e5 do t[i] = i % 2 == 0 and a or b end
        table.sort(t) table.sort(t) table.sort(t))"},
    {"repeats nothing", "for i = 1, 10 do (''):rep(math.maxinteger) end", true},
    {"puts all into one place of a table", "local t = {} for i = 1, 65537 do t[131071 * i] = i end"},
    {"moves without end", "table.move({}, 1, math.maxinteger - 1, 2)"},
    {"inserts into a seeming length", R"(
        local t = {} local i = 1 while i > 0 do t[i] = true i = i * 2 end
        table.insert(t, 1, true))",
     true},
    {"joins a seeming length", R"(
        table.concat(setmetatable({}, {__len = function() return 1 << 60 end, __index = string})))"},
    {"unpacks a seeming length", "table.unpack({}, 1, 1 << 60)"},
    {"finds a hard pattern", "(('a'):rep(1e5)):find(('a?'):rep(1e5) .. ('a'):rep(1e5))", true},
    {"finds what nearly fits", R"(
        (("a"):rep(4e5)):find(("a"):rep(2e5) .. "b"))",
     true},
    {"matches a hard pattern", "('a'):match('a')"},
    {"writes a text of itself", R"(
        local t t = setmetatable({}, {__tostring = function() return tostring(t) end}) tostring(t))"},
    {"writes a text without end", R"(
        print(setmetatable({}, {__tostring = function() while true do end end})))"},
    {"compares without end", R"(
        local m = {__eq = function() while true do end end}
        return setmetatable({}, m) == setmetatable({}, m))"},
    {"looks up in a circle", "local t = {} setmetatable(t, {__index = t}) return t.x"},
    {"reads a long number", "while true do tonumber(('9'):rep(1e6)) end"},
    {"packs much", "string.pack('c2147483000', '')"},
    {"unpacks an endless format", "local f = ('<'):rep(4e6) while true do string.unpack(f, '') end"},

    {"keeps the collector busy", R"(
        local meta = {} local t = setmetatable({}, meta) meta.__mode = "k"
        local keys = {} for i = 1, 60000 do keys[i] = {} end
        for i = #keys, 2, -1 do local j = math.random(i) keys[i], keys[j] = keys[j], keys[i] end
        for i = 2, #keys do t[keys[i - 1]] = keys[i] end
        first = keys[1] keys = nil
        while true do local x = {} end)"},
    {"has weak tables", "setmetatable({}, {__mode = 'k'})"},

    // ---- memory
    {"doubles a text", "local a = 'x' while true do a = a .. a end"},
    {"doubles a text and catches", R"(
        local a = 'x' while true do pcall(function() while true do a = a .. a end end) end)"},
    {"fills a list", "local t = {} for i = 1, 1e9 do t[i] = {} end"},
    {"fills a list and catches", R"(
        local t = {} while true do pcall(function() while true do t[#t + 1] = {} end end) end)"},
    {"keeps coroutines", R"(
        local t = {} while true do
            local c = coroutine.create(function() coroutine.yield() end)
            coroutine.resume(c) t[#t + 1] = c
        end)"},
    {"repeats a text", "('x'):rep(1 << 40)"},
    {"formats much", "('%99.99f'):rep(1e6):format(1)"},
    {"many arguments", "string.char(table.unpack(setmetatable({}, nil), 1, 1e7))"},

    // ---- depth
    {"calls itself", "local function f() return 1 + f() end f()"},
    {"calls itself and catches", "local function f() pcall(f) f() end f()"},
    {"calls the host in a circle", "function f() CallBack(f) end f()", true},
    {"calls the host from coroutines", R"(
        function f() coroutine.wrap(function() CallBack(f) end)() end f())",
     true},
    {"nests coroutines", "local function f() coroutine.wrap(f)() end f()"},
    {"closes in a circle", R"(
        local m = {} m.__close = function() local x <close> = setmetatable({}, m) end
        local x <close> = setmetatable({}, m))"},
    {"nests tables in a text", "local a = ('{'):rep(1e5) error(a)"},

    // ---- errors
    {"throws a text", "error('no')"},
    {"throws nothing", "error()"},
    {"throws a table", "error(setmetatable({}, {__tostring = function() while true do end end}))"},
    {"throws from the host", "Host.Fail()"},
    {"is no script", "\x1b\x4c\x75\x61 what"},
    {"takes away the library",
     "for name in pairs(_G) do if name ~= 'Host' then _G[name] = nil end end print('x')"},
    {"finalizes", "setmetatable({}, {__gc = function() while true do end end})"},
    {"finalizes later", "local m = {} setmetatable({}, m) m.__gc = function() while true do end end", true},
    {"changes texts", "getmetatable('').__index = nil"},
};

}  // namespace engine
