#include "app/scripts/script_library.h"

namespace game {

const std::string_view status_library = R"lua(
-- Numbers are "int" or "float", objects of a class have its name.
local function type_of(value)
    local kind = type(value)
    if kind == "number" then return math.type(value) == "integer" and "int" or "float" end
    local class = kind == "table" and getmetatable(value)
    return class and rawget(class, "__name") or kind
end
local defaults = {int = 0, float = 0.0, boolean = false}
local function or_default(values, name, kind)
    if values[name] == nil then values[name] = defaults[kind] end
    return values[name]
end

-- Sets of names that may have no value.
local function names_of(names)
    local list = {}
    for name in pairs(names) do list[#list + 1] = name end
    table.sort(list)
    return list
end
local function list_of(lists, name)
    lists[name] = lists[name] or {}
    return lists[name]
end
-- What it calls may change the lists.
local function take_cache(caches, name)
    local cache = caches[name]
    if cache then caches[name] = {} end
    return cache or {}
end
local function remove_first(list, fits)
    for place, entry in ipairs(list or {}) do
        if fits(entry) then return table.remove(list, place) end
    end
end

-- ---- values of any type

AStatusListener = Class("AStatusListener")
StatusListenerService = Class("StatusListenerService", AStatusListener)
local longest_cache = 20

function AStatusListener:Construct()
    self.names, self.dataMap, self.callbackMap, self.valueCacheMap = {}, {}, {}, {}
end

function AStatusListener:SetData(name, value, is_telling)
    local current = self.dataMap[name]
    if current ~= nil and value ~= nil and type_of(current) ~= type_of(value) then
        LogError(("设置失败,类型不匹配:%s  curType:%s  setType:%s"):format(name, type_of(current), type_of(value)))
        return
    end
    self.names[name], self.dataMap[name] = true, value
    if is_telling == false then return end
    local listeners = self.callbackMap[name]
    if not listeners then
        local cache = list_of(self.valueCacheMap, name)
        if #cache == longest_cache then table.remove(cache, 1) end
        -- A list can't hold nil.
        cache[#cache + 1] = {value = value}
        return
    end
    for _, listener in ipairs(table.move(listeners, 1, #listeners, 1, {})) do
        if listener.calls_left ~= 0 then
            if listener.calls_left > 0 then listener.calls_left = listener.calls_left - 1 end
            listener.callback(value)
        end
    end
    for place = #listeners, 1, -1 do
        if listeners[place].calls_left == 0 then table.remove(listeners, place) end
    end
end
AStatusListener.TriggerEvent = AStatusListener.SetData

-- One that was never set is, from now on, as a new value of this type: "int", "float", "boolean", else nil.
function AStatusListener:GetData(name, kind)
    self.names[name] = true
    return or_default(self.dataMap, name, kind)
end

-- Called in ascending order, so many times, or without end below 0. May get what was set before anybody listened.
function AStatusListener:AddListener(name, callback, order, count, wants_cache)
    if not callback then return end
    local listeners = list_of(self.callbackMap, name)
    local listener = {callback = callback, order = order or -1, calls_left = count or -1}
    local place = 1
    while listeners[place] and listeners[place].order <= listener.order do place = place + 1 end
    table.insert(listeners, place, listener)
    if not wants_cache then return end
    for _, kept in ipairs(take_cache(self.valueCacheMap, name)) do callback(kept.value) end
end
function AStatusListener:AddListenerOnce(name, callback, order, wants_cache)
    self:AddListener(name, callback, order, 1, wants_cache)
end
function AStatusListener:ClearListener(name) self.callbackMap[name] = nil end
-- Without a callback all of the name go.
function AStatusListener:RemoveListener(name, callback)
    if not callback then return self:ClearListener(name) end
    remove_first(self.callbackMap[name], function(listener) return listener.callback == callback end)
end
function AStatusListener:GetDataNames() return names_of(self.names) end
function AStatusListener:ContainsKey(name) return self.names[name] == true end

-- ---- values of one type

ADataListenerT = Class("ADataListenerT")

function ADataListenerT:Construct(kind)
    self.kind = kind
    self.names, self.dataMap, self.callbackMap, self.onceCallbackMap, self.valueCacheMap = {}, {}, {}, {}, {}
end
function ADataListenerT:InitData() end

-- The latest listener hears it first.
function ADataListenerT:SetData(name, value, is_telling)
    if self.kind == "float" and type_of(value) == "int" then value = value + 0.0 end
    if value ~= nil and type_of(value) ~= self.kind then error("this store has values of the type " .. self.kind, 2) end
    self.names[name], self.dataMap[name] = true, value
    if is_telling == false then return end
    local once = self.onceCallbackMap[name] or {}
    for place = #once, 1, -1 do
        local callback = table.remove(once, place)
        if callback then callback(value) end
    end
    local listeners = self.callbackMap[name]
    if listeners then
        listeners = table.move(listeners, 1, #listeners, 1, {})
        for place = #listeners, 1, -1 do listeners[place](value) end
        return
    end
    local cache = list_of(self.valueCacheMap, name)
    cache[#cache + 1] = {value = value}
end
ADataListenerT.TriggerEvent = ADataListenerT.SetData

function ADataListenerT:GetData(name)
    self.names[name] = true
    return or_default(self.dataMap, name, self.kind)
end

local function listen(store, listeners, name, callback, wants_cache, note)
    if not callback then return end
    if not store.names[name] then LogError(note .. name) end
    table.insert(list_of(listeners, name), callback)
    if not wants_cache then return end
    for _, kept in ipairs(take_cache(store.valueCacheMap, name)) do callback(kept.value) end
end
function ADataListenerT:AddListener(name, callback, wants_cache)
    listen(self, self.callbackMap, name, callback, wants_cache, "暂时无数据,提前监听:")
end
function ADataListenerT:AddListenerOnce(name, callback, wants_cache)
    listen(self, self.onceCallbackMap, name, callback, wants_cache, "无数据,提前监听:")
end
function ADataListenerT:ClearListener(name) self.callbackMap[name] = nil end
function ADataListenerT:RemoveListener(name, callback)
    if not callback then return self:ClearListener(name) end
    remove_first(self.callbackMap[name], function(other) return other == callback end)
end
function ADataListenerT:GetDataNames() return names_of(self.names) end

-- ---- all of them, by name

StatusListenerServer = {serviceMap = {}, serviceTMap = {}}

-- With a type, such as "int", "string" or the name of a class, it's a store of these; nil if that name has one of
-- another type.
function StatusListenerServer.GetService(name, kind)
    if not kind then
        local stores = StatusListenerServer.serviceMap
        stores[name] = stores[name] or CreateInstance(StatusListenerService)
        return stores[name]
    end
    local stores = StatusListenerServer.serviceTMap
    stores[name] = stores[name] or CreateInstance(ADataListenerT, kind)
    return stores[name].kind == kind and stores[name] or nil
end
StatusListenerServer.Create = StatusListenerServer.GetService
function StatusListenerServer.DelService(name) StatusListenerServer.serviceMap[name] = nil end
function StatusListenerServer.DeleteALLService() StatusListenerServer.serviceMap = {} end

-- With a value of an enumeration, whose text is the name, or with the class of what is told in place of a name.
StatusListenerExtensionEnum, StatusListenerExtensionT = {}, {}
for _, action in ipairs {"SetData", "TriggerEvent", "GetData", "AddListener", "AddListenerOnce", "ClearListener",
                         "RemoveListener"} do
    StatusListenerExtensionEnum[action] = function(store, key, ...) return store[action](store, tostring(key), ...) end
    StatusListenerExtensionT[action] = function(store, class, ...)
        return store[action](store, type(class) == "table" and class.__name or class, ...)
    end
end
)lua";

}  // namespace game
