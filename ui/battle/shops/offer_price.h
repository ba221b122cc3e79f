#pragma once

#include <string>

namespace game {

// What a product costs, by its payment id.
std::string PriceOf(const std::string& pay_id);

}  // namespace game
