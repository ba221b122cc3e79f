#pragma once

#include <concepts>
#include <string>
#include <string_view>

#include "engine/templates/fields.h"

namespace engine {

// Makes a view on an object, with all widgets that its fields name, and fills the fields. What stands in the
// layout file of its class, "MailUI.layout", is laid out so (engine/templates/layout_file.h), all else by a
// FormLayout. The object is left as visible as it was.
//
// On a canvas every view among the fields has the whole screen: one that can be opened is a hidden window.
View& MakeView(SceneObject& object, const WidgetClass& view);

// One that stands among other things, as large as its layout file says.
View& MakeBlock(SceneObject& object, const WidgetClass& view);

template <std::derived_from<View> T>
T& MakeView(SceneObject& object) {
    return static_cast<T&>(MakeView(object, WidgetClass::Of<T>()));
}

// The same for a view that is on its object already, which is hidden, with a name and the text of a layout
// file from elsewhere.
void FillView(View& view, const std::string& name, std::string_view layout);
void FillBlock(View& view, const std::string& name, std::string_view layout);

// Gives an address its template, which is hidden at first if the view can be opened.
// DefineView<MailUI>("mainui/mail");
void DefineView(const std::string& address, const WidgetClass& view);
template <std::derived_from<View> T>
void DefineView(const std::string& address) {
    DefineView(address, WidgetClass::Of<T>());
}

}  // namespace engine
