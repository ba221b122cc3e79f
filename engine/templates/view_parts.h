#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/templates/fields.h"
#include "engine/templates/layout_file.h"

namespace engine {

// A view that is being made, as its layout file speaks of it.
struct ViewParts {
    SceneObject* object = nullptr;
    std::string_view family = {};  // whose words name the widgets: see Captions
    std::map<std::string, SceneObject*, std::less<>> widgets = {};
    std::map<std::string, Field, std::less<>> values = {};
    std::map<const SceneObject*, ViewParts> views = {};  // among the widgets

    // ---- what the file says of the view itself
    bool framed = true;
    bool has_panel = true;  // as a row, or among other things
    std::string backdrop = "dim";
    Vec2 size = {};  // none: as it comes
};

// A rectangle with a shadow behind everything else of the view.
inline constexpr const char* frame_name = "window";
// Texts that belong to a widget.
inline constexpr const char* label_name = "label";
inline constexpr const char* title_name = "heading";

void ApplyLayout(ViewParts& view, const std::vector<LayoutLine>& lines, const std::string& file);

}  // namespace engine
