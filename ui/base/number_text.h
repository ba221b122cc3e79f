#pragma once

#include <cstdint>
#include <string>

#include "engine/templates/fields.h"
#include "engine/ui/text.h"

namespace game {

// An amount to its last digit, or rounded where there's no room for that: "123万" says more than "1,23...".
void ShowNumber(const engine::Widget<engine::Text>& text, int64_t value);
void ShowNumber(const engine::Widget<engine::Text>& text, const std::string& exact,
                const std::string& rounded);

}  // namespace game
