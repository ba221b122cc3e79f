#pragma once

#include <cstdint>

#include "ui/base/basic_ui_screen.h"

namespace game {

struct BoardPoint;

// Sells the hero or the item that is dropped on it. It's only there while one is pulled.
class SellBin : public engine::View {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;

    // With the gold that it brings.
    void Open(int32_t gold);
    void Close() { Object().SetActive(false); }
    // Not every battle has a bin.
    static bool IsCanSell(const BoardPoint& point);

    Widget<Text> sell_gold;
};

}  // namespace game
