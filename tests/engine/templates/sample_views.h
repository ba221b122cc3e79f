#pragma once

#include "engine/animation/figure.h"
#include "engine/templates/view_template.h"
#include "engine/ui/control.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/input_field.h"
#include "engine/ui/list_view.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"

namespace engine {

// Views as a client has them, with nothing but their fields.
struct SampleView {
    const char* name;
    const WidgetClass& about;
};
const std::vector<SampleView>& SampleViews();

}  // namespace engine
