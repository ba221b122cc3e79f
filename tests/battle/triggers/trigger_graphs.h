#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/log.h"

namespace game {

// Makes this the trigger table. The source is written as content/trigger_configV2.json.
void LoadTriggers(std::string_view source);
// The same with trigger 1 alone, which has one pipeline: the nodes between the braces.
void LoadPipeline(std::string_view nodes);

// What PrintNodes have written, with spaces between.
std::string Printed(const engine::LogCapture& log);

}  // namespace game
