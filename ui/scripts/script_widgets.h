#pragma once

#include <memory>
#include <span>
#include <string_view>

#include "engine/script/sandbox.h"
#include "engine/templates/fields.h"

namespace game {

// A widget of a screen that a script has made.
class ScriptWidget {
  public:
    virtual ~ScriptWidget() = default;
    virtual engine::FieldPlace AsField() = 0;
    // nil if the layout has none.
    virtual void Push(lua_State* state) const = 0;
};

// What screens of scripts are made of, by the names of the classes: Button, Text, Picture...
struct ScriptWidgets {
    // Null for others.
    static const engine::WidgetClass* Find(std::string_view name);
    static std::unique_ptr<ScriptWidget> Make(std::string_view name);
};

// Their methods.
extern const std::span<const engine::ScriptOffer> widget_offers;

}  // namespace game
