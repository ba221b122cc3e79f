#pragma once

#include <cstdint>
#include <string>

#include "ui/base/basic_ui_screen.h"

namespace game {

// The price of a product in the shop: money, or a resource.
class YVKPriceItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // An unknown product changes nothing.
    void InitData(const std::string& product_id);

    Widget<Picture> raw_icon;
    Widget<Text> price;
    int32_t count = 0;  // of the resource, or of whole units of money
};

}  // namespace game
