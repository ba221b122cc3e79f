#pragma once

#include <string>

namespace game {

// The price of a product, by its payment id.
std::string PriceOf(const std::string& pay_id);

}  // namespace game
