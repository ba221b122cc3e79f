#pragma once

#include <span>
#include <string_view>

#include "base/event_arguments.h"

namespace tolvi::detail {

// The lines of --trace events: "WAVE_CHANGED(3), heard by 2".
void TraceEvent(std::string_view key, const EventValues& values, std::span<const EventHandler> handlers);

}  // namespace tolvi::detail
