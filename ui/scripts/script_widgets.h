#pragma once

#include <memory>
#include <span>
#include <string_view>

#include "engine/script/sandbox.h"
#include "engine/templates/fields.h"

namespace game {

// A widget on a screen that a script has made.
class ScriptWidget {
  public:
    virtual ~ScriptWidget() = default;
    virtual engine::FieldPlace AsField() = 0;
    // Pushes the widget onto the stack; nil if the layout has none.
    virtual void Push(lua_State* state) const = 0;
};

// The widgets that scripts can use, by the names of their classes: Button, Text, Picture...
struct ScriptWidgets {
    // Null for a class that scripts can't use.
    static const engine::WidgetClass* Find(std::string_view name);
    static std::unique_ptr<ScriptWidget> Make(std::string_view name);
};

// The methods of these widgets.
extern const std::span<const engine::ScriptOffer> widget_offers;

}  // namespace game
